import { request } from "@/backoffice/request";
import type { Settings } from "@/records/settings";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { mergeDeviceSettings, mergeSettings } from "@/store/slices/shop";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { untilCaughtUp } from "./readLocation";

const fields = { location: "settings", device: "deviceSettings" } as const;
type Scope = keyof typeof fields;

/** The keys to change. A function gives those that build on a stored value, and is asked when the save's turn comes. */
export type SettingsChanges = Settings | ((stored: Settings) => Settings);

// The saves of one map wait for each other: each builds on the one before it, and the last tap counts.
const lastSaves = perStore((): Record<Scope, Promise<unknown>> => {
  return { location: Promise.resolve(), device: Promise.resolve() };
});

function inTurn(getState: () => RootState, scope: Scope, save: () => Promise<void>): Promise<void> {
  const last = lastSaves(getState);
  const saved = whileBound(getState, last[scope]).then(save);
  last[scope] = saved.catch(ignore);
  return saved;
}

/** Saves settings of the location or of this device. Rejects, and leaves the store as it is, when that fails. */
export const saveSettings =
  (scope: Scope, changes: SettingsChanges): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const changed = () => (typeof changes === "function" ? changes(getState().shop[fields[scope]]) : changes);
    return inTurn(getState, scope, () => dispatch(scope === "location" ? saveKeys(changed()) : saveMap(changed)));
  };

/** Only these keys: of two managers who change different settings at once, neither undoes the other. */
const saveKeys = (SETTINGS: Settings) => saveBy(() => request("partner/settings/v2", "PATCH", { SETTINGS }), SETTINGS);

/** A device's settings are taken only as a whole, and no event tells of them. */
const saveMap =
  (changed: () => Settings): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(untilCaughtUp());
    const changes = changed();
    const SETTINGS = { ...getState().shop.deviceSettings, ...changes };
    await whileBound(getState, request("settings/device", "PATCH", { SETTINGS }));
    dispatch(mergeDeviceSettings(changes)); // it may have changed since
  };

const saveBy =
  (send: () => Promise<unknown>, changed: Settings): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const before = getState().shop.settings;
    await whileBound(getState, send());
    const { shop, hardware } = getState();
    // Once an event has come, this change has come by one, too, or is about to; and somebody may have undone it since.
    if (shop.settings === before || !hardware.connected) dispatch(mergeSettings(changed));
  };

/** Saves a setting of the location by a request of its own. */
export const saveSettingBy =
  (send: () => Promise<unknown>, changed: Settings): Thunk<Promise<void>> =>
  (dispatch, getState) =>
    inTurn(getState, "location", () => dispatch(saveBy(send, changed)));

/** Resolves once the saves that are under way have ended, well or not. */
export const untilSettingsSaved = (): Thunk<Promise<unknown>> => (_, getState) =>
  Promise.all(Object.values(lastSaves(getState)));
