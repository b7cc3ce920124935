import { fetchLineItem } from "@/pricing/lines";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateKioskCartLoyaltyRule } from "@/store/slices/kiosk";
import { updateSettings } from "@/store/slices/shop";
import { addKioskItem, fetchKioskCardTotal, removeKioskItem, updateKioskProcessing } from "./kiosk";

function setup() {
  setRunning({ store: null });
  const { dispatch, getState } = setupStore();
  const fees = () =>
    getState()
      .kiosk.cart.filter(({ TYPE }) => TYPE === "FEE")
      .map(({ TOTAL }) => TOTAL);
  return { dispatch, getState, fees };
}
const product = (PRICE: number) => fetchLineItem({ product: { ID: 1, NAME: "Latte", PRICE } });

test.each([
  [1, 5],
  [1000, 35],
  [2500, 80],
  [10000, 304],
])("a stand's customer pays the card fee: %i cents cost %i more", (price, fee) => {
  const { dispatch, fees } = setup();
  dispatch(addKioskItem(product(price)));
  expect(fees()).toEqual([fee]);
  expect(dispatch(fetchKioskCardTotal())).toBe(price + fee);
});

test("the fee follows each change of the order but a tip", () => {
  const { dispatch, getState, fees } = setup();
  const latte = product(1000);
  dispatch(addKioskItem(latte));
  dispatch(addKioskItem({ ...fetchLineItem({ TYPE: "TIP" }), AMOUNT: 1500, TOTAL: 1500 }));
  expect(fees()).toEqual([35]);
  dispatch(updateKioskProcessing());
  expect(fees()).toEqual([80]);
  dispatch(updateKioskCartLoyaltyRule({ ID: 1, AMOUNT: 2500 }));
  dispatch(updateKioskProcessing());
  expect(fees()).toEqual([0]);
  dispatch(updateSettings({ PASS_PROCESSING_FEES_POS: "0" }));
  dispatch(updateKioskProcessing());
  expect(fees()).toEqual([]);

  const other = setup();
  other.dispatch(addKioskItem(latte));
  other.dispatch(removeKioskItem(latte));
  expect(other.getState().kiosk.cart).toEqual([]);
  expect(getState().kiosk.cart).toHaveLength(2);
});
