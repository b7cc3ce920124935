/*
 * Stores the settings of a location and of a device, and the tips that a location's card readers
 * offer. Each request is checked as a whole before anything is stored, and each record has the ID
 * of its location or device, so there is one per owner and a put replaces it. Changes to a
 * location's settings are told to devices; those of a single device and the tips are only
 * returned.
 */
import type { ReaderTipSettings } from "@/records/readers";
import type { Settings } from "@/records/settings";
import { type Call, Refusal, type Routes } from "../call";
import { settingsOf } from "../office/settings";

export const settingsRoutes: Routes = {
  // Both take the whole map: a key that it lacks is gone.
  "PATCH settings": (call) => {
    const { SETTINGS } = call.office.settings.put({ ID: call.location.ID, SETTINGS: readSettings(call) });
    call.tell("SETTINGS_UPDATE", SETTINGS);
    return SETTINGS;
  },
  "PATCH settings/device": (call) =>
    call.office.deviceSettings.put({ ID: call.device.ID, SETTINGS: readSettings(call) }).SETTINGS,

  /** Only what customers are told to wait. */
  "PATCH partner/settings/v2": (call) => {
    const { office, location, tell } = call;
    const changed = readSettings(call);
    // The new keys go over the stored ones and the others stay. Devices hear just the changed
    // keys, under SETTING_UPDATE, whereas the full map goes out as SETTINGS_UPDATE.
    office.settings.put({ ID: location.ID, SETTINGS: { ...settingsOf(office, location.ID), ...changed } });
    tell("SETTING_UPDATE", changed);
  },

  "GET terminal/tip/settings": ({ office, location }) => office.readerTips.get(location.ID)?.TIPS,
  "POST terminal/tip/settings": (call) =>
    call.office.readerTips.put({ ID: call.location.ID, TIPS: readTips(call) }).TIPS,
  "DELETE terminal/tip/settings": ({ office, location }) => office.readerTips.remove(location.ID),
};

function readSettings({ record }: Call): Settings {
  const settings = record<Settings>("SETTINGS");
  const isPlain = (value: unknown) => value === null || typeof value === "string" || typeof value === "number";
  // An array needs its own check: the values of ["1"] are plain and would pass. Nested values such
  // as { TIP_OPTIONS: ["15%"] } fail on isPlain, and so do booleans.
  if (Array.isArray(settings) || !Object.values(settings).every(isPlain)) {
    throw new Refusal("REQUEST_INVALID", "SETTINGS must be a map of texts, numbers and nulls");
  }
  return settings;
}

function readTips({ list, number }: Call): ReaderTipSettings {
  const percentages = list<number>("percentages");
  const fixed_amounts = list<number>("fixed_amounts");
  const smart_tip_threshold = number("smart_tip_threshold");
  // Number.isInteger converts nothing, so null and "10" are refused as well. The limit of 100
  // holds for percentages only; amounts and the threshold just can't be negative.
  const isValid =
    percentages.length === 3 &&
    fixed_amounts.length === 3 &&
    [...percentages, ...fixed_amounts, smart_tip_threshold].every((value) => Number.isInteger(value) && value >= 0) &&
    percentages.every((percent) => percent <= 100);
  if (!isValid) throw new Refusal("REQUEST_INVALID", "Three whole amounts, and three percentages up to 100");
  return { percentages, fixed_amounts, smart_tip_threshold };
}
