import { request } from "@/backoffice/request";
import type { DeviceSettings, LocationSettings } from "@/records/settings";
import type { Thunk } from "@/store/reducer";
import { updateDeviceSettings, updateSettings } from "@/store/slices/shop";
import { ignore } from "@/values/ignore";

const maps = {
  location: { field: "settings", path: "settings", update: updateSettings },
  device: { field: "deviceSettings", path: "settings/device", update: updateDeviceSettings },
} as const;

// The back office takes only whole maps. So the saves of one map wait for each other, and each copies the map when
// its turn comes: otherwise the second of two quick changes would undo the first.
const lastSave: Record<keyof typeof maps, Promise<unknown>> = {
  location: Promise.resolve(),
  device: Promise.resolve(),
};

/** Saves settings of the location or of this device. Rejects, and leaves the store as it is, when that fails. */
export const saveSettings =
  (scope: keyof typeof maps, changes: LocationSettings | DeviceSettings): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const { field, path, update } = maps[scope];
    const save = lastSave[scope].then(async () => {
      const settings = { ...getState().shop[field], ...changes };
      await request(path, "PATCH", { SETTINGS: settings });
      dispatch(update(settings));
    });
    lastSave[scope] = save.catch(ignore);
    return save;
  };
