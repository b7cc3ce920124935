import { useEffect } from "react";
import { ignore } from "@/values/ignore";
import { appState } from "./appState";

/** While it is drawn, the screen doesn't go dark. A browser forgets that whenever the page is out of sight. */
export function KeepAwake() {
  useEffect(() => {
    let lock: Promise<WakeLockSentinel> | undefined;
    const hold = () => {
      if (appState.current() !== "active") return;
      lock = navigator.wakeLock?.request("screen"); // only where the page comes by https
      lock?.catch(ignore);
    };
    const unwatch = appState.onChange(hold);
    hold();
    return () => {
      unwatch();
      lock?.then((held) => held.release()).catch(ignore);
    };
  }, []);
  return null;
}
