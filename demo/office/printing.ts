// Which printers the devices know, and the paper that came out of them.

import type { Time } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { exampleKitchenPrinter, exampleReceiptPrinter } from "@/records/examples/devices";
import type { LegacyPrinter } from "@/records/printers";
import type { Device } from "@/records/shop";
import type { Call } from "../call";
import { printerAddresses } from "../counter/printers";
import type { Database } from "./database";

/** One strip of paper: from the first line to the cut. */
export interface Slip {
  ID: number;
  /** The printer's address. */
  PRINTER: string;
  DATE_CREATED: Time;
  /** What was printed, as HTML and as plain text. */
  HTML: string;
  TEXT: string;
  /** False: the paper still hangs in the printer. */
  CUT: boolean;
  /** How often the cash drawer was kicked open. */
  DRAWER: number;
}

const { front, bar, kitchen } = exampleDevices;

export const printingTables = (db: Database) => ({
  printers: db.table<LegacyPrinter>("printers", [
    ...firstPrinters(front),
    ...firstPrinters(bar, printerAddresses.bar),
    // What comes from outside the registers.
    {
      ...exampleKitchenPrinter(kitchen.ID * 10 + 2, kitchen, printerAddresses.kitchen),
      TARGET_DEVICE_ID: null,
      PLATFORMS: '["WEB","MOBILE","KIOSK"]',
    },
  ]),
  slips: db.table<Slip>("slips", []),
});

export const printingCache = ({ office }: Call) => ({ printers: office.printers.list() });

/** A device prints its receipts at the counter, and what it sells in the kitchen. */
export const firstPrinters = (device: Device, counter: string = printerAddresses.counter): LegacyPrinter[] => [
  exampleReceiptPrinter(device.ID * 10 + 1, device, counter),
  exampleKitchenPrinter(device.ID * 10 + 2, device, printerAddresses.kitchen),
];
