import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { noteOutage } from "@/store/actions/session/readLocation";
import { mergeSettings } from "@/store/slices/shop";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
import QuoteModal from "./QuoteModal";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");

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
  answer({});
  await pass();
  await press("Submit");
  expect(sentTo("partner/settings/v2")).toMatchObject([
    { SETTINGS: { ORDER_ESTIMATE: 20 } },
    { SETTINGS: { DELIVERY_ESTIMATE: 55 } },
  ]);
});

test("a new pickup time leaves the delivery time that was changed elsewhere while the line was down", async () => {
  const modal = createRef<ComponentRef<typeof QuoteModal>>();
  const store = draw(<QuoteModal ref={modal} />);
  const stored = { ORDER_ESTIMATE: "10", DELIVERY_ESTIMATE: "40" };
  answer({ "partner/cache?FORCE_FULL=true": { settings: { ...stored, DELIVERY_ESTIMATE: "60" } } });
  act(() => {
    store.dispatch(mergeSettings(stored));
    for (const isDown of [true, false]) store.dispatch(noteOutage(isDown));
    modal.current!.open();
  });
  await pass();
  fireEvent.changeText(screen.getByLabelText("Pickup Estimate"), "15");
  await press("Submit");
  expect(sentTo("partner/settings/v2")).toEqual([{ SETTINGS: { ORDER_ESTIMATE: 15, DELIVERY_ESTIMATE: 60 } }]);
});
