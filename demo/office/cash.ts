// The cash drawers, and the drivers' banks among them. Whatever moves cash goes through `saveDrawer`, so that what a
// drawer is expected to hold is always right.
import { type Cents, HOUR, type Time } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import type { Employee } from "@/records/shop";
import type { CashDrawer, CashDrawerEvent } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import { type Call, Refusal } from "../call";
import type { Database, Table } from "./database";
import { FIRST_ID, findOwn, type Located, listOwn } from "./located";
import type { Office } from "./office";
import { isTip } from "./payments";
import { settingsOf } from "./settings";
import { shopDay, whenShown } from "./shopTime";
import { awaitPayout, findEmployee } from "./staff";
import { sum } from "./sum";

/** With the key of its receipt's photo. */
export type OfficeEvent = CashDrawerEvent & { PICTURE?: string | null };

export interface OfficeDrawer extends Located<CashDrawer> {
  STORE_BANK_ID: number | null;
  /** Sales less refunds. */
  CASH_SALES: { TOTAL_COLLECTED: Cents };
  PAYINS: OfficeEvent[];
  VERIFIED_NOTES?: string | null;
}

export function cashTables(db: Database) {
  const drawers = db.table<OfficeDrawer>("drawers", []);
  if (!drawers.list().length) {
    const midnight = whenShown(shopDay(Date.now(), exampleLocation.ID), exampleLocation.ID);
    const DATE_OPEN = Math.max(Date.now() - 3 * HOUR, midnight); // it is today's
    const opened = { DATE_OPEN, OPEN_EMPLOYEE_NAME: exampleEmployees.manager.FULL_NAME };
    addDrawer({ db, drawers }, { ...opened, LOCATION_ID: exampleLocation.ID, AMOUNT_OPEN: 20_000 });
  }
  return { drawers };
}

type Drawers = { db: Database; drawers: Table<OfficeDrawer> };

/** A new drawer: the whole location's, empty and not opened, unless the fields say otherwise. */
export function addDrawer(office: Drawers, fields: Located<Partial<OfficeDrawer>>): OfficeDrawer {
  const ID = fields.ID ?? office.db.next("drawer", FIRST_ID);
  return saveDrawer(office, {
    ID,
    MANAGEMENT_ID: ID,
    STORE_BANK_ID: null,
    DEVICE_ID: null,
    DEVICE_NAME: null,
    EMPLOYEE_ID: null,
    EMPLOYEE_NAME: null,
    DATE_OPEN: null,
    DATE_CLOSE: null,
    DATE_VERIFIED: null,
    AMOUNT_OPEN: 0,
    AMOUNT_CLOSE: null,
    AMOUNT_VERIFIED: null,
    AMOUNT_EXPECTED: 0,
    CASH_REMAINING: null,
    CASH_SALES: { TOTAL_COLLECTED: 0 },
    PAYINS: [],
    ...fields,
  });
}

export function saveDrawer({ drawers }: Drawers, drawer: OfficeDrawer): OfficeDrawer {
  const PAYIN_TOTAL = sum(drawer.PAYINS, ({ AMOUNT }) => AMOUNT);
  const AMOUNT_EXPECTED = drawer.AMOUNT_OPEN + drawer.CASH_SALES.TOTAL_COLLECTED + PAYIN_TOTAL;
  return drawers.put({ ...drawer, PAYIN_TOTAL, AMOUNT_EXPECTED });
}

/** The location's drawers that haven't been closed, opened or not; no driver's bank. */
export const unclosedDrawers = (call: Call): OfficeDrawer[] =>
  listOwn(call, call.office.drawers).filter(({ DATE_CLOSE, EMPLOYEE_ID }) => DATE_CLOSE == null && EMPLOYEE_ID == null);

export const openDrawers = (call: Call): OfficeDrawer[] => unclosedDrawers(call).filter(({ DATE_OPEN }) => DATE_OPEN);

/** Where the calling device's cash goes: into its own open drawer, else into the location's. */
export function activeDrawer(call: Call): OfficeDrawer | undefined {
  return ownFirst(call, openDrawers(call));
}

const ownFirst = ({ device }: Call, drawers: OfficeDrawer[]) =>
  drawers.find(({ DEVICE_ID }) => DEVICE_ID === device.ID) ?? drawers.find(({ DEVICE_ID }) => DEVICE_ID == null);

/** The one that was open then, also when it has been closed since: it holds what was sold without a connection. */
const activeDrawerAt = (call: Call, time: Time) =>
  ownFirst(
    call,
    listOwn(call, call.office.drawers).filter(
      ({ EMPLOYEE_ID, DATE_OPEN, DATE_CLOSE }) =>
        EMPLOYEE_ID == null && DATE_OPEN && DATE_OPEN <= time && (DATE_CLOSE == null || DATE_CLOSE > time),
    ),
  ) ?? activeDrawer(call);

export function findOpenDrawer(call: Call, id: unknown): OfficeDrawer {
  const drawer = openDrawers(call).find(({ ID }) => ID === Number(id));
  if (!drawer) throw new Refusal("CASH_DRAWER_NOT_OPEN");
  return drawer;
}

/**
 * Cash from a customer, or below 0 back to one: it counts among a drawer's cash sales. A named drawer has to be open.
 * Without a name it is the calling device's, and where that has none, nobody keeps count.
 */
export function bookCash(call: Call, amount: Cents, drawerId?: unknown): void {
  addSales(call, drawerId == null ? activeDrawer(call) : findOpenDrawer(call, drawerId), amount);
}

function addSales(call: Call, active: OfficeDrawer | undefined, amount: Cents): void {
  const drawer = amount ? (active ?? openInBank(call)) : undefined;
  if (!drawer) return;
  const CASH_SALES = { TOTAL_COLLECTED: drawer.CASH_SALES.TOTAL_COLLECTED + amount };
  saveDrawer(call.office, { ...drawer, CASH_SALES });
}

/** Where a bank is open, no register sells into none: its own drawer is opened, or it gets one. */
function openInBank(call: Call): OfficeDrawer | undefined {
  const { office, device, location } = call;
  const bank = listOwn(call, office.banks).find(({ DATE_CLOSE }) => DATE_CLOSE == null);
  if (!bank) return undefined;
  const own = unclosedDrawers(call).find(({ DEVICE_ID }) => DEVICE_ID === device.ID);
  if (own) return saveDrawer(office, { ...own, DATE_OPEN: Date.now() });
  const register = { LOCATION_ID: location.ID, DEVICE_ID: device.ID, DEVICE_NAME: device.NAME };
  return addDrawer(office, { ...register, STORE_BANK_ID: bank.ID, DATE_OPEN: Date.now() });
}

/** The cash that a ticket has just got. Whoever earned its tip may have been paid out since: it may come from an outage. */
export function bookSale(call: Call, before: TicketRecord, paid: TicketRecord): void {
  const payments = paid.PAYMENT_INTENT.PAYMENTS.slice(before.PAYMENT_INTENT.PAYMENTS.length);
  const cash = sum(payments, ({ TYPE, AMOUNT }) => (TYPE === "CASH" ? AMOUNT : 0));
  const time = payments[0]?.DATE_CREATED ?? Date.now();
  addSales(call, activeDrawerAt(call, time), cash);
  if (paid.ITEMS.some((line) => isTip(line) && line.DATE_PAYED === time)) awaitPayout(call, time);
}

export const newEvent = ({ db }: Office, fields: OfficeEvent): OfficeEvent => ({
  ID: db.next("payin", FIRST_ID),
  DATE_SENT: Date.now(),
  FULL_NAME: null,
  ...fields,
});

/** A pay-in, or below 0 a pay-out: it stands among the drawer's events. */
export function bookEvent(call: Call, { ID }: Pick<CashDrawer, "ID">, fields: OfficeEvent): OfficeDrawer {
  const drawer = findOwn(call, call.office.drawers, ID);
  if (drawer.DATE_CLOSE != null) throw new Refusal("CASH_DRAWER_CLOSED");
  const event = newEvent(call.office, { ...fields, MANAGEMENT_ID: drawer.ID });
  call.tell("PAYIN_INSERT", event);
  return saveDrawer(call.office, { ...drawer, PAYINS: [...drawer.PAYINS, event] });
}

/** Who handles the cash, by the PIN under this key. Nobody, where none is sent and none is required. */
export function cashierOf({ office, location, body }: Call, key = "EMPLOYEE_PIN"): Employee | null {
  const isRequired = settingsOf(office, location.ID).REQUIRE_EMPLOYEE_PIN_CASH_DRAWER_EVENT === "1";
  return body[key] || isRequired ? findEmployee(office, body[key]) : null;
}

/** Cents that were counted. */
export function countOf({ number }: Call, key: string): Cents {
  if (number(key) < 0) throw new Refusal("AMOUNT_INVALID");
  return number(key);
}
