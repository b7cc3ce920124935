// How each location and each device is set, and the customers' displays.
import { exampleDeviceSettings, exampleDevices, exampleLocation, exampleSettings } from "@/records/examples";
import { exampleSecondLocation } from "../seed/accounts";
import { staffSettings } from "../seed/staff";
import type { Database } from "./database";
import type { Office } from "./office";
import { readerOf } from "./readers";

const { front, bar, kitchen } = exampleDevices;

export const settingsTables = (db: Database) => ({
  /** By location, and by device. */
  settings: db.table<{ ID: number; SETTINGS: Record<string, string> }>("settings", [
    { ID: exampleLocation.ID, SETTINGS: { ...exampleSettings, ...staffSettings } },
    { ID: exampleSecondLocation.ID, SETTINGS: { ...exampleSettings, ...staffSettings } },
  ]),
  deviceSettings: db.table<{ ID: number; SETTINGS: Record<string, string | null> }>("deviceSettings", [
    { ID: front.ID, SETTINGS: firstSettings(front.ID) },
    { ID: bar.ID, SETTINGS: firstSettings(bar.ID) },
    { ID: kitchen.ID, SETTINGS: { ...exampleDeviceSettings, PIN_PROTECT_POS: "0", CHECKOUT_SOUND: "1" } },
  ]),
  displays: db.table<{ ID: string; SECRET_ID: string; DEVICE_ID: number; ENABLED: boolean }>("displays", [
    { ID: "display_example1", SECRET_ID: "secret_example1", DEVICE_ID: front.ID, ENABLED: true },
    { ID: "display_example2", SECRET_ID: "secret_example2", DEVICE_ID: bar.ID, ENABLED: false },
  ]),
});

export const settingsOf = (office: Office, location: number) => office.settings.get(location)?.SETTINGS ?? {};
export const deviceSettingsOf = (office: Office, device: number) => office.deviceSettings.get(device)?.SETTINGS ?? {};

/** The settings that a device starts with: it has a card reader of its own. */
export const firstSettings = (device: number): Record<string, string> => ({
  ...exampleDeviceSettings,
  WIFI_READER: readerOf(device),
  PRE_CHECKOUT_READER_DISPLAY: "1",
});
