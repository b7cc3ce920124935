/*
 * Drives the scanner screen without a camera or a second device. The mocked camera hands its props
 * to the tests, which call `onCode` as if a code had been seen; the fake companion does the same
 * through the handler registered with `on`. One test covers the scan of a single code, the other
 * the collecting of gift cards.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import type { BarcodeCameraProps } from "@/platform/contracts";
import type { BarcodeParams } from "@/records/routes";
import { type PeerServer, setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateGiftCardBarcode } from "@/store/slices/hardware";
import BarcodeScreen from "./BarcodeScreen";

/**
 * The props of the latest render, so `see` works only once the screen is open.
 */
let camera: BarcodeCameraProps;
jest.mock("@/platform/BarcodeCamera", () => ({
  BarcodeCamera: (props: BarcodeCameraProps) => {
    camera = props;
    return null;
  },
}));

const { dispatch, getState } = setupStore();
const goBack = jest.fn();
/**
 * `act` lets the state settle, so that the next code meets the updated screen.
 */
const see = (code: string) => act(() => camera.onCode(code));

function open(params: BarcodeParams) {
  const props = { navigation: { goBack }, route: { params } } as never as object;
  const Screen = BarcodeScreen as React.ComponentType<object>;
  return render(
    <Provider store={setupStore()}>
      <Screen {...props} />
    </Provider>,
  );
}

/** The companion on the customer's side. */
const companion = { write: jest.fn(async () => undefined), on: jest.fn(() => "gift 1"), off: jest.fn() };

// `onBack` comes from a timer of 250 ms, which the tests move on by hand.
beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  setRunning({ peerServer: companion as unknown as PeerServer });
});
afterEach(() => {
  jest.useRealTimers();
  setRunning({ peerServer: null });
});

test("gives the one code that was asked for, however often the camera sees it, and goes back", () => {
  const onScan = jest.fn();
  open({ mode: "Barcode", onScan });
  see("");
  see("50100001");
  see("50100001");
  // A different code is refused as well, because the first one has already ended the scan.
  see("50700001");
  expect(onScan.mock.calls).toEqual([["50100001"]]);
  expect(goBack).toHaveBeenCalledTimes(1);
});

test("collects gift cards from the camera and the customer's device, each once, the newest first", () => {
  const onBack = jest.fn();
  const { unmount } = open({ onBack });
  expect(companion.write).toHaveBeenCalledWith("scan", "gift");
  // The second argument of the first `on` call is the screen's own listener.
  const [, hear] = companion.on.mock.calls[0] as unknown as [string, (code: string) => void];
  see("1111");
  act(() => hear("2222"));
  act(() => void dispatch(updateGiftCardBarcode("2222"))); // the same card on its second way
  see("3333");
  fireEvent.press(screen.getByRole("button", { name: "Remove 1111" }));
  // Removing a code also forgets it, so it may come again, now as the newest: 3333, 2222 becomes
  // 1111, 3333, 2222.
  see("1111");

  fireEvent.press(screen.getByRole("button", { name: "Back" }));
  expect(goBack).toHaveBeenCalledTimes(1);
  expect(onBack).not.toHaveBeenCalled();
  jest.advanceTimersByTime(250);
  expect(onBack.mock.calls).toEqual([[["1111", "3333", "2222"]]]);

  unmount();
  expect(companion.off).toHaveBeenCalledWith("gift", "gift 1");
  expect(getState().hardware.giftCardBarcode).toBeNull();
});
