import { setupStore } from "@/store/setupStore";
import { clearDisplayPatron, type DisplayState, updateDisplayState } from "./display";

test("a customer is taken off the sale that is shown, and nothing else is", () => {
  const { dispatch, getState } = setupStore();
  const shown = (checkout?: object) => {
    dispatch(updateDisplayState((checkout && { cart: { items: [] }, checkout }) as unknown as DisplayState["state"]));
    dispatch(clearDisplayPatron());
    return getState().display.state;
  };
  expect(shown()).toBeUndefined();
  expect(shown({ step: "TYPE", patron: { ID: 1 } })).toEqual({
    cart: { items: [] },
    checkout: { step: "TYPE", patron: null },
  });
});
