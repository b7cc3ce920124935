import { type ComponentType, createContext, type ReactNode, useContext, useEffect, useRef, useState } from "react";
import { deviceSetting } from "@/records/settings";
import { getPeerServer, getStore } from "@/running";
import { showAlert } from "@/ui/dialogs/alerts";

interface Props {
  /** Browsers get the link's code with that of the register. */
  load: () => Promise<Pick<typeof import("./peerListeners"), "openPeerLink">>;
  children: ReactNode;
}

/** Hands over what the companion sends under a key, until the returned call. Without a companion it never does. */
interface PeerSocket {
  on(key: string, handler: (value: unknown) => void): () => void;
}

export const PeerSocketContext = createContext<PeerSocket | null>(null);

/** Opens the link to a companion once the app is up, where this device was set to have one before it started. */
export function PeerSocketContainer({ load, children }: Props) {
  const opened = useRef<Promise<void> | null>(null);
  useEffect(() => {
    const { deviceSettings } = getStore()!.getState().shop;
    const hasCompanion = deviceSetting(deviceSettings, "CARD_READER_V2") === "1";
    opened.current = hasCompanion ? load().then(({ openPeerLink }) => openPeerLink(showAlert)) : Promise.resolve();
    return () => {
      opened.current = null;
    };
  }, [load]);
  const [socket] = useState<PeerSocket>(() => ({
    on(key, handler) {
      if (!opened.current) throw new Error("Peer Socket not Setup");
      const subscription = opened.current.then(() => getPeerServer()?.on(key, handler));
      return () => void subscription.then((id) => id && getPeerServer()?.off(key, id));
    },
  }));
  return <PeerSocketContext value={socket}>{children}</PeerSocketContext>;
}

/** The component with the container's `PeerSocket` as one more prop. Its spelling stays for those who read it. */
export const withPeerSocket =
  <Own extends object>(Wrapped: ComponentType<Own & { scoket: PeerSocket | null }>) =>
  (props: Own) => <Wrapped {...props} scoket={useContext(PeerSocketContext)} />;
