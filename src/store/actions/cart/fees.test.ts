import { fetchCustomLineItem } from "@/pricing/lines";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { setCheckoutItems, updateSourceAmount } from "@/store/slices/checkout";
import { addCheckoutProcessingFee, fetchExcessProcessingFeeAmount, updateCheckoutProcessingFeeAmount } from "./fees";
import { fetchExistingSourceFeeAmount } from "./totals";

test("a fee on a further amount covers itself, too", () => {
  const { dispatch } = setupStore();
  expect([100, 1000, 1234].map((amount) => dispatch(fetchExcessProcessingFeeAmount(amount)))).toEqual([3, 30, 37]);
});

test("a changed processing fee leaves the other fees and the payment", () => {
  setRunning({ store: null });
  const { dispatch, getState } = setupStore();
  dispatch(setCheckoutItems([fetchCustomLineItem(200, "Bag", "FEE")]));
  dispatch(updateSourceAmount(1000));
  dispatch(updateCheckoutProcessingFeeAmount(45));
  expect(dispatch(fetchExistingSourceFeeAmount())).toBe(0);
  dispatch(addCheckoutProcessingFee());
  const { AMOUNT } = getState().checkout.source;
  dispatch(updateCheckoutProcessingFeeAmount(45));
  expect(dispatch(fetchExistingSourceFeeAmount())).toBe(45);
  expect(getState().checkout.items.map(({ TOTAL }) => TOTAL)).toEqual([200, 45]);
  expect(getState().checkout.source.AMOUNT).toBe(AMOUNT);
});
