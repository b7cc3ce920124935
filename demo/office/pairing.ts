// Which card readers wait to be paired, and what each device takes its payments with.
import { randomInt } from "node:crypto";
import type { Time } from "@/records/common";
import { Refusal } from "../call";
import type { Database } from "./database";
import type { Office } from "./office";
import { deviceSettingsOf } from "./settings";

/** An internet reader on the counter, by its serial number. One of which nothing is noted shows no code, and answers. */
export interface WifiReader {
  ID: string;
  /** What its screen shows while it waits to be paired. It works once. */
  CODE?: string | null;
  /** It has lost its network, and answers no ping. */
  OFF?: boolean;
}

export interface Ping {
  ID: string;
  READER_ID: number;
  created: Time;
  responded: Time | null;
  confirmed: Time | null;
  isDropped: boolean;
}

export const pairingTables = (db: Database) => ({
  wifiReaders: db.table<WifiReader>("wifiReaders", [{ ID: "EX-0101", CODE: "amber-otter-maple" }]),
  pings: db.table<Ping>("pings", []),
});

const WORDS = "aqua birch cedar coral fern heron ivory lark lotus olive pearl plum quail sepia tulip wren".split(" ");

export const showCode = (office: Office, ID: string): WifiReader =>
  office.wifiReaders.put({
    ...office.wifiReaders.get(ID),
    ID,
    CODE: [1, 2, 3].map(() => WORDS[randomInt(WORDS.length)]).join("-"),
  });

export const recordOfSerial = (office: Office, serial: string) =>
  office.cardReaders.find(({ SERIAL_NUMBER, DATE_ARCHIVED }) => SERIAL_NUMBER === serial && !DATE_ARCHIVED);

/**
 * Answers with the serial number of the reader that shows this code. It must belong to no record but `own`. In the place
 * of a new one the next is unpacked.
 */
export function redeemCode(office: Office, code: unknown, own?: number): string {
  const reader = office.wifiReaders.find(({ CODE }) => CODE && CODE === code);
  const record = reader && recordOfSerial(office, reader.ID);
  if (!reader || (record && record.ID !== own)) {
    const message = "No reader that could be paired shows this code";
    throw new Refusal("READER_INVALID", message, { error: { rawType: "invalid_request_error", message } });
  }
  office.wifiReaders.put({ ...reader, CODE: null });
  if (!record) showCode(office, `EX-${String(office.db.next("reader serial", 102)).padStart(4, "0")}`);
  return reader.ID;
}

/** The records that serve a device. */
export const readersOf = (office: Office, device: number) =>
  office.cardReaders.filter(({ TARGET_DEVICE_ID, DATE_ARCHIVED }) => TARGET_DEVICE_ID === device && !DATE_ARCHIVED);

export const hasOwnRecord = (office: Office, device: number) =>
  readersOf(office, device).some(({ MODE }) => MODE === "POS");

/** Simple mode is a reader for payments without a record. */
export const isInSimpleMode = (office: Office, device: number): boolean =>
  Boolean(deviceSettingsOf(office, device).WIFI_READER) && !hasOwnRecord(office, device);

export const setWifiReader = (office: Office, ID: number, WIFI_READER: string | null) =>
  void office.deviceSettings.put({ ID, SETTINGS: { ...deviceSettingsOf(office, ID), WIFI_READER } });
