// What a ticket is to the back office: which lines it takes, what they add up to, when the kitchen gets them and when
// they are done.
import { exampleMenu } from "@/records/examples/menu";
import { exampleStoredLine } from "@/records/examples/tickets";
import type { OrderType } from "@/records/menu";
import {
  isUncaptured,
  type LineItem,
  type LineItemSelection,
  type PaymentIntent,
  TAX_STATUSES,
  type TicketDiscount,
  type TicketRecord,
} from "@/records/tickets";
import { makeKitchen } from "@/store/kitchenTickets";
import { type Call, findLocation, Refusal } from "../call";
import type { Tell } from "../counter/cardReader";
import { completesItself } from "./autoComplete";
import type { Database } from "./database";
import { takeIngredients } from "./ingredients";
import { sendMessage } from "./messages";
import type { Office } from "./office";
import { takeFromStock } from "./stock";
import { sum } from "./sum";

export const ticketTables = (db: Database) => ({ tickets: db.table<TicketRecord>("tickets", []) });

export function findTicket(office: Office, id: string): TicketRecord {
  const ticket = office.tickets.get(Number(id)) ?? office.tickets.byUniqueID(id);
  if (!ticket) throw new Refusal("TICKET_INVALID", `No such ticket: ${id}`);
  return ticket;
}

/** The ticket that the path names. */
export function ticketOf({ office, location, param }: Call, id = param("id")): TicketRecord {
  const ticket = findTicket(office, id);
  if (ticket.LOCATION_ID !== location.ID) throw new Refusal("TICKET_INVALID", "A ticket of another location");
  return ticket;
}

/** It remembers what has left the stock for it. */
export interface OfficeLine extends LineItem {
  /** Of a line that was changed after it had been sent: how the kitchen got it last. */
  SENT?: Pick<LineItem, "QUANTITY" | "SELECTIONS">;
}

/** What is told of it, without what only the office knows. */
export const asTold = <Value>(value: Value): Value =>
  value === undefined ? value : JSON.parse(JSON.stringify(value, (key, held) => (key === "SENT" ? undefined : held)));

/** What the registers and kitchens still have to do with. */
export function isOpen(ticket: TicketRecord): boolean {
  const { STATUS, DATE_VOIDED, DATE_COMPLETED, DELIVERY, PAYMENT_INTENT } = ticket;
  const isDone = DATE_COMPLETED && PAYMENT_INTENT.DATE_PAYED && (!DELIVERY || DELIVERY.DATE_DELIVERED);
  return isUncaptured(ticket) || (!DATE_VOIDED && (!isDone || STATUS === "REOPENED"));
}

/** Keeps a changed ticket. The devices hear of it only when it was open, or is so now: they hold no others. */
export function saveChange({ office, tell }: Call, ticket: TicketRecord): TicketRecord {
  if (isOpen(ticket) || isOpen(office.tickets.get(ticket.ID)!)) tell("TICKET_UPDATE", ticket);
  return office.tickets.put(ticket);
}

/** What the kitchen prepares; tips, fees and gift cards need no cook. */
const isPrepared = ({ TYPE, AUTO_COMPLETED }: LineItem) =>
  (TYPE === "PRODUCT" || TYPE === "CUSTOM_PRODUCT") && !AUTO_COMPLETED;

/** Refuses a line whose sums don't add up, or that names a product nobody has. */
function checkLine(office: Office, line: LineItem): void {
  const wrong = (what: string): never => {
    throw new Refusal("AMOUNT_INVALID", `${line.NAME}: ${what}`);
  };
  const amounts = [line.AMOUNT, line.AMOUNT_TAX ?? 0, line.TOTAL, line.QUANTITY];
  if (!amounts.every(Number.isInteger)) wrong(`${amounts} are no whole numbers`);
  if (!(line.QUANTITY > 0)) wrong(`a quantity of ${line.QUANTITY}`);
  if (line.AMOUNT + (line.AMOUNT_TAX ?? 0) !== line.TOTAL) wrong("amount and tax aren't the total");
  if (!isPrepared(line)) return;
  if (line.TYPE === "PRODUCT" && !office.products.get(Number(line.OBJECT_ID))) {
    throw new Refusal("PRODUCT_INVALID", `No such product: ${line.OBJECT_ID}`);
  }
  const selections = line.SELECTIONS ?? [];
  const adds = (key: "AMOUNT" | "AMOUNT_TAX" | "TOTAL") =>
    sum(selections, (selection: LineItemSelection) => selection[key]) * line.QUANTITY === line[key];
  if (selections.length && !(adds("AMOUNT") && adds("AMOUNT_TAX") && adds("TOTAL"))) {
    wrong("its selections don't add up to it");
  }
}

/**
 * The lines as the ticket holds them from now on: checked, numbered and in the order sent. A line that has been paid
 * never changes, and stays when it isn't sent.
 */
export function storeLines(office: Office, ticket: TicketRecord, sent: LineItem[]): LineItem[] {
  const now = Date.now();
  const batches = new Set(ticket.BATCHES.map(({ ID }) => ID));
  // A register that hasn't heard of a line's number yet sends its own.
  const find = ({ ID }: LineItem): OfficeLine | undefined =>
    ticket.ITEMS.find((held) => held.ID === ID || held.CART_ID === ID);
  const lines = sent.map((line): OfficeLine => {
    const held = find(line);
    if (held?.DATE_PAYED) return held;
    checkLine(office, line);
    // With null it is new to the kitchen, also when an employee has changed a line that was sent before. A register that
    // says nothing of the batch leaves the line to whoever is sending or making it at this moment.
    const batch = line.BATCH_ID === undefined ? held?.BATCH_ID : line.BATCH_ID;
    const isSent = batch != null && batches.has(batch);
    // Units that a flat discount has cut off a line come as a new one, in that line's batch: the kitchen has them.
    const progress = isSent ? (held ?? line) : line.BATCH_ID === undefined ? held : undefined;
    const isChanged = held?.BATCH_ID != null && (!isSent || line.QUANTITY !== held.QUANTITY);
    return {
      ...exampleStoredLine({ ...line, ID: held?.ID ?? office.db.next("record", 2_000_001) }),
      CART_ID: held?.CART_ID ?? line.ID,
      AMOUNT_TAX: line.AMOUNT_TAX ?? 0,
      TICKET_ID: ticket.ID,
      BATCH_ID: isSent ? batch : null,
      PAYMENT_ACTION_ID: null,
      DATE_CREATED: held?.DATE_CREATED ?? now,
      DATE_PAYED: null,
      DATE_STARTED: progress?.DATE_STARTED ?? null,
      DATE_COMPLETED: progress ? (progress.DATE_COMPLETED ?? null) : (line.DATE_COMPLETED ?? null),
      DATE_REFUNDED: null,
      PREP_DEVICE_ID: progress?.PREP_DEVICE_ID ?? null,
      AUTO_COMPLETED: (progress ?? line).AUTO_COMPLETED ?? 0,
      SENT: held?.SENT ?? (isChanged ? { QUANTITY: held.QUANTITY, SELECTIONS: held.SELECTIONS } : undefined),
    };
  });
  const paid = ticket.ITEMS.filter((held) => held.DATE_PAYED && !lines.includes(held));
  return [...paid, ...lines].map((line, at) => ({ ...line, SEQ: at + 1 }));
}

/** The ticket with these lines, and all that follows from them. Discounts that have been paid stay as they are. */
export function withLines(
  ticket: TicketRecord,
  ITEMS: LineItem[],
  discounts: TicketDiscount[] = ticket.DISCOUNTS,
): TicketRecord {
  const of = (types: string[]) => ITEMS.filter(({ TYPE }) => types.includes(TYPE));
  const PAYMENT_INTENT: PaymentIntent = {
    ...ticket.PAYMENT_INTENT,
    AMOUNT: sum(ITEMS, ({ AMOUNT }) => AMOUNT),
    AMOUNT_TAX: sum(ITEMS, ({ AMOUNT_TAX }) => AMOUNT_TAX),
    TOTAL: sum(ITEMS, ({ TOTAL }) => TOTAL),
    AMOUNT_TIP: sum(of(["TIP"]), ({ AMOUNT }) => AMOUNT),
    AMOUNT_FEES: sum(of(["FEE", "TICKET_FEE"]), ({ AMOUNT }) => AMOUNT),
    AMOUNT_DISCOUNT: sum(ITEMS, ({ AMOUNT_DISCOUNT }) => AMOUNT_DISCOUNT),
  };
  if (PAYMENT_INTENT.AMOUNT_PAYED < PAYMENT_INTENT.TOTAL) PAYMENT_INTENT.DATE_PAYED = null;
  // What was added to a paid ticket has been taken off again.
  else if (ITEMS.every(isPaid)) PAYMENT_INTENT.DATE_PAYED ??= PAYMENT_INTENT.PAYMENTS.at(-1)?.DATE_CREATED ?? null;
  const DISCOUNTS = [...ticket.DISCOUNTS.filter(isPaid), ...discounts.filter((discount) => !isPaid(discount))];
  const { AMOUNT_TIP: TIP, AMOUNT_FEES: FEES } = PAYMENT_INTENT;
  // One that comes back to a finished ticket is still to make.
  const isWaiting = ITEMS.some((line) => line.BATCH_ID != null && !isDone(line));
  const DATE_COMPLETED = isWaiting ? null : ticket.DATE_COMPLETED;
  return { ...ticket, ITEMS, DISCOUNTS, TIP, FEES, PAYMENT_INTENT, DATE_COMPLETED };
}

/** The ticket as it is to pay: what is open on it has no tax where that is switched off. */
export function asCharged(ticket: TicketRecord): TicketRecord {
  if (ticket.PAYMENT_INTENT.TAX_STATUS !== TAX_STATUSES.OFF) return ticket;
  const untaxed = (line: LineItem) => (isPaid(line) ? line : { ...line, AMOUNT_TAX: 0, TOTAL: line.AMOUNT });
  return withLines(ticket, ticket.ITEMS.map(untaxed));
}

const isPaid = ({ DATE_PAYED }: LineItem | TicketDiscount) => Boolean(DATE_PAYED);

/** Hands the kitchen what it hasn't got yet, as one batch. The same ticket comes back when there is nothing new. */
export function send(office: Office, ticket: TicketRecord, tell: Tell): TicketRecord {
  const isNew = (line: LineItem) => line.BATCH_ID == null;
  if (ticket.DATE_SENT && !ticket.ITEMS.some((line) => isNew(line) && isPrepared(line))) return ticket;
  const now = Date.now();
  const batch = { ID: office.db.next("record", 2_000_001), DATE_CREATED: now, DATE_SENT: now };
  takeFromStock(office, ticket.ITEMS.filter(isNew), tell);
  takeIngredients(office, ticket.ITEMS.filter(isNew), tell);
  const ITEMS = ticket.ITEMS.map((line): LineItem => {
    if (!isNew(line)) return line;
    const sent: OfficeLine = { ...line, BATCH_ID: batch.ID, SENT: undefined };
    return isPrepared(line) && !line.DATE_COMPLETED && completesItself(office, ticket, line)
      ? { ...sent, AUTO_COMPLETED: 1, DATE_COMPLETED: now }
      : sent;
  });
  return {
    ...ticket,
    DATE_SENT: ticket.DATE_SENT ?? now,
    // There is work again, but for what a register has made by itself while it was offline.
    DATE_COMPLETED: ITEMS.every(isDone) ? ticket.DATE_COMPLETED : null,
    BATCHES: [...ticket.BATCHES, batch],
    ITEMS,
  };
}

/** Refuses lines that the kitchen hasn't got yet and can no longer make. */
export function checkStock(office: Office, lines: LineItem[]): void {
  for (const { OBJECT_ID, BATCH_ID, QUANTITY, NAME } of lines) {
    const stock = office.products.get(Number(OBJECT_ID))?.INVENTORY;
    if (BATCH_ID == null && stock != null && stock < QUANTITY) throw new Refusal("PRODUCT_OUT_OF_STOCK", NAME);
  }
}

export const isDone = (line: LineItem) => !isPrepared(line) || Boolean(line.DATE_COMPLETED);

/** Whether an expo screen has something of the ticket to hand out. */
export function waitsForExpo(office: Office, ticket: TicketRecord): boolean {
  const named = { ...exampleMenu, devices: office.devices.list(), products: office.products.list() };
  return office.deviceSettings
    .list()
    .filter(({ ID }) => office.devices.get(ID)?.LOCATION_ID === ticket.LOCATION_ID)
    .some(({ SETTINGS }) => makeKitchen(SETTINGS, named).waits(ticket));
}

/**
 * Marks a ticket whose last line is done, and has the registers forget it once it is paid. Where a kitchen has an expo
 * screen, that must have closed it first.
 */
export function finish(office: Office, ticket: TicketRecord, tell: Tell): TicketRecord {
  if (!ticket.DATE_COMPLETED && (!ticket.ITEMS.every(isDone) || waitsForExpo(office, ticket))) return ticket;
  tell("TICKET_COMPLETED", { TICKET: ticket.UNIQUE_ID });
  if (!ticket.DATE_COMPLETED && ticket.PLATFORM === "KIOSK" && ticket.PHONE) {
    const shop = findLocation(ticket.LOCATION_ID ?? 0)?.NAME;
    sendMessage(office, ticket.PHONE, `Your order #${ticket.TICKET_NUMBER} at ${shop} is ready for pickup!`);
  }
  // The others stay with the registers, who have to know that they are done.
  if (!ticket.PAYMENT_INTENT.DATE_PAYED || ticket.DELIVERY || isUncaptured(ticket))
    tell("TICKETS_COMPLETED", { TICKETS: [ticket.ID] });
  return { ...ticket, DATE_COMPLETED: ticket.DATE_COMPLETED ?? Date.now() };
}

export const typeFields = (type: OrderType | undefined) => ({
  TICKET_TYPE_ID: type?.ID ?? null,
  TICKET_TYPE_NAME: type?.NAME ?? null,
  TICKET_TYPE_TYPE: type?.TYPE ?? null,
  TICKET_TYPE_COLOR: type?.COLOR ?? null,
});
