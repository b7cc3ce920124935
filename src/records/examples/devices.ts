/*
 * Builds printer records for a given device, and holds one card reader. Both printer builders go
 * through one shared base, in which the flags are off and the filters are `*`, and pass just what
 * sets them apart. The reader takes its target id from the front register while the module loads,
 * so `index.ts` has to be evaluated before this code.
 */
import type { LegacyPrinter } from "../printers";
import type { CardReader } from "../readers";
import type { Device } from "../shop";
import { exampleDevices, OPENED } from ".";

/**
 * `more` is spread last and wins over the defaults. `TARGET_DEVICE_ID` stays null unless it is
 * given there, as the kitchen printer does.
 */
const printer = (ID: number, NAME: string, device_: Device, IP_ADDRESS: string, more: Partial<LegacyPrinter>) =>
  ({
    ID,
    NAME,
    DEVICE_ID: device_.ID,
    IP_ADDRESS,
    TARGET_DEVICE_ID: null,
    MAKE_TICKET: 0,
    PLATFORMS: "*",
    TYPES: "*",
    CATEGORIES: "*",
    MODIFIERS: "*",
    PRINT_PLACED: 0,
    ONLY_PRINT_NEW: 0,
    PRINT_SEPARATE_ITEMS: 0,
    PRINT_ALL_CATEGORIES: 0,
    NEW_LINE_MODIFIERS: 0,
    IGNORE_MODIFIER_NAME: 0,
    GROUP_BY_CATEGORY: 0,
    DISABLED: 0,
    CASH_DRAWER: 0,
    PRINT_PAYMENTS: 0,
    DATE_CREATED: OPENED,
    DATE_UPDATED: OPENED,
    ...more,
  }) satisfies LegacyPrinter;

/** Prints receipts when asked, and has the cash drawer. */
export const exampleReceiptPrinter = (ID: number, device_: Device, IP_ADDRESS: string): LegacyPrinter =>
  printer(ID, "Receipts", device_, IP_ADDRESS, { CASH_DRAWER: 1, PRINT_PAYMENTS: 1 });

/** Prints in the kitchen what is ordered at one register. */
export const exampleKitchenPrinter = (ID: number, device_: Device, IP_ADDRESS: string): LegacyPrinter =>
  printer(ID, "Kitchen", device_, IP_ADDRESS, { MAKE_TICKET: 1, PRINT_PLACED: 1, TARGET_DEVICE_ID: device_.ID });

export const exampleReader: CardReader = {
  ID: 1,
  NAME: "Front Counter Reader",
  TYPE: "WIFI",
  MODE: "POS",
  TARGET_DEVICE_ID: exampleDevices.front.ID,
  SERIAL_NUMBER: "EX-0001",
  DATE_ARCHIVED: null,
  SETTINGS: { CART_ITEM_DISPLAY: "ITEM_ONLY" },
  DEVICE_TYPE: "Countertop reader",
};
