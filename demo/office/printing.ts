// Which printers the devices know, and the paper that came out of them.

import type { Time } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { exampleKitchenPrinter, exampleReceiptPrinter } from "@/records/examples/devices";
import type {
  DrawerRoute,
  Labeler,
  LabelTemplate,
  LegacyPrinter,
  ReceiptAssignment,
  ReceiptPrinter,
  ReceiptTemplate,
} from "@/records/printers";
import type { Device } from "@/records/shop";
import { type Call, Refusal } from "../call";
import { printerAddresses } from "../counter/printers";
import { exampleLabels } from "../seed/labels";
import { exampleTemplates } from "../seed/templates";
import type { Database, Table } from "./database";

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

export type Located<Item> = Item & { LOCATION_ID: number };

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
  templates: db.table<ReceiptTemplate>("templates", Object.values(exampleTemplates)),
  receiptPrinters: db.table<Located<ReceiptPrinter>>("receiptPrinters", []),
  receiptLinks: db.table<Located<ReceiptAssignment>>("receiptLinks", []),
  drawerRoutes: db.table<Located<DrawerRoute>>("drawerRoutes", []),
  labelers: db.table<Located<Labeler>>("labelers", []),
  labels: db.table<LabelTemplate>("labels", exampleLabels),
  slips: db.table<Slip>("slips", []),
});

export const printingCache = (call: Call) => ({
  printers: call.office.printers.filter(({ DEVICE_ID }) => isDeviceHere(call, DEVICE_ID)),
});

export const isDeviceHere = ({ office, location }: Call, id: number) =>
  office.devices.get(id)?.LOCATION_ID === location.ID;

/** The device that the request names by this field. */
export function namedDevice(call: Call, field = "DEVICE_ID"): number {
  if (!isDeviceHere(call, call.number(field))) throw new Refusal("HOST_INVALID", "No device of this location");
  return call.number(field);
}

export const allHere = <Item extends Located<{ ID: number }>>({ location }: Call, table: Table<Item>): Item[] =>
  table.filter(({ LOCATION_ID }) => LOCATION_ID === location.ID);

/** A record of the caller's location: the one of the path, unless another is named. */
export function findHere<Item extends Located<{ ID: number }>>(
  call: Call,
  table: Table<Item>,
  id = Number(call.param("id")),
): Item {
  const item = table.get(id);
  if (item?.LOCATION_ID !== call.location.ID) throw new Refusal("RECORD_NOT_FOUND", `No such record: ${id}`);
  return item;
}

/** A switch comes as a number or as true and false, and is kept as a number. */
export const flag = (value: unknown) => (Number(value) ? 1 : 0);

/** A device prints its receipts at the counter, and what it sells in the kitchen. */
export const firstPrinters = (device: Device, counter: string = printerAddresses.counter): LegacyPrinter[] => [
  exampleReceiptPrinter(device.ID * 10 + 1, device, counter),
  exampleKitchenPrinter(device.ID * 10 + 2, device, printerAddresses.kitchen),
];
