// How each location and each device is set.

import { exampleDeviceSettings, exampleDevices, exampleLocation, exampleSettings } from "@/records/examples";
import type { Settings } from "@/records/settings";
import { exampleSecondLocation } from "../seed/accounts";
import { deviceChoices, locationChoices, scannerHost } from "../seed/settings";
import { staffSettings } from "../seed/staff";
import type { Database } from "./database";
import type { Office } from "./office";
import { readerOf } from "./readers";

const { front, bar, kitchen, grill } = exampleDevices;

const coupons = { SHOW_COUPON_CHECKOUT: "1" };
const freeItems = { ADVANCED_LOYALTY_ENABLED: "0", MOBILE_REWARD_MAX_REDEEM: "600" };

export const settingsTables = (db: Database) => ({
  /** By location, and by device. */
  settings: db.table<{ ID: number; SETTINGS: Settings }>("settings", [
    {
      ID: exampleLocation.ID,
      SETTINGS: { ...locationChoices, ...scannerHost, ...exampleSettings, ...staffSettings, ...coupons },
    },
    {
      ID: exampleSecondLocation.ID,
      SETTINGS: { ...locationChoices, ...exampleSettings, ...staffSettings, ...freeItems, REPORTING_MODE: "AUDIT" },
    },
  ]),
  deviceSettings: db.table<{ ID: number; SETTINGS: Settings }>("deviceSettings", [
    { ID: front.ID, SETTINGS: firstSettings(front.ID) },
    { ID: bar.ID, SETTINGS: firstSettings(bar.ID) },
    ...[kitchen, grill].map(({ ID }) => ({
      ID,
      SETTINGS: {
        ...deviceChoices(ID),
        ...exampleDeviceSettings,
        PIN_PROTECT_POS: "0",
        CHECKOUT_SOUND: "1",
      },
    })),
  ]),
});

export const settingsOf = (office: Office, location: number) => office.settings.get(location)?.SETTINGS ?? {};
export const deviceSettingsOf = (office: Office, device: number) => office.deviceSettings.get(device)?.SETTINGS ?? {};

/** The settings that a device starts with: it has a card reader of its own. */
export const firstSettings = (device: number): Settings => ({
  ...deviceChoices(device),
  ...exampleDeviceSettings,
  WIFI_READER: readerOf(device),
  PRE_CHECKOUT_READER_DISPLAY: "1",
});
