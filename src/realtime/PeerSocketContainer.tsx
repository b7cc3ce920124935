import { type ReactNode, useEffect } from "react";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import { showAlert } from "@/ui/dialogs/alerts";

interface Props {
  /** Browsers get the link's code with that of the register. */
  load: () => Promise<Pick<typeof import("./peerListeners"), "openPeerLink">>;
  children: ReactNode;
}

/** Opens the link to a companion once the app is up, where this device was set to have one before it started. */
export function PeerSocketContainer({ load, children }: Props) {
  useEffect(() => {
    const { deviceSettings } = getStore()!.getState().shop;
    if (deviceSetting(deviceSettings, "CARD_READER_V2") !== "1") return;
    load().then(({ openPeerLink }) => openPeerLink(showAlert));
  }, [load]);
  return children;
}
