// Everything that the café's back office remembers.
import type { Cents, Time } from "@/records/common";
import type { BillingAccount, GiftCardRecord, Patron } from "@/records/customers";
import {
  exampleBillingAccounts,
  exampleDeviceSettings,
  exampleDevices,
  exampleEmployees,
  exampleFundraiser,
  exampleGiftCards,
  exampleKitchenPrinter,
  exampleLocation,
  exampleMenu,
  examplePatrons,
  exampleReader,
  exampleReceiptPrinter,
  exampleSecondLocation,
  exampleSettings,
  exampleSupportText,
} from "@/records/examples";
import type { DashboardProduct, Product } from "@/records/menu";
import type { LegacyPrinter } from "@/records/printers";
import type { CardReader } from "@/records/readers";
import type { Device, SupportText } from "@/records/shop";
import type { CashDrawer } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import type { Intent, Reader } from "./cardReader";
import type { Database } from "./database";
import { printerAddresses } from "./printers";

/** Who may sign in, by phone: the owner, an employee without a location, and somebody who wrote STOP. */
export const accounts = [
  { ID: 1, PHONE: "14155550134", NAME: "Mara Lindqvist", LOCATIONS: [exampleLocation, exampleSecondLocation] },
  { ID: 2, PHONE: "14155550135", NAME: "Ines Duarte", LOCATIONS: [] },
  { ID: 3, PHONE: "14155550136", NAME: "Theo Okafor Bell", LOCATIONS: [exampleLocation], UNSUBSCRIBED: true },
];

export type Account = (typeof accounts)[number];
export type OfficeDevice = Device & { LOCATION_ID: number };

/** A text message or an e-mail that the back office sent. */
export interface Message {
  ID: number;
  /** A phone number, "1" and ten digits, or an e-mail address. */
  TO: string;
  CONTENT: string;
  DATE_CREATED: Time;
}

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

const inLocation = (device: Device): OfficeDevice => ({ ...device, LOCATION_ID: exampleLocation.ID });

/** The settings that a device starts with: it has a card reader of its own. */
export const firstSettings = (device: number): Record<string, string> => ({
  ...exampleDeviceSettings,
  WIFI_READER: readerOf(device),
  PRE_CHECKOUT_READER_DISPLAY: "1",
});
export const readerOf = (device: number) => `reader_${device}`;

/** A device prints its receipts at the counter, and what it sells in the kitchen. */
export const firstPrinters = (device: Device, counter: string = printerAddresses.counter): LegacyPrinter[] => [
  exampleReceiptPrinter(device.ID * 10 + 1, device, counter),
  exampleKitchenPrinter(device.ID * 10 + 2, device, printerAddresses.kitchen),
];

const { front, bar, kitchen } = exampleDevices;

export function openOffice(db: Database) {
  const now = Date.now();
  const drawer: CashDrawer = {
    ID: 1,
    DEVICE_ID: null,
    DEVICE_NAME: null,
    EMPLOYEE_ID: null,
    EMPLOYEE_NAME: null,
    DATE_OPEN: now - 3 * 3_600_000,
    DATE_CLOSE: null,
    DATE_VERIFIED: null,
    AMOUNT_OPEN: 20_000,
    AMOUNT_CLOSE: null,
    AMOUNT_EXPECTED: 20_000,
    CASH_REMAINING: 20_000,
    OPEN_EMPLOYEE_NAME: exampleEmployees.manager.FULL_NAME,
    PAYINS: [],
  };
  return {
    db,
    /** Who is signed in, by user token. An expired one is told so, once it asks. */
    sessions: db.table<{ ID: string; ACCOUNT: number; EXPIRED?: boolean }>("sessions", []),
    /** Codes that were sent and not yet typed. */
    logins: db.table<{ ID: string; PHONE: string; CODE: string; TRIES: number; DATE: Time }>("logins", []),
    messages: db.table<Message>("messages", []),

    devices: db.table<OfficeDevice>("devices", Object.values(exampleDevices).map(inLocation)),
    /** By location, and by device. */
    settings: db.table<{ ID: number; SETTINGS: Record<string, string> }>("settings", [
      { ID: exampleLocation.ID, SETTINGS: exampleSettings },
      { ID: exampleSecondLocation.ID, SETTINGS: exampleSettings },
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

    products: db.table<Product>("products", exampleMenu.products),
    placements: db.table<{ ID: number; PRODUCTS: DashboardProduct[] }>(
      "placements",
      exampleMenu.dashboard.data.map(({ ID }) => ({
        ID,
        PRODUCTS: exampleMenu.dashboard.products.filter(({ DASHBOARD_ID }) => DASHBOARD_ID === ID),
      })),
    ),

    tickets: db.table<TicketRecord>("tickets", []),
    patrons: db.table<Patron>("patrons", examplePatrons(5000)),
    giftCards: db.table<GiftCardRecord & { ID: number }>("giftCards", exampleGiftCards as []),
    billings: db.table<BillingAccount>("billings", exampleBillingAccounts),
    /** Cards whose sales earn points for an account by themselves. */
    linkedCards: db.table<{ ID: string; ACCOUNT_ID: number }>("linkedCards", []),
    // Read already: on the register an unread one is a dot that nothing on it would take away.
    supportTexts: db.table<SupportText & { ID: number }>("supportTexts", [
      { ...exampleSupportText(now), ID: 1, DATE_CLOSED: now },
    ]),
    fundraisers: [exampleFundraiser(now)],
    drawers: db.table<CashDrawer>("drawers", [drawer]),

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
    /** The Bluetooth readers on the counter, by serial number. */
    handhelds: db.table<{ ID: string; ON: boolean; BATTERY: number }>("handhelds", [
      { ID: "EX-0003", ON: true, BATTERY: 0.85 },
    ]),
    readers: db.table<Reader>("readers", []),
    intents: db.table<Intent>("intents", []),
    /** Key pairs under which registers keep the cards that they take offline. */
    crypts: db.table<{ ID: string; ENCRYPTION_KEY: string; DECRYPTION_KEY: string }>("crypts", []),
    reports: db.table<{ ID: number; REPORT: Record<string, unknown> }>("reports", []),
    pictures: db.table<{ ID: string; TYPE: string; CONTENT: string }>("pictures", []),
  };
}

export type Office = ReturnType<typeof openOffice>;

export const sum = <Item>(items: readonly Item[], amount: (item: Item) => Cents | null | undefined): Cents =>
  items.reduce((total, item) => total + (amount(item) ?? 0), 0);
