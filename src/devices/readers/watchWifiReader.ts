import { getStore } from "@/running";
import { cancelWifiReaderAction, fetchWifiReaderId, getWifiReader } from "@/store/actions/devices/readers";
import { updateWifiReader } from "@/store/slices/hardware";
import { ignore } from "@/values/ignore";

const POLL_MS = 30_000;

/** Keeps the store told whether the register's internet reader is online. Gives the end of the watch. */
export function watchWifiReader(): () => void {
  const { dispatch, subscribe, getState } = getStore()!;
  let poll: ReturnType<typeof setTimeout> | undefined;

  /** One that isn't known to be online is asked about soon again: until then checkout takes no card on it. */
  const watch = (pause = 0, isNew = true) => {
    clearTimeout(poll);
    if (!dispatch(fetchWifiReaderId())) return;
    const look = async () => {
      const reader = await dispatch(getWifiReader()).catch(() => null);
      const wasOnline = getState().hardware.wifiReader;
      const isOnline = reader ? reader.status === "online" : !!wasOnline;
      // It may still wait for a card that nobody asks for any more.
      const isStuck = isNew && !wasOnline && reader?.action;
      if (isStuck && poll === own) await dispatch(cancelWifiReaderAction()).catch(ignore);
      if (poll !== own) return; // gone, or another one by now
      if (isOnline !== wasOnline) dispatch(updateWifiReader(isOnline));
      watch(isOnline ? POLL_MS : Math.min(Math.max(pause * 2, 1000), POLL_MS), isNew && !reader);
    };
    const own = setTimeout(look, pause);
    poll = own;
  };

  let id = dispatch(fetchWifiReaderId());
  const unsubscribe = subscribe(() => {
    const now = dispatch(fetchWifiReaderId());
    if (now === id) return;
    id = now;
    dispatch(updateWifiReader(false)); // that of the one before would let checkout wait for a card on it
    watch();
  });
  watch();
  return () => {
    unsubscribe();
    clearTimeout(poll);
    poll = undefined;
  };
}
