// The card readers of the location, and what the card processor remembers.

import { exampleDevices } from "@/records/examples";
import { exampleReader } from "@/records/examples/devices";
import type { CardReader } from "@/records/readers";
import type { Intent, Reader } from "../counter/cardReader";
import type { CardSetup } from "../counter/cardSetups";
import type { KeyedCard } from "../counter/keyedCards";
import type { Collection } from "../counter/otherReaders";
import type { Database } from "./database";

const { bar } = exampleDevices;

export const readerTables = (db: Database) => ({
  cardReaders: db.table<CardReader>("cardReaders", [
    exampleReader,
    { ...exampleReader, ID: 2, NAME: "Bar Reader", SERIAL_NUMBER: "EX-0002", TARGET_DEVICE_ID: bar.ID },
    {
      ...exampleReader,
      ID: 3,
      NAME: "Bar Handheld",
      TYPE: "BLUETOOTH",
      MODE: "CHIPPER",
      SERIAL_NUMBER: "EX-0003",
      TARGET_DEVICE_ID: bar.ID,
      DEVICE_TYPE: "Handheld reader",
    },
  ]),
  /** The Bluetooth readers on the counter, by serial number. The second is new, and needs an update. */
  handhelds: db.table<{ ID: string; ON: boolean; BATTERY: number; UPDATE?: boolean }>("handhelds", [
    { ID: "EX-0003", ON: true, BATTERY: 0.85 },
    { ID: "EX-0004", ON: true, BATTERY: 0.9, UPDATE: true },
  ]),
  readers: db.table<Reader>("readers", []),
  collections: db.table<Collection>("collections", []),
  intents: db.table<Intent>("intents", []),
  cardSetups: db.table<CardSetup>("cardSetups", []),
  keyedCards: db.table<KeyedCard>("keyedCards", []),
  /** Key pairs under which registers keep the cards that they take offline. */
  crypts: db.table<{ ID: string; ENCRYPTION_KEY: string; DECRYPTION_KEY: string }>("crypts", []),
});

export const readerOf = (device: number) => `reader_${device}`;
