// Lines that move between open tickets. They keep their ids and the kitchen's progress: nothing is made again.
import type { Time } from "@/records/common";
import type { LineItem, TicketDiscount, TicketRecord } from "@/records/tickets";
import { Refusal } from "../call";
import type { Office } from "./office";
import { sum } from "./sum";
import { isDone, storeLines, waitsForExpo, withLines } from "./tickets";

export interface Part {
  items: LineItem[];
  discounts: TicketDiscount[];
}

/** The target with the lines of both. */
export function merge(office: Office, target: TicketRecord, source: TicketRecord, whole: Part): TicketRecord {
  checkUnpaid(target, { mayBePartlyPaid: true });
  checkUnpaid(source);
  if (source.ID === target.ID) throw new Refusal("REQUEST_INVALID", "A ticket can't be merged into itself");
  const pool = {
    ...target,
    ITEMS: [...target.ITEMS, ...source.ITEMS],
    BATCHES: [
      ...target.BATCHES,
      ...source.BATCHES.filter(({ ID }) => !target.BATCHES.some((own) => own.ID === ID)),
    ].sort((a, b) => a.DATE_CREATED - b.DATE_CREATED),
  };
  checkComplete(office, pool, whole.items);
  const DATE_STARTED = target.DATE_STARTED ?? source.DATE_STARTED;
  const DATE_CLOSED = closingOf(office, [target, source]);
  // A batch stays, though its lines were taken off: another register may bring them back, and the kitchen has them.
  return { ...fill(office, { ...target, DATE_STARTED, DATE_CLOSED }, pool, whole), BATCHES: pool.BATCHES };
}

/** Up to which send the expo screen has handed out all that they have; null where something older still waits there. */
function closingOf(office: Office, tickets: TicketRecord[]): Time | null {
  const sends = tickets.flatMap((ticket) => {
    const closed = waitsForExpo(office, ticket) ? (ticket.DATE_CLOSED ?? 0) : Number.MAX_SAFE_INTEGER;
    return ticket.BATCHES.map(({ DATE_CREATED: time }) => ({ time, isGone: time <= closed }));
  });
  const waiting = sends.filter(({ isGone }) => !isGone).map(({ time }) => time);
  const gone = sends.filter(({ isGone }) => isGone).map(({ time }) => time);
  if (waiting.length === 0) return Math.max(...tickets.map(({ DATE_CLOSED }) => DATE_CLOSED ?? 0)) || null;
  return gone.length > 0 && Math.max(...gone) < Math.min(...waiting) ? Math.max(...gone) : null;
}

/** The ticket with the first part, and a new one for each other. The held card stays with the first. */
export function split(office: Office, ticket: TicketRecord, parts: Part[]): TicketRecord[] {
  checkUnpaid(ticket);
  if (!parts.every((part) => Array.isArray(part?.items) && part.items.length > 0 && Array.isArray(part.discounts))) {
    throw new Refusal("REQUEST_INVALID", "Every part needs its items and its discounts");
  }
  checkComplete(
    office,
    ticket,
    parts.flatMap(({ items }) => items),
  );
  if (sum(parts, ({ discounts }) => flatAmountOf(discounts)) > flatAmountOf(ticket.DISCOUNTS)) {
    throw new Refusal("AMOUNT_INVALID", "The parts have more flat discounts than the whole");
  }
  if (parts.length === 0) return [ticket];
  return parts.map((part, at) => fill(office, at === 0 ? ticket : sibling(office, ticket), ticket, part));
}

const flatAmountOf = (discounts: TicketDiscount[]) =>
  sum(discounts, ({ PERCENT_AMOUNT, AMOUNT }) => (PERCENT_AMOUNT == null ? AMOUNT : 0));

export function checkUnpaid({ NAME, DATE_VOIDED, PAYMENT_INTENT }: TicketRecord, { mayBePartlyPaid = false } = {}) {
  if (DATE_VOIDED) throw new Refusal("TICKET_INVALID", `${NAME} has been voided`);
  if (PAYMENT_INTENT.DATE_PAYED || (PAYMENT_INTENT.AMOUNT_PAYED > 0 && !mayBePartlyPaid)) {
    throw new Refusal("TICKET_PAID", `${NAME} has been paid`);
  }
}

/** Every held line once, and none that lies on another ticket by now. */
function checkComplete(office: Office, pool: TicketRecord, sent: LineItem[]): void {
  for (const held of pool.ITEMS) {
    const count = sent.filter((line) => findHeld(pool, line) === held).length;
    if (count !== 1) throw new Refusal("LINE_INVALID", `${held.NAME} comes ${count} times`);
  }
  for (const line of sent.filter((each) => !findHeld(pool, each))) {
    if (office.tickets.find(({ ITEMS }) => ITEMS.some(({ ID }) => ID === line.ID))) {
      throw new Refusal("LINE_INVALID", `${line.NAME} is on another ticket`);
    }
  }
}

const findHeld = ({ ITEMS }: TicketRecord, { ID }: LineItem) =>
  ITEMS.find((held) => held.ID === ID || held.CART_ID === ID);

/** The ticket with these lines, out of a pool of held ones. */
function fill(office: Office, ticket: TicketRecord, pool: TicketRecord, { items, discounts }: Part): TicketRecord {
  const ITEMS = storeLines(office, { ...pool, ID: ticket.ID }, items).map((line) => {
    const origin = findHeld(pool, line);
    if (!origin) return line;
    const { DATE_STARTED, DATE_COMPLETED, AUTO_COMPLETED, PREP_DEVICE_ID } = origin;
    return { ...line, BATCH_ID: origin.BATCH_ID, DATE_STARTED, DATE_COMPLETED, AUTO_COMPLETED, PREP_DEVICE_ID };
  });
  const BATCHES = pool.BATCHES.filter(({ ID }) => ITEMS.some(({ BATCH_ID }) => BATCH_ID === ID));
  const done = ITEMS.filter(({ DATE_COMPLETED }) => DATE_COMPLETED).map(({ DATE_COMPLETED }) => DATE_COMPLETED!);
  const isMade = BATCHES.length > 0 && done.length > 0 && ITEMS.every(isDone);
  const DATE_SENT = BATCHES[0]?.DATE_SENT ?? null;
  const filled = { ...withLines(ticket, ITEMS, discounts), BATCHES, DATE_SENT, DATE_COMPLETED: null };
  return isMade && !waitsForExpo(office, filled) ? { ...filled, DATE_COMPLETED: Math.max(...done) } : filled;
}

/** A new ticket for the same customer. */
function sibling(office: Office, ticket: TicketRecord): TicketRecord {
  const [ID, intent] = [office.db.next("record", 2_000_001), office.db.next("record")];
  return {
    ...ticket,
    ID,
    UNIQUE_ID: `tick_${ID}`,
    TICKET_NUMBER: office.db.next("ticket number", 101),
    PAYMENT_INTENT_ID: intent,
    PAYMENT_INTENT: { ...ticket.PAYMENT_INTENT, ID: intent, UNIQUE_ID: `pi_${ID}`, PRE_AUTHORIZATION_ID: null },
    DELIVERY: ticket.DELIVERY && { ...ticket.DELIVERY, ID: office.db.next("record") },
    REDEEM_RULES: [], // points are spent once
    PROMOTION_USAGES: [],
  };
}
