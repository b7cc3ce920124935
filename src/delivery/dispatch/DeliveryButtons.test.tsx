import type { DeliveryOrder } from "@/records/delivery";
import { clearSelectedOrders, selectOrder } from "@/store/slices/delivery";
import { answer, draw, pass, press } from "../../../tests/staffScreens";
import { DeliveryButtons } from "./DeliveryButtons";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("what is selected while an answer is late stays selected", async () => {
  let release = () => {};
  answer({ "delivery/reset": () => new Promise<void>((resolve) => (release = resolve)) });
  const store = draw(
    <DeliveryButtons
      selected={[{ DELIVERY: { ID: 1 } } as DeliveryOrder]}
      isRouted
      clearSelectedOrders={() => store.dispatch(clearSelectedOrders())}
      onAssign={() => {}}
      onGroup={() => {}}
    />,
  );
  store.dispatch(selectOrder(1));
  await press("Un-Assign");
  store.dispatch(selectOrder(2));
  release();
  await pass();
  expect(store.getState().delivery.selectedOrders).toEqual([2]);
});
