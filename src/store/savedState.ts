import { fillGaps } from "@/backoffice/fillGaps";
import { logException } from "@/backoffice/log";
import { recallOfficeTime } from "@/backoffice/officeTime";
import { systemAlert } from "@/platform/alert";
import { appState } from "@/platform/appState";
import { fileStorage } from "@/platform/fileStorage";
import { launchScreen } from "@/platform/launchScreen";
import { seal } from "@/platform/seal";
import { secureStorage } from "@/platform/secureStorage";
import type { Device, Employee } from "@/records/shop";
import type { TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import { ignore } from "@/values/ignore";
import { inRounds } from "@/values/inRounds";
import { once } from "@/values/once";
import { upsert } from "./changeList";
import type { RootState } from "./reducer";
import { packMenu, unpackMenu } from "./savedMenu";
import { readOffline, tellUnreadable, withoutProducts, writeOffline } from "./savedQueue";
import { type SavedState, type Store, setupStore } from "./setupStore";

/**
 * The slices that survive a restart, each saved on its own, and how many milliseconds a change of it may wait. Nobody
 * could bring back who is signed in, what was sold or changed offline, printed or counted; the others are for a start
 * without a connection.
 */
const WAIT = {
  auth: 0,
  offline: 0,
  tickets: 0,
  hardware: 0,
  shop: 1000,
  receipt: 1000,
  label: 1000,
  connection: 1000,
  supply: 1000,
  counting: 1000,
  heldForm: 1000,
  management: 1000,
  menu: 1000, // the last: what is read after it waits for it
};
type SavedSlice = keyof typeof WAIT;
const slices = Object.keys(WAIT) as SavedSlice[];

/** A large menu takes long to write: there is one write at most in this time, however often its products change. */
const MENU_PAUSE = 30_000;
/** After a write that failed. */
const RETRY_WAIT = 10_000;

/** Makes the store from what the device has saved; from then on saves what changes. */
export const setupPersistStore = once(restore);

/** Whether the saved state is that of a register, a kiosk or a display. It is known long before the store is made. */
export async function wasSetUp(): Promise<boolean> {
  const auth: SavedState["auth"] = await read("auth");
  return !!(auth?.device || auth?.display);
}

async function restore(): Promise<Store> {
  if (getStore()) throw new Error("The store was made before its saved state was read");
  const saved: SavedState = {};
  const others = slices.filter((slice) => slice !== "offline");
  const [{ offline, isLost, isStale }] = await Promise.all([
    readOffline(),
    ...others.map(async (slice) => Object.assign(saved, { [slice]: await read(slice) })),
    recallOfficeTime(),
  ]);
  const store = setupStore({ ...saved, offline });
  if (isLost) tellUnreadable();
  if (isStale) saveSoon("offline");
  let last = store.getState();
  store.subscribe(() => {
    const state = store.getState();
    for (const slice of slices) if (savedPart(state, slice) !== savedPart(last, slice)) saveSoon(slice);
    last = state;
  });
  appState.onChange((state) => {
    if (state === "active") return;
    for (const slice of slices) if (timers[slice]) saveNow(slice).catch(ignore); // the app may end here
  });
  return store;
}

/** To seal the employees with every punch, or to write an order with every item, would keep a tablet busy. */
function savedPart(state: RootState, slice: SavedSlice) {
  if (slice === "management") return state.management.employees;
  return slice === "tickets" ? state.tickets.unsaved : state[slice];
}

const writers = Object.fromEntries(slices.map((slice) => [slice, inRounds(() => write(slice))]));
/** Of the writes that are still to begin. */
const timers: Partial<Record<SavedSlice, ReturnType<typeof setTimeout>>> = {};

/** Resolves once the slice, as it is now or later, lies on the device. */
export const saveNow = (slice: SavedSlice): Promise<void> => writers[slice]!();

/** Before the app ends. Never rejects. */
export const saveAll = (): Promise<unknown> => Promise.allSettled(getStore() ? slices.map(saveNow) : []);

function saveSoon(slice: SavedSlice, wait = WAIT[slice]): void {
  // The clock may have been set back.
  const pause = slice === "menu" ? Math.min(MENU_PAUSE, menuWritten + MENU_PAUSE - Date.now()) : 0;
  timers[slice] ??= setTimeout(() => saveNow(slice).catch(ignore), Math.max(wait, pause));
}

let isAlertShown = false;
/** When the last write of a large menu ended. */
let menuWritten = 0;

async function write(slice: SavedSlice): Promise<void> {
  clearTimeout(timers[slice]);
  timers[slice] = undefined;
  // The empty one of a new tablet takes no time, and the full one must not wait for it.
  const isLargeMenu = slice === "menu" && getStore()!.getState().menu.products.length > 0;
  try {
    if (slice === "offline") await writeOffline(() => getStore()!.getState().offline);
    else await writeSlice(slice);
    if (WAIT[slice] === 0) isAlertShown = false;
  } catch (error) {
    logException("POS_SAVE_STATE_FAILURE", error, "fatal", { SLICE: slice });
    saveSoon(slice, RETRY_WAIT);
    if (WAIT[slice] === 0 && !isAlertShown) {
      isAlertShown = true;
      const text = "This device could not store its latest changes. Free up storage, and don't close the app before.";
      systemAlert("Could Not Save", text, [{ text: "OK" }]);
    }
    throw error;
  } finally {
    if (isLargeMenu) menuWritten = Date.now();
  }
}

async function writeSlice(slice: Exclude<SavedSlice, "offline">): Promise<void> {
  const text = JSON.stringify({ ...(await withoutSecrets(slice)), [FILLED]: true });
  if (slice !== "management") await fileStorage.set(slice, text, WAIT[slice] === 0);
  else if (seal) await fileStorage.set(slice, await seal.close(text));
}

// --- What is left out of the files

const CREDENTIALS = "credentials";

/**
 * Other devices' tokens are never written, and PINs only sealed; the credentials go into the device's secure storage.
 */
async function withoutSecrets(slice: Exclude<SavedSlice, "offline">): Promise<object> {
  const state = getStore()!.getState();
  if (slice === "shop") {
    const { employee: _, device, devices, ...rest } = state.shop;
    return { ...rest, device: device && withoutToken(device), devices: devices.map(withoutToken) };
  }
  if (slice === "hardware") {
    // Its printers, too: orders come before the location has been loaded again.
    const { printers, failedPrints, runningPrints, announcedSends } = state.hardware;
    return { printers, failedPrints: runningPrints.reduce(upsert, failedPrints), announcedSends };
  }
  if (slice === "management") {
    // What the lock and the time clock need without a connection.
    const known = ({ ID, FULL_NAME, PIN, EMPLOYEE_ROLES }: Employee) => ({ ID, FULL_NAME, PIN, EMPLOYEE_ROLES });
    return { employees: state.management.employees.map(known) };
  }
  if (slice === "tickets") {
    const { unsaved, data } = state.tickets;
    const isUnsaved = ({ UNIQUE_ID }: TicketRecord) => unsaved.some(({ id }) => id === UNIQUE_ID);
    return { unsaved, data: data.filter(isUnsaved).map(withoutProducts) };
  }
  if (slice === "label") return { devices: state.label.devices };
  if (slice === "menu") return packMenu(state.menu);
  if (slice !== "auth") return state[slice];
  const { token, device, secret, ...rest } = state.auth;
  if (token || device || secret) await secureStorage.set(CREDENTIALS, JSON.stringify({ token, device, secret }));
  else await secureStorage.remove(CREDENTIALS);
  return rest;
}

/** A device's unique id is its token. Only the back office needs it, and sends it with the location's records. */
const withoutToken = ({ UNIQUE_ID: _, ...device }: Device) => device;

/** Marks what has no gaps: to look for them in a large menu at each start would take a tablet as long as to read it. */
const FILLED = "isFilled";

async function read(slice: SavedSlice): Promise<object | undefined> {
  try {
    const saved = await fileStorage.get(slice).catch(() => fileStorage.get(slice)); // once more: much is lost with it
    const text = slice === "management" && saved !== null && seal ? await seal.open(saved) : saved;
    if (text === null) return undefined;
    // On iOS the secure storage outlives the app: without the rest, what it holds is from an earlier installation.
    const credentials = slice === "auth" ? await readCredentials() : null;
    const { [FILLED]: isFilled, ...read } = JSON.parse(text);
    const state = isFilled ? read : fillGaps(read);
    return slice === "menu" ? unpackMenu(state) : { ...state, ...(credentials && JSON.parse(credentials)) };
  } catch (error) {
    logException("POS_RESTORE_STATE_FAILURE", error, "fatal", { SLICE: slice });
    return undefined;
  }
}

/** A device without its credentials signs out, and forgets them for good: only a person may decide that. */
const readCredentials = once(async () => {
  for (;;) {
    try {
      return await secureStorage.get(CREDENTIALS);
    } catch (error) {
      logException("POS_RESTORE_STATE_FAILURE", error, "fatal", { SLICE: CREDENTIALS });
      if (await askToGiveUp()) return null;
    }
  }
});

const askToGiveUp = () =>
  new Promise<boolean>((resolve) => {
    launchScreen.hide(); // it would cover the question
    const text = "This device could not read its own sign-in. Try again, or restart the tablet.";
    const tryAgain = () => resolve(false);
    const buttons = [
      { text: "Log In Anew", onPress: () => resolve(true) },
      { text: "Try Again", onPress: tryAgain },
    ];
    systemAlert("Sign-in Could Not Be Read", text, buttons, tryAgain);
  });
