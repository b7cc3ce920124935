import { act, render } from "@testing-library/react-native";
import type { ComponentProps } from "react";
import { createPeerServer } from "@/devices/peer/PeerServer";
import { listenTcp } from "@/platform/tcp";
import { getPeerServer, setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateDeviceSettings } from "@/store/slices/shop";
import { PeerSocketContainer, withPeerSocket } from "./PeerSocketContainer";

jest.mock("@/platform/tcp", () => ({ listenTcp: jest.fn(() => () => {}) }));

let socket: ComponentProps<typeof Below>["scoket"];
function Below({ scoket }: { name: string; scoket: { on: (key: string, take: jest.Mock) => () => void } | null }) {
  socket = scoket;
  return null;
}
const Screen = withPeerSocket<{ name: string }>(Below);

afterEach(() => getPeerServer()?.close());

test.each(["1", "0"])(
  "a screen hears what the companion sends, until it stops (companion: %s)",
  async (CARD_READER_V2) => {
    setRunning({ store: null, peerServer: null });
    setupStore().dispatch(updateDeviceSettings({ CARD_READER_V2 }));
    const openPeerLink = () => void createPeerServer({ port: 1, listeners: [] });
    const load = async () => ({ openPeerLink });
    const heard = jest.fn();
    const { unmount } = render(
      <PeerSocketContainer load={load}>
        <Screen name="Gift" />
      </PeerSocketContainer>,
    );
    const stop = socket!.on("gift", heard); // the link's code may still be loading
    await act(async () => {});
    const takeIn = jest.mocked(listenTcp).mock.lastCall?.[1];
    const say = (value: string) => takeIn?.({ isOpen: true, write() {} })(JSON.stringify({ key: "gift", value }));
    say("first");
    stop();
    await act(async () => {});
    say("second");
    expect(heard.mock.calls).toEqual(CARD_READER_V2 === "1" ? [["first"]] : []);
    unmount();
    expect(() => socket!.on("gift", heard)).toThrow("Peer Socket not Setup");
  },
);
