import { act, fireEvent, screen } from "@testing-library/react-native";
import { mergeSettings } from "@/store/slices/shop";
import { answer, draw, press, sentTo } from "../../../tests/staffScreens";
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
