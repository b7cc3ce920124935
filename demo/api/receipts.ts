// The printers of receipt templates, what prints on which, whose drawer opens for whom, and the orders for them.
import type { Time } from "@/records/common";
import type { DrawerRoute, PrintFilters, ReceiptAssignment, ReceiptPrinter } from "@/records/printers";
import { type Call, Refusal, type Routes } from "../call";
import type { Table } from "../office/database";
import type { Office } from "../office/office";
import { allHere, findHere, flag, type Located, namedDevice } from "../office/printing";
import { ticketOf } from "../office/tickets";

/**
 * routesOf fills in these fields itself, so no family's read returns them. DATE_ARCHIVED is null
 * from creation on, until a DELETE sets the time.
 */
type Kept = { ID: number; DATE_ARCHIVED: Time | null };

/**
 * What sets one kind of record apart. routesOf turns it into a POST, a PATCH and a DELETE route,
 * and list reads the same table for the cache.
 */
interface Family<Item extends Kept> {
  path: string;
  event: string;
  table: (office: Office) => Table<Located<Item>>;
  /**
   * Runs for POST and PATCH alike, so a PATCH has to send the whole record too, not just the
   * fields that differ.
   */
  read: (call: Call) => Omit<Item, keyof Kept>;
  /** With the records that it names, as they are now. */
  show: (office: Office, item: Item) => Item;
  /** Tells of the records that embed this one. */
  onChange?: (call: Call, item: Item) => void;
}

const printers: Family<ReceiptPrinter> = {
  path: "receipts/printers",
  event: "RECEIPT_PRINTER_UPSERT",
  table: (office) => office.receiptPrinters,
  read: (call) => ({
    NAME: call.text("NAME"),
    IP_ADDRESS: call.text("IP_ADDRESS"),
    DEVICE_ID: namedDevice(call),
    CASH_DRAWER: flag(call.body.CASH_DRAWER),
    ENABLED: flag(call.body.ENABLED),
  }),
  // Only the shown copy carries DEVICE. The table keeps the bare DEVICE_ID, so a renamed device
  // shows its new name at the next reading.
  show: (office, printer) => ({ ...printer, DEVICE: deviceOf(office, printer) }),
  // Links and drawer routes are sent with their printer inside, so a device's copies go stale when
  // the printer changes. If printer 5 gets a new name, each link and route of this location with
  // RECEIPT_PRINTER_ID 5 is told again.
  onChange(call, { ID }) {
    const isOfIt = ({ RECEIPT_PRINTER_ID }: { RECEIPT_PRINTER_ID: number }) => RECEIPT_PRINTER_ID === ID;
    for (const link of list(call, links).filter(isOfIt)) call.tell(links.event, link);
    for (const route of list(call, drawers).filter(isOfIt)) call.tell(drawers.event, route);
  },
};

const links: Family<ReceiptAssignment> = {
  path: "receipts/devices",
  event: "DEVICE_PRINTER_UPSERT",
  table: (office) => office.receiptLinks,
  read(call) {
    const { office, number, body } = call;
    // The template has to exist before a link to it is stored; the printer gets its own lookup in
    // namedPrinter.
    if (!office.templates.get(number("RECEIPT_ID"))) throw new Refusal("RECORD_NOT_FOUND", "No such template");
    return {
      RECEIPT_ID: number("RECEIPT_ID"),
      RECEIPT_PRINTER_ID: namedPrinter(call),
      ENABLED: flag(body.ENABLED),
      PRINT_ON_TICKET: flag(body.PRINT_ON_TICKET),
      ONLY_PRINT_NEW: flag(body.ONLY_PRINT_NEW),
      TOGGLE: call.record<PrintFilters>("TOGGLE"),
    };
  },
  show: ({ templates, receiptPrinters }, link) => ({
    ...link,
    RECEIPT: templates.get(link.RECEIPT_ID),
    RECEIPT_PRINTER: receiptPrinters.get(link.RECEIPT_PRINTER_ID),
  }),
};

const drawers: Family<DrawerRoute> = {
  path: "receipts/drawers",
  event: "PRINTER_DRAWER_UPSERT",
  table: (office) => office.drawerRoutes,
  read: (call) => ({
    RECEIPT_PRINTER_ID: namedPrinter(call),
    DEVICE_ID: namedDevice(call),
    ENABLED: flag(call.body.ENABLED),
  }),
  show: (office, route) => ({
    ...route,
    DEVICE: deviceOf(office, route),
    RECEIPT_PRINTER: office.receiptPrinters.get(route.RECEIPT_PRINTER_ID),
  }),
};

export const receiptRoutes: Routes = {
  "GET receipts/cache": (call) => ({
    receipts: call.office.templates.list(),
    printers: list(call, printers),
    devices: list(call, links),
    drawers: list(call, drawers),
  }),
  ...routesOf(printers),
  ...routesOf(links),
  ...routesOf(drawers),

  "POST receipts/order/:id": (call) => call.tell("EXECUTE_PRINT_ORDER", { ...call.body, ticket: ticketOf(call) }),
  "POST receipts/cash/order": ({ number, tell }) =>
    tell("EXECUTE_CASH_DRAWER_ORDER", { DEVICE_ID: number("DEVICE_ID") }),
};

/** Deleting archives. Every device hears of each change. */
function routesOf<Item extends Kept>({ path, event, table, read, show, onChange }: Family<Item>): Routes {
  // The order counts: onChange shows links and routes with the printer as the table holds it, so
  // the new record must be stored first.
  const put = (call: Call, item: Located<Kept>) => {
    const shown = show(call.office, table(call.office).put(item as Located<Item>));
    call.tell(event, shown);
    onChange?.(call, shown);
    return shown;
  };
  // PATCH and DELETE both start from the stored record, so the fields that they don't replace
  // survive.
  const find = (call: Call) => findHere(call, table(call.office));
  return {
    // The ids are counted per path, so each family has a sequence of its own.
    [`POST ${path}`]: (call) =>
      put(call, { ...read(call), ID: call.office.db.next(path), LOCATION_ID: call.location.ID, DATE_ARCHIVED: null }),
    // What was read comes last and wins, while ID, LOCATION_ID and DATE_ARCHIVED stay as they
    // were, since read never returns them.
    [`PATCH ${path}/:id`]: (call) => put(call, { ...find(call), ...read(call) }),
    // The record stays in the table with a time in DATE_ARCHIVED, and goes out under the same
    // event as any other change.
    [`DELETE ${path}/:id`]: (call) => put(call, { ...find(call), DATE_ARCHIVED: Date.now() }),
  };
}

/**
 * Defined below the routes that use it. That works because routesOf only builds handlers while the
 * module loads; calling list there directly would throw.
 */
const list = <Item extends Kept>(call: Call, { table, show }: Family<Item>) =>
  allHere(call, table(call.office)).map((item) => show(call.office, item));

/**
 * Looks the printer up before its id is stored, so a link or a route takes the ID of a record that
 * was found, not the bare number from the request.
 */
const namedPrinter = (call: Call) => findHere(call, call.office.receiptPrinters, call.number("RECEIPT_PRINTER_ID")).ID;

/** Without its token. */
const deviceOf = ({ devices }: Office, { DEVICE_ID }: { DEVICE_ID: number }) => ({
  ID: DEVICE_ID,
  NAME: devices.get(DEVICE_ID)?.NAME ?? "",
});
