/*
 * Adds three registers at the first location, each with a card reader of its own, and joins them
 * by the device's ID: the settings are stored under it, and the reader names it as its target. A
 * Bluetooth reader also gets a handheld, which is stored under the reader's serial number.
 */
import { exampleLocation } from "@/records/examples";
import { exampleReader } from "@/records/examples/devices";
import type { CardReader } from "@/records/readers";
import type { Settings } from "@/records/settings";
import { addDevice } from "../api/login";
import type { Office } from "../office/office";
import { deviceSettingsOf } from "../office/settings";

const registers: [name: string, reader: Partial<CardReader>, settings?: Settings][] = [
  ["Patio Register", { NAME: "Patio Handheld", TYPE: "BLUETOOTH", MODE: "CHIPPER", DEVICE_TYPE: "Handheld reader" }],
  ["Window Register", { NAME: "Window Front Reader", MODE: "FRONT" }, { FRONT_FACING_READER: "1" }],
  ["Bakery Register", { NAME: "Bakery Companion", MODE: "FRONT" }, { CARD_READER_V2: "1" }],
];

/** A register for each kind of reader that the back office doesn't drive, and with no other. */
export function addReaderRegisters(office: Office): void {
  // The first reader stands for all three, as they are put in one change.
  if (office.cardReaders.get(FIRST_ID)) return;
  office.db.change(() => {
    for (const [at, [name, reader, settings]] of registers.entries()) {
      const { ID } = addDevice(office, exampleLocation.ID, name);
      const SERIAL_NUMBER = `EX-0${FIRST_ID + at}`;
      const SETTINGS = { ...deviceSettingsOf(office, ID), WIFI_READER: null, PRE_CHECKOUT_READER_DISPLAY: "0" };
      // The row's settings come last, so that they win over the device's own and the two that are
      // set for all.
      office.deviceSettings.put({ ID, SETTINGS: { ...SETTINGS, ...settings } });
      office.cardReaders.put({ ...exampleReader, ...reader, ID: FIRST_ID + at, SERIAL_NUMBER, TARGET_DEVICE_ID: ID });
      if (reader.TYPE === "BLUETOOTH") office.handhelds.put({ ID: SERIAL_NUMBER, ON: true, BATTERY: 0.7 });
    }
  });
}

/** Of their readers' ids: far from those that are paired in the app. */
const FIRST_ID = 901;
