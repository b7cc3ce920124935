import { type ReactNode, useEffect } from "react";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import { showAlert } from "@/ui/dialogs/alerts";

/** Opens the link to a companion once the app is up, where this device was set to have one before it started. */
export function PeerSocketContainer({ children }: { children: ReactNode }) {
  useEffect(() => {
    const { deviceSettings } = getStore()!.getState().shop;
    if (deviceSetting(deviceSettings, "CARD_READER_V2") !== "1") return;
    import("./peerListeners").then(({ openPeerLink }) => openPeerLink(showAlert)); // browsers load it for these devices only
  }, []);
  return children;
}
