import { request } from "@/backoffice/request";
import type { Settings } from "@/records/settings";
import type { Thunk } from "@/store/reducer";
import { mergeSettings, updateDeviceSettings, updateSettings } from "@/store/slices/shop";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";

const maps = {
  location: { field: "settings", path: "settings", update: updateSettings },
  device: { field: "deviceSettings", path: "settings/device", update: updateDeviceSettings },
} as const;

/** The keys to change. A function gives those that build on a stored value, and is asked when the save's turn comes. */
export type SettingsChanges = Settings | ((stored: Settings) => Settings);

// The back office takes only whole maps. So the saves of one map wait for each other, and each copies the map when
// its turn comes: otherwise the second of two quick changes would undo the first.
const lastSave: Record<keyof typeof maps, Promise<unknown>> = {
  location: Promise.resolve(),
  device: Promise.resolve(),
};

const inTurn =
  (scope: keyof typeof maps, save: () => Promise<void>): Thunk<Promise<void>> =>
  (_, getState) => {
    const saved = whileBound(getState, lastSave[scope]).then(save);
    lastSave[scope] = saved.catch(ignore);
    return saved;
  };

/** Saves settings of the location or of this device. Rejects, and leaves the store as it is, when that fails. */
export const saveSettings =
  (scope: keyof typeof maps, changes: SettingsChanges): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const { field, path, update } = maps[scope];
    const stored = () => getState().shop[field];
    const save = async () => {
      const changed = typeof changes === "function" ? changes(stored()) : changes;
      await whileBound(getState, request(path, "PATCH", { SETTINGS: { ...stored(), ...changed } }));
      dispatch(update({ ...stored(), ...changed })); // not the map that was sent: others may have changed it since
    };
    return dispatch(inTurn(scope, save));
  };

/** Saves a setting of the location by a request of its own. */
export const saveSettingBy =
  (send: () => Promise<unknown>, changed: Settings): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const save = async () => {
      await whileBound(getState, send());
      dispatch(mergeSettings(changed));
    };
    return dispatch(inTurn("location", save));
  };

/** Resolves once the saves that are under way have ended, well or not. */
export const untilSettingsSaved = (): Promise<unknown> => Promise.all(Object.values(lastSave));
