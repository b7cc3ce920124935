import type { Routes } from "../call";
import { settingsOf } from "../office/settings";

type Settings = Record<string, string>;

export const settingsRoutes: Routes = {
  // Both take the whole map: a key that it lacks is gone.
  "PATCH settings": ({ office, location, record, tell }) => {
    const { SETTINGS } = office.settings.put({ ID: location.ID, SETTINGS: record<Settings>("SETTINGS") });
    tell("SETTINGS_UPDATE", SETTINGS);
    return SETTINGS;
  },
  "PATCH settings/device": ({ office, device, record }) =>
    office.deviceSettings.put({ ID: device.ID, SETTINGS: record<Settings>("SETTINGS") }).SETTINGS,

  /** Only the keys that change. */
  "PATCH partner/settings/v2": ({ office, location, record, tell }) => {
    const changed = Object.fromEntries(
      Object.entries(record("SETTINGS")).map(([key, value]) => [key, value == null ? "" : String(value)]),
    );
    office.settings.put({ ID: location.ID, SETTINGS: { ...settingsOf(office, location.ID), ...changed } });
    tell("SETTING_UPDATE", changed);
  },
};
