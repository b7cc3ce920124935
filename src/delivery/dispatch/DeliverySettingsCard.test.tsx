import { act, fireEvent, screen } from "@testing-library/react-native";
import { DELIVERY_CARD_TYPES } from "@/records/delivery";
import { updateDeliveryCard } from "@/store/slices/delivery";
import { mergeSettings } from "@/store/slices/shop";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
import { DeliverySettingsCard } from "./DeliverySettingsCard";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("an estimate that the kitchen has changed meanwhile isn't set back, and leaves a typed one alone", async () => {
  answer({});
  const store = draw(<DeliverySettingsCard orders={[]} />);
  const estimate = (DELIVERY_ESTIMATE: number) => act(() => void store.dispatch(mergeSettings({ DELIVERY_ESTIMATE })));
  const field = () => screen.getByLabelText("Delivery Estimate (minutes)");
  estimate(60);
  await press("Save");
  fireEvent.changeText(field(), "45");
  estimate(70);
  await press("Save");
  expect(sentTo("settings")).toMatchObject([
    { SETTINGS: { DELIVERY_ESTIMATE: "60" } },
    { SETTINGS: { DELIVERY_ESTIMATE: "45" } },
  ]);
});

test("a late answer closes no card that was opened since", async () => {
  let release = () => {};
  answer({ settings: () => new Promise<void>((resolve) => (release = resolve)) });
  const store = draw(<DeliverySettingsCard orders={[]} />);
  await press("Save");
  screen.unmount();
  store.dispatch(updateDeliveryCard(DELIVERY_CARD_TYPES.SETTINGS));
  release();
  await pass();
  expect(store.getState().delivery.card).toBe(DELIVERY_CARD_TYPES.SETTINGS);
});
