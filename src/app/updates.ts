import { getCodePushToken } from "@/backoffice/config";
import { appState } from "@/platform/appState";
import { updates } from "@/platform/updates";
import { getStore } from "@/running";
import { confirmAlert } from "@/store/confirmAlert";
import { isSelling } from "@/store/isSelling";
import { updateHasCodepushUpdate } from "@/store/slices/entry";
import { ignore } from "@/values/ignore";
import { once } from "@/values/once";

/** Looks for a new version of the app now, every 15 minutes, and on each return to the foreground. */
export function initializeCodepushUpdateChecker(): () => void {
  const check = () => void handleCheckForCodepushUpdate().catch(ignore); // the next one comes by itself
  check();
  const timer = setInterval(check, 900_000);
  const stopListening = appState.onChange((state) => state === "active" && check());
  return () => {
    clearInterval(timer);
    stopListening();
  };
}

export async function handleCheckForCodepushUpdate(): Promise<void> {
  const update = await updates.check(getCodePushToken());
  if (!update) return;
  const { dispatch, getState } = getStore()!;
  const { auth, display } = getState();
  if (!auth.device || display.initial) return installAtOnce();
  if (update.isMandatory) await download(); // it bars the register: one that can't be had waits for the next check
  dispatch(updateHasCodepushUpdate(true, update.isMandatory));
}

/**
 * Restarts into the new version, once it has arrived: before that the restart would bring back the old one. Who has asked
 * for it may have changed their mind by then.
 */
export async function installUpdate(isWanted = () => true): Promise<void> {
  await download();
  await untilPaid();
  if (isWanted()) await updates.restart();
}

/** Somebody may go on selling while the update arrives. */
const untilPaid = () =>
  new Promise<void>((resolve) => {
    const { getState, subscribe } = getStore()!;
    const look = () => {
      if (isSelling(getState())) return;
      stopListening();
      resolve();
    };
    const stopListening = subscribe(look);
    look();
  });

/** One download, however many ask for it. */
const download = once(() => updates.download(getCodePushToken()));

let isAsking = false;

/** Nobody sells on a customer display or a device that isn't set up, but somebody may be typing a phone number. */
async function installAtOnce() {
  if (isAsking) return;
  isAsking = true;
  try {
    await confirmAlert("Update available", "A new version of Tavero POS is ready. Install it now?");
    await installUpdate();
  } finally {
    isAsking = false;
  }
}
