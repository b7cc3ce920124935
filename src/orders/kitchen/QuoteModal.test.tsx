import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { mergeSettings } from "@/store/slices/shop";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
import QuoteModal from "./QuoteModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("a late answer leaves the times alone that are being typed by then", async () => {
  let release = () => {};
  answer({ "partner/settings/v2": () => new Promise<void>((resolve) => (release = resolve)) });
  const modal = createRef<ComponentRef<typeof QuoteModal>>();
  const store = draw(<QuoteModal ref={modal} />);
  act(() => void store.dispatch(mergeSettings({ ORDER_ESTIMATE: 10, DELIVERY_ESTIMATE: 40 })));
  const enter = async (label: string, minutes: string) => {
    act(() => modal.current!.open());
    await pass();
    fireEvent.changeText(screen.getByLabelText(label), minutes);
  };
  await enter("Pickup Estimate", "20");
  await press("Submit");
  await enter("Delivery Estimate", "55");
  release();
  await pass();
  await press("Submit");
  expect(sentTo("partner/settings/v2")).toMatchObject([
    { SETTINGS: { ORDER_ESTIMATE: 20 } },
    { SETTINGS: { DELIVERY_ESTIMATE: 55 } },
  ]);
});
