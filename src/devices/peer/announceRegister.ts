import { appState } from "@/platform/appState";
import { publishZeroconfService, unpublishZeroconfService } from "@/platform/localNetwork";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import { asyncTimeout } from "@/values/wait";

/** Where a companion display reaches this register. */
export const COMPANION_PORT = 12398;

/**
 * Lets a companion display find this register on the local network, where the device is set to have one. The system
 * forgets the service while the app is away, so it is announced anew on each return. Gives back what ends the watching.
 */
export function announceRegister(): () => void {
  const { deviceSettings, device } = getStore()!.getState().shop;
  if (deviceSetting(deviceSettings, "CARD_READER_V2") !== "1" || !device) return () => {};
  const name = `${device.ID}-${device.NAME.replaceAll("_", "")}`;
  const publish = () => publishZeroconfService(name, COMPANION_PORT);
  publish();
  let last = appState.current();
  return appState.onChange(async (state) => {
    const isBack = state === "active" && last !== "active";
    last = state;
    if (!isBack) return;
    await asyncTimeout(1000);
    unpublishZeroconfService(name);
    await asyncTimeout(500);
    try {
      publish();
    } catch {} // the next return tries again
  });
}
