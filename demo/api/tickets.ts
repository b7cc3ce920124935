// Tickets, from the register and from the kitchen. Both of the app's clients come here.

import type { PaymentSource, TicketPayload } from "@/records/checkout";
import { exampleMenu } from "@/records/examples/menu";
import { examplePrompt } from "@/records/examples/offers";
import { examplePaymentIntent } from "@/records/examples/tickets";
import type { Delivery, LineItem, TicketDiscount, TicketRecord } from "@/records/tickets";
import { TAX_STATUSES } from "@/records/tickets";
import { type Call, Refusal, type Routes } from "../call";
import { findHeldCard } from "../counter/cardSetups";
import { announceAccounts } from "../office/billing";
import { bookSale } from "../office/cash";
import { freeTable } from "../office/checks";
import { isDispatched, toDelivery } from "../office/delivery";
import { earnPoints, findPatron, withLoyalty, withPatron } from "../office/loyalty";
import { sendMessage } from "../office/messages";
import { findOfflineSale } from "../office/offlineSales";
import { pay } from "../office/payments";
import { toUsages } from "../office/promotions";
import {
  asCharged,
  checkStock,
  finish,
  isOpen,
  saveChange,
  send,
  storeLines,
  ticketOf,
  typeFields,
  withLines,
} from "../office/tickets";

/**
 * Takes tickets from creation through payment and kitchen work to closing. Most handlers look a
 * ticket up with ticketOf, build a changed copy, store it with tickets.put and announce it through
 * tell; save does those last two steps at once. Nothing changes a ticket in place, so a handler
 * can compare the old object with the new one to see whether something happened. Both create and
 * process run a payment through pay, earnPoints, bookSale, send and finish, each working on the
 * ticket that earlier steps gave back.
 */
const RECEIPT = "Thank you for your visit! Your receipt:";

/** Keeps the changed ticket and tells the devices. */
function save(call: Call, ticket: TicketRecord, event = "TICKET_UPDATE"): TicketRecord {
  call.office.tickets.put(ticket);
  call.tell(event, ticket);
  return ticket;
}

export const ticketRoutes: Routes = {
  "GET tickets": ({ office, location }) =>
    office.tickets.filter((ticket) => ticket.LOCATION_ID === location.ID && (isOpen(ticket) || isDispatched(ticket))),
  "GET tickets/:id": (call) => withLoyalty(call.office, ticketOf(call)),
  "GET tickets/:id/events": (call) => ticketOf(call).BATCHES.map(({ DATE_SENT }) => ({ TYPE: "SENT", DATE_SENT })),
  "GET tickets/completed/150": ({ office, location }) =>
    office.tickets
      .filter((ticket) => ticket.LOCATION_ID === location.ID && ticket.ITEMS.some((line) => line.DATE_COMPLETED))
      .sort((a, b) => b.DATE_CREATED - a.DATE_CREATED)
      .slice(0, 150),

  "POST tickets": create,
  /** Sends it to the kitchen. */
  "POST tickets/:id": (call) => {
    const ticket = ticketOf(call);
    const sent = send(call.office, ticket, call.tell);
    // An unchanged object from send means that nothing was sent, so there is nothing to store or
    // announce.
    if (sent !== ticket) save(call, sent, "TICKET_SENT");
  },
  /** Saves the lines and sends what is new among them. */
  "PUT tickets/:id": (call) => {
    const saved = withNewLines(call);
    const sent = send(call.office, saved, call.tell);
    // The lines are stored either way; sending something only changes the event.
    return save(call, sent, sent === saved ? "TICKET_UPDATE" : "TICKET_SENT");
  },
  "PUT tickets/:id/items/discounts": (call) => void save(call, withNewLines(call)),
  "PUT tickets/:id/promotions": (call) =>
    void save(call, { ...ticketOf(call), PROMOTION_USAGES: toUsages(call.office, call.list("PROMOTIONS")) }),
  "POST tickets/:id/items": (call) => {
    // An ID in the request is the sender's own and is matched with the CART_ID of the stored
    // lines, not with their ID.
    const ticket = ticketOf(call);
    // A line that comes again, since a browser has repeated the request, is there already.
    const added = call.list<LineItem>("ITEMS").filter(({ ID }) => !ticket.ITEMS.some(({ CART_ID }) => CART_ID === ID));
    // The stored lines go along because withLines takes the ticket's full list; with the added
    // ones alone the others would be lost.
    const lines = storeLines(call.office, ticket, [...ticket.ITEMS, ...added]);
    save(call, withLines(ticket, lines));
  },
  "DELETE tickets/:id/items/:line": (call) => {
    const ticket = ticketOf(call);
    // The path gives text, hence Number. Text that is no number becomes NaN, which equals no ID
    // and ends in the refusal below.
    const line = ticket.ITEMS.find(({ ID }) => ID === Number(call.param("line")));
    if (!line) throw new Refusal("LINE_INVALID", "No such line");
    if (line.DATE_PAYED) throw new Refusal("TICKET_PAID", `${line.NAME} has been paid`);
    save(
      call,
      withLines(
        ticket,
        ticket.ITEMS.filter((held) => held !== line),
      ),
    );
  },

  "PATCH tickets/:id": patch,
  "PATCH tickets/type/:id": (call) => {
    const type = orderType(call.body.TYPE);
    save(call, { ...ticketOf(call), ...typeFields(type) });
  },
  "PATCH tickets/tax/status": (call) => {
    // The ID comes in the body here, not in the path, so it is handed to ticketOf.
    const ticket = ticketOf(call, String(call.body.ID));
    const TAX_STATUS = call.body.TAX ? TAX_STATUSES.ON : TAX_STATUSES.OFF;
    // Stored without save, since this event carries just the ticket's UNIQUE_ID and the new
    // status, not the whole ticket.
    call.office.tickets.put({ ...ticket, PAYMENT_INTENT: { ...ticket.PAYMENT_INTENT, TAX_STATUS } });
    call.tell("UPDATE_TICKET_TAX", { TICKET: ticket.UNIQUE_ID, TAX_STATUS });
  },

  "POST tickets/:id/process": process,
  "DELETE tickets/:id": (call) => {
    const ticket = ticketOf(call);
    // Any amount counts, so a ticket that is paid in part can't be deleted either.
    if (ticket.PAYMENT_INTENT.AMOUNT_PAYED) throw new Refusal("TICKET_PAID", "A paid ticket can only be refunded");
    call.office.tickets.remove(ticket.ID);
    call.tell("DELETE_TICKET", ticket.UNIQUE_ID);
    // Works with the ticket read above, as the office has let go of it by now.
    freeTable(call, ticket);
  },
  /** At a register, which is done with it. The kitchen keeps it until all is made. */
  "POST tickets/:id/close": (call) => {
    const ticket = ticketOf(call);
    if (!ticket.PAYMENT_INTENT.DATE_PAYED) throw new Refusal("TICKET_UNPAID", "It has to be paid before it is closed");
    // A voided ticket keeps its status, or closing it would make it look like a normal sale.
    const STATUS = ticket.DATE_VOIDED ? ticket.STATUS : "PROCESSED";
    call.tell("TICKETS_CLOSED", { TICKETS: [ticket.ID] });
    // finish gets the ticket with its closing date already set, and after the registers have been
    // told.
    call.office.tickets.put(finish(call.office, { ...ticket, STATUS, DATE_CLOSED: Date.now() }, call.tell));
  },

  "POST tickets/:id/receipt": (call) => {
    const ticket = asCharged(ticketOf(call));
    const to = String(call.body.PHONE ?? call.body.EMAIL ?? "");
    // Takes a 1 with ten digits after it, or something shaped like an e-mail address. PHONE wins
    // when both are given, and with neither the request is refused.
    if (!/^1\d{10}$|^\S+@\S+\.\S+$/.test(to)) throw new Refusal("REQUEST_INVALID", `No phone or e-mail: ${to}`);
    // Amounts are in hundredths, so a TOTAL of 1250 prints as $12.50.
    const lines = ticket.ITEMS.map(
      ({ QUANTITY, NAME, TOTAL }) => `${QUANTITY} × ${NAME}  $${(TOTAL / 100).toFixed(2)}`,
    );
    const total = `Total  $${(ticket.PAYMENT_INTENT.TOTAL / 100).toFixed(2)}`;
    sendMessage(call.office, to, [RECEIPT, ...lines, total].join("\n"));
  },
  "POST tickets/:id/claim": (call) => {
    const ticket = ticketOf(call);
    const patron = findPatron(call.office, { PHONE: call.text("PHONE") });
    if (!patron) throw new Refusal("ACCOUNT_INVALID", "Nobody has this phone number");
    // A ticket that has a customer keeps that one and earns nothing more here; otherwise the
    // points go to the patron with this phone number.
    const claimed = ticket.ACCOUNT_ID ? ticket : earnPoints(call.office, { ...ticket, ACCOUNT_ID: patron.ACCOUNT_ID });
    call.office.tickets.put(claimed);
    const { POINTS, POINTS_EARNED } = withLoyalty(call.office, claimed);
    return { ACCOUNT: { ID: patron.ACCOUNT_ID, FULL_NAME: patron.FULL_NAME }, POINTS, POINTS_EARNED };
  },
  "POST tickets/:id/claim/card": (call) => {
    const ticket = ticketOf(call);
    // When several cards paid, the first one among the payments counts.
    const card = ticket.PAYMENT_INTENT.PAYMENTS.find(({ CARD }) => CARD)?.CARD;
    if (!card || !ticket.ACCOUNT_ID) throw new Refusal("ACCOUNT_INVALID", "No card of a customer paid this ticket");
    call.office.linkedCards.put({ ID: card.LAST_FOUR, ACCOUNT_ID: ticket.ACCOUNT_ID });
  },

  // The kitchen's progress. The devices learn it from the events alone.
  "PATCH tickets/:id/lines": (call) => {
    const now = Date.now();
    // A line that is started twice keeps its first date.
    const ticket = changeLines(call, (line) => ({ ...line, DATE_STARTED: line.DATE_STARTED ?? now }));
    call.tell("LINE_ITEMS_STARTED", { TICKET: ticket.UNIQUE_ID, ITEMS: call.list("ITEMS") });
    // changeLines leaves the ticket's own DATE_STARTED as it was, so an empty one means that this
    // is the first work on it.
    if (!ticket.DATE_STARTED) call.tell("TICKET_STARTED", { TICKET: ticket.UNIQUE_ID });
    call.office.tickets.put({ ...ticket, DATE_STARTED: ticket.DATE_STARTED ?? now });
  },
  "POST tickets/:id/lines": (call) => {
    const now = Date.now();
    const ticket = changeLines(call, (line) => ({ ...line, DATE_COMPLETED: line.DATE_COMPLETED ?? now }));
    call.tell("LINE_ITEMS_COMPLETED", { TICKET: ticket.UNIQUE_ID, ITEMS: call.list("ITEMS") });
    // finish has to see the lines with their new dates, so it gets the copy from changeLines and
    // not the stored ticket.
    call.office.tickets.put(finish(call.office, ticket, call.tell));
  },
  "DELETE tickets/:id/lines": (call) => {
    const ticket = changeLines(call, (line) => ({ ...line, DATE_STARTED: null, DATE_COMPLETED: null }));
    call.tell("LINE_ITEMS_RESET", { TICKET: ticket.UNIQUE_ID, ITEMS: call.list("ITEMS") });
    // Looks at all lines, not just those named: if one of two started lines is reset, the other
    // keeps the ticket started.
    const isUntouched = ticket.ITEMS.every((line) => !line.DATE_STARTED && !line.DATE_COMPLETED);
    const DATE_STARTED = isUntouched ? null : ticket.DATE_STARTED;
    // Another station may have finished it a moment ago: then the devices have let go of it.
    if (DATE_STARTED === ticket.DATE_STARTED && !ticket.DATE_COMPLETED) call.office.tickets.put(ticket);
    else save(call, { ...ticket, DATE_STARTED, DATE_COMPLETED: null }, "TICKET_SOFT_UPDATE");
  },
  "POST tickets/complete/all": ({ office, location, list, body, tell }) => {
    const now = Date.now();
    const ids = new Set(list<number>("ITEMS"));
    // Lines made earlier are left out, so they keep their date and aren't announced again.
    const isMeant = (line: LineItem) => ids.has(line.ID) && !line.DATE_COMPLETED;
    // What waits on an expo screen is mostly made already.
    const tickets = office.tickets.filter(
      ({ LOCATION_ID, ITEMS }) => LOCATION_ID === location.ID && ITEMS.some(({ ID }) => ids.has(ID)),
    );
    const lines = tickets.flatMap(({ ITEMS }) => ITEMS.filter(isMeant));
    tell("ALL_LINE_ITEMS_COMPLETED", { ITEMS: lines.map(({ ID, TICKET_ID }) => ({ ID, TICKET_ID })) });
    // Tickets were picked by line ID alone, so one whose named lines were made before is closed
    // too, though it adds nothing to the event above.
    if (body.EXPO) tell("TICKETS_CLOSED", { TICKETS: tickets.map(({ ID }) => ID) });
    for (const ticket of tickets) {
      const ITEMS = ticket.ITEMS.map((line) => (isMeant(line) ? { ...line, DATE_COMPLETED: now } : line));
      // Without EXPO only the lines change, and the ticket keeps the closing date it had, if any.
      const DATE_CLOSED = body.EXPO ? now : ticket.DATE_CLOSED;
      office.tickets.put(finish(office, { ...ticket, ITEMS, DATE_CLOSED }, tell));
    }
  },
  "POST tickets/:id/expo": (call) => {
    // Closes the ticket as a whole and leaves the dates of its lines alone.
    const ticket = { ...ticketOf(call), DATE_CLOSED: Date.now() };
    call.tell("TICKET_CLOSED", { TICKET: ticket.UNIQUE_ID });
    call.office.tickets.put(finish(call.office, ticket, call.tell));
  },
  /** Back to work: its lines count as started again. */
  "POST tickets/:id/reset": (call) => {
    const now = Date.now();
    // Lines that were never started get a start date as well, unlike with DELETE on the lines,
    // which clears both dates.
    const ticket = changeLines(call, (line) => ({
      ...line,
      DATE_STARTED: line.DATE_STARTED ?? now,
      DATE_COMPLETED: null,
    }));
    // The event carries the whole ticket, since devices may have dropped it when it was completed
    // or closed.
    save(call, { ...ticket, DATE_COMPLETED: null, DATE_CLOSED: null }, "TICKET_SOFT_UPDATE");
  },
  /** The caller's station makes these lines, whoever had them before. */
  "PATCH tickets/:id/items/claim": (call) => {
    const DEVICE_ID = call.device.ID;
    const ticket = call.office.tickets.put(changeLines(call, (line) => ({ ...line, PREP_DEVICE_ID: DEVICE_ID })));
    call.tell("CLAIMED_ITEMS", { TICKET_ID: ticket.UNIQUE_ID, ITEMS: call.list("ITEMS"), DEVICE_ID });
  },
  "POST tickets/:id/view": (call) => {
    const ticket = ticketOf(call);
    // The first view sets the date; later ones keep it but are still announced.
    call.office.tickets.put({ ...ticket, DATE_VIEWED: ticket.DATE_VIEWED ?? Date.now() });
    call.tell("TICKET_VIEWED", ticket.ID);
  },
};

/** The ticket with the lines and discounts of the request. */
function withNewLines(call: Call): TicketRecord {
  const ticket = ticketOf(call);
  const lines = storeLines(call.office, ticket, call.list<LineItem>("ITEMS"));
  // An empty list counts as given, because arrays are truthy. Undefined goes on only when the
  // request has no discounts, so that withLines can tell the two apart.
  return withLines(ticket, lines, call.body.DISCOUNTS ? call.list<TicketDiscount>("DISCOUNTS") : undefined);
}

/** The ticket with the lines changed that the request names. */
function changeLines(call: Call, change: (line: LineItem) => LineItem): TicketRecord {
  const ticket = ticketOf(call);
  const ids = new Set(call.list<number>("ITEMS"));
  // Every ID is checked before any line changes, so one unknown ID refuses the whole request.
  for (const id of ids) {
    if (!ticket.ITEMS.some(({ ID }) => ID === id)) throw new Refusal("LINE_INVALID", `No such line: ${id}`);
  }
  // Builds a copy and stores nothing: the caller has to put it. Lines that weren't named stay the
  // same objects.
  return { ...ticket, ITEMS: ticket.ITEMS.map((line) => (ids.has(line.ID) ? change(line) : line)) };
}

function orderType(id: unknown) {
  // Compared as a number, so an ID sent as text matches too.
  const type = exampleMenu.orderTypes.find(({ ID }) => ID === Number(id));
  if (!type) throw new Refusal("TICKET_TYPE_INVALID", `No such order type: ${id}`);
  return type;
}

function sellerOf({ office, body }: Call) {
  // No seller, whether null or left out, is fine; one that is named but unknown is refused.
  if (body.EMPLOYEE_ID == null) return null;
  const employee = office.employees.get(Number(body.EMPLOYEE_ID));
  if (!employee) throw new Refusal("EMPLOYEE_INVALID", `No such employee: ${body.EMPLOYEE_ID}`);
  return employee;
}

/** What the café's back office keeps of a sale that it is sent twice is the first one: the sender missed the answer. */
function create(call: Call): object {
  const { office, location, device, tell } = call;
  const body = call.body as unknown as TicketPayload & Partial<TicketRecord>;
  // Without a UNIQUE_ID a repeat can't be recognised, and the request makes a new ticket.
  const first = body.UNIQUE_ID && office.tickets.byUniqueID(body.UNIQUE_ID);
  // habits.repeats decides about a repeat: when unset, the first ticket is the answer; "refused"
  // turns it down; any other value lets a second ticket through, which gets a fresh tick_ ID
  // because the first one holds the ID that was sent.
  if (first && !call.habits.repeats) return withLoyalty(office, first);
  if (first && call.habits.repeats === "refused") throw new Refusal("TICKET_EXISTS", "This order has been made");
  checkDetails(call);
  // At a register the cashier has agreed to sell what has run out; nobody does at a kiosk.
  if (body.PLATFORM === "KIOSK") checkStock(office, call.list("ITEMS"));

  const now = Date.now();
  const ID = office.db.next("record", 2_000_001);
  // The ticket and its intent draw their IDs from the same counter, and the intent's UNIQUE_ID
  // carries the ticket's: ticket 2000001 gets pi_2000001.
  const intent = examplePaymentIntent([], { ID: office.db.next("record"), UNIQUE_ID: `pi_${ID}` });
  const employee = sellerOf(call);
  // The request may name another device as the maker; if the office doesn't know it, the calling
  // device counts.
  const maker = office.devices.get(body.DEVICE_ID ?? device.ID) ?? device;
  // Has no lines yet, because storeLines needs a ticket to make them for; withLines puts them in
  // below. The sender's DATE_CREATED is used only for a sale made offline, since such a sale
  // arrives later than it happened.
  const empty: TicketRecord = {
    ID,
    UNIQUE_ID: (!first && body.UNIQUE_ID) || `tick_${ID}`,
    TICKET_NUMBER: office.db.next("ticket number", 101),
    NAME: body.PLATFORM === "KIOSK" && body.NAME === "" ? "" : call.text("NAME"),
    PHONE: body.PHONE ?? null,
    EMAIL: body.EMAIL ?? null,
    ACCOUNT_ID: body.ACCOUNT_ID ?? null,
    COMPANY_ID: location.COMPANY_ID,
    LOCATION_ID: location.ID,
    PAYMENT_INTENT_ID: intent.ID,
    TYPE: body.TYPE ?? "TAVERO",
    PLATFORM: body.PLATFORM ?? "POS",
    DEVICE_ID: maker.ID,
    DEVICE_NAME: maker.NAME,
    EMPLOYEE_ID: employee?.ID ?? null,
    EMPLOYEE_NAME: employee?.FULL_NAME ?? null,
    ...typeFields(body.TICKET_TYPE_ID == null ? undefined : orderType(body.TICKET_TYPE_ID)),
    NOTES: body.NOTES ?? null,
    INTERNAL_NOTES: null,
    STATUS: "CREATED",
    DATE_CREATED: body.FROM_OFFLINE ? (body.DATE_CREATED ?? now) : now,
    DATE_SENT: null,
    DATE_SCHEDULED: body.DATE_SCHEDULED ?? null,
    DATE_VIEWED: null,
    DATE_STARTED: body.DATE_STARTED ?? null,
    DATE_COMPLETED: body.DATE_COMPLETED ?? null,
    DATE_CLOSED: null,
    DATE_VOIDED: null,
    FROM_CHECKOUT: body.FROM_CHECKOUT ?? 0,
    FROM_OFFLINE: body.FROM_OFFLINE ? 1 : 0,
    THIRD_PARTY_ID: null,
    ITEMS: [],
    DISCOUNTS: [],
    PAYMENT_INTENT: { ...intent, PRE_AUTHORIZATION_ID: body.PRE_AUTHORIZATION_ID ?? null },
    BATCHES: [],
    PROMPT_RESPONSES: answers(body.PROMPT_RESPONSES),
    PROMOTION_USAGES: toUsages(office, body.PROMOTIONS ?? []),
    DELIVERY: delivery(call, { LOCATION_ID: location.ID, DATE_SCHEDULED: body.DATE_SCHEDULED ?? null, DELIVERY: null }),
    REDEEM_RULES: body.REDEEM_RULES ?? [],
  };
  const ticket = withLines(
    withPatron(office, empty),
    storeLines(office, empty, call.list("ITEMS")),
    body.DISCOUNTS ?? [],
  );
  // Without a payment source the order is only stored and announced. It isn't sent to the kitchen
  // here; that takes a later request.
  if (!body.SOURCES?.length) {
    office.tickets.put(ticket);
    tell("TICKET_CREATE", ticket);
    return withLoyalty(office, ticket);
  }
  // Read it from the inside out: payment, points, kitchen. If pay refuses, nothing has been sent.
  // The creation date goes along so that an offline sale is paid at the time it was made.
  const paid = send(
    office,
    earnPoints(office, pay(office, ticket, body.SOURCES, payerOf(call), ticket.DATE_CREATED)),
    tell,
  );
  // Needs the ticket from before the payment as well as the paid one, so the two are kept apart.
  bookSale(call, ticket, paid);
  // What a register has already handed out while it was offline is no news for the kitchen's printers.
  tell("TICKET_CREATE", paid.DATE_COMPLETED ? { ...paid, IGNORE_PRINT_TICKET: 1 } : paid);
  // Comes after TICKET_CREATE, so that devices know the ticket before finish tells them more about
  // it. The stored ticket doesn't have the IGNORE_PRINT_TICKET mark, which is only in the event.
  office.tickets.put(finish(office, paid, tell));
  announceAccounts(office, paid, tell);
  return withLoyalty(office, paid);
}

/**
 * The paying device is the caller's, even where the ticket itself is put down to the device named
 * in the body.
 */
const payerOf = (call: Call) => ({ DEVICE_ID: call.device.ID, EMPLOYEE_ID: sellerOf(call)?.ID ?? null });

/** Pays what is open on a ticket, together with the lines that checkout added: tips, fees, donations. */
function process(call: Call): object {
  const { office, body, tell } = call;
  const ticket = ticketOf(call);
  const added = call.body.ITEMS ? call.list<LineItem>("ITEMS") : [];
  // The stored lines come first and checkout's own after them; both are needed, as withLines takes
  // the full list.
  const lines = storeLines(office, ticket, [...ticket.ITEMS, ...added]);
  const discounts = body.DISCOUNTS ? call.list<TicketDiscount>("DISCOUNTS") : undefined;
  // Answers in the request replace the earlier ones as a whole; without them the ticket keeps what
  // it has.
  const answered = body.PROMPT_RESPONSES ? answers(call.list("PROMPT_RESPONSES")) : ticket.PROMPT_RESPONSES;
  // Lines, discounts and customer have to be in place before pay and earnPoints run, or a tip
  // added at checkout would be missing from what is paid. A null ACCOUNT_ID falls back to the
  // ticket's, so a payment can't take the customer off.
  const full = {
    ...withLines(ticket, lines, discounts),
    ACCOUNT_ID: (body.ACCOUNT_ID as number | null | undefined) ?? ticket.ACCOUNT_ID,
    PROMPT_RESPONSES: answered,
    FROM_OFFLINE: body.FROM_OFFLINE ? (1 as const) : ticket.FROM_OFFLINE,
  };
  // A payment taken offline is matched with the sale noted for it, which supplies the seller and
  // the date. If none is found, pay gets no date.
  const sale = body.FROM_OFFLINE ? findOfflineSale(call, ticket) : undefined;
  // The sale's employee wins over the one in the request. Spreading undefined adds nothing, so
  // without a sale payerOf stands as it is.
  const payer = { ...payerOf(call), ...(sale && { EMPLOYEE_ID: sale.EMPLOYEE_ID }) };
  const sources = call.list<PaymentSource>("SOURCES");
  const paid = earnPoints(office, pay(office, full, sources, payer, sale?.DATE_CREATED));
  // Gets the ticket as it was stored, not the full one, so the lines added at checkout count as
  // part of this sale.
  bookSale(call, ticket, paid);
  const sent = send(office, paid, tell);
  tell("TICKET_PROCESSED", sent);
  freeTable(call, sent);
  // The event before this one went out with the sent ticket already; this second one follows only
  // if send found something for the kitchen.
  if (sent !== paid) tell("TICKET_SENT", sent);
  office.tickets.put(finish(office, sent, tell));
  announceAccounts(office, sent, tell);
  return withLoyalty(office, sent);
}

/**
 * These are copied from the request as they are. A field that needs a lookup or brings others with
 * it, such as EMPLOYEE_ID, is handled on its own in patch.
 */
const patchable = ["NAME", "PHONE", "EMAIL", "ACCOUNT_ID", "DATE_SCHEDULED", "NOTES"] as const;

function patch(call: Call): object {
  const { body } = call;
  const ticket = ticketOf(call);
  checkDetails(call);
  // A key that is present with null clears its field, while an absent key leaves it alone; hence
  // the test with "in" and not for null.
  const changes: Partial<TicketRecord> = Object.fromEntries(
    patchable.filter((key) => key in body).map((key) => [key, body[key]]),
  );
  // A name left out of the request is undefined here and passes, so only a cleared one is
  // replaced.
  if (changes.NAME === null || changes.NAME === "") changes.NAME = "Register Order";
  // Has to come before the delivery step, which reads TICKET_TYPE_TYPE from the changes.
  if (body.TICKET_TYPE_ID != null) Object.assign(changes, typeFields(orderType(body.TICKET_TYPE_ID)));
  // One that is under way keeps its driver and its steps; one of another type has no address any more.
  if ("DELIVERY" in body) changes.DELIVERY = delivery(call, { ...ticket, ...changes });
  else if (changes.TICKET_TYPE_TYPE && changes.TICKET_TYPE_TYPE !== "DELIVERY") changes.DELIVERY = null;
  // A null EMPLOYEE_ID takes the seller off. ID and name are set together so that they stay in
  // step.
  if ("EMPLOYEE_ID" in body) {
    const employee = sellerOf(call);
    Object.assign(changes, { EMPLOYEE_ID: employee?.ID ?? null, EMPLOYEE_NAME: employee?.FULL_NAME ?? null });
  }
  if ("PRE_AUTHORIZATION_ID" in body) {
    const PRE_AUTHORIZATION_ID = body.PRE_AUTHORIZATION_ID as string | null;
    // The rest of the stored intent is spread in, or its payments and totals would be lost.
    changes.PAYMENT_INTENT = { ...ticket.PAYMENT_INTENT, PRE_AUTHORIZATION_ID };
  }
  // withPatron gets the merged ticket, so it sees the new phone number or account and not the old
  // one.
  return withLoyalty(call.office, saveChange(call, withPatron(call.office, { ...ticket, ...changes })));
}

/** A driver needs a place on the map, and a held card has to be one that can be charged. */
function checkDetails({ office, body }: Call): void {
  // Called for its refusal alone; the card it finds isn't used here.
  if (body.PRE_AUTHORIZATION_ID != null) findHeldCard(office, body.PRE_AUTHORIZATION_ID);
  if (!body.DELIVERY) return;
  // A missing ADDRESS becomes an empty object and is refused for want of coordinates. 0 is a real
  // degree, so the test is for null and not for truth.
  const { LATITUDE, LONGITUDE } = (body.DELIVERY as Partial<Delivery>).ADDRESS ?? {};
  if (LATITUDE == null || LONGITUDE == null) throw new Refusal("ADDRESS_INVALID", "The address has no coordinates");
}

/**
 * The default covers undefined, so a request without answers gives an empty list.
 */
const answers = (given: TicketPayload["PROMPT_RESPONSES"] = []): TicketRecord["PROMPT_RESPONSES"] =>
  given.map(({ PROMPT_ID, RESPONSE }) => ({
    Prompt_Responses: { ID: PROMPT_ID, RESPONSE },
    Prompts: { FULL_NAME: examplePrompt.PROMPT.FULL_NAME, SHORT_NAME: examplePrompt.PROMPT.SHORT_NAME },
  }));

/**
 * A DELIVERY of null gives null, which is how a patch clears it. The ticket's type is borrowed
 * from toDelivery, so create can pass three fields before the ticket exists.
 */
const delivery = ({ office, body }: Call, ticket: Parameters<typeof toDelivery>[1]): Delivery | null =>
  body.DELIVERY ? toDelivery(office, ticket, body.DELIVERY as Delivery) : null;
