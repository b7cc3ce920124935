// Tickets after their sale: finding them, giving money back, taking what was only held.
import { isEmployeePermitted } from "@/records/permissions";
import type { Payment, TicketRecord, TicketSearchFilter } from "@/records/tickets";
import { toDollars } from "@/values/money";
import { type Call, Refusal, type Routes } from "../call";
import { announceAccounts } from "../office/billing";
import { captureWithTip } from "../office/captures";
import { findOpenDrawer } from "../office/cash";
import { freeTable } from "../office/checks";
import { withLoyalty } from "../office/loyalty";
import { sendMessage } from "../office/messages";
import { refund, type Shares, sharesOfAmount, sharesOfLines } from "../office/refunds";
import { findEmployee } from "../office/staff";
import { sum } from "../office/sum";
import { finish, saveChange, ticketOf } from "../office/tickets";
import { holdsWords, PAGE, pageBelow } from "./paging";

export const pastTicketRoutes: Routes = {
  "GET tickets/filter/:cursor": (call) => page(call, () => true),
  "POST tickets/filter/search/:cursor": (call) => {
    // An empty search passes every ticket: it splits into one empty word, which each name
    // contains.
    const isFound = matchesSearch(String(call.body.SEARCH ?? "").trim());
    const passes = matchesFilter((call.body.ADVANCED ?? {}) as Partial<TicketSearchFilter>);
    // Any DATE_SENT entry, even one that only sorts, marks the list as one by date. That lets the
    // habits of the call choose another way of paging.
    const { DATE_SENT = [] } = (call.body.ADVANCED ?? {}) as Partial<TicketSearchFilter>;
    return page(call, (ticket) => passes(ticket) && isFound(ticket), DATE_SENT.length > 0);
  },

  "POST tickets/:id/refund": (call) => giveBack(call, sharesOfLines(call.office, ticketOf(call), call.list("ITEMS"))),
  "POST tickets/:id/refund/custom": (call) =>
    giveBack(call, sharesOfAmount(call.office, ticketOf(call), call.number("AMOUNT"))),

  /** Gives no money back. A second time changes nothing. */
  "POST tickets/:id/void": (call) => {
    const ticket = ticketOf(call);
    // Leaves before anything is saved, so a repeat keeps the first DATE_VOIDED and sends no second
    // text.
    if (ticket.DATE_VOIDED) return;
    const DATE_VOIDED = Date.now();
    // The ticket and its payment intent carry the same moment.
    const PAYMENT_INTENT = { ...ticket.PAYMENT_INTENT, DATE_VOIDED };
    saveChange(call, { ...ticket, STATUS: "VOIDED", DATE_VOIDED, PAYMENT_INTENT });
    // The constant still holds the ticket as it was before the void, so the date has to be added
    // again for this call.
    freeTable(call, { ...ticket, DATE_VOIDED });
    text(call, ticket, `Your order #${ticket.TICKET_NUMBER} at ${call.location.NAME} has been cancelled.`);
  },

  "POST tickets/:id/capture": (call) => {
    const { office, record, number, tell } = call;
    const captured = captureWithTip(call, ticketOf(call), record<Payment>("PAYMENT").ID, number("TIP"));
    tell("TICKET_CAPTURED", captured);
    // A ticket is finished only if the capture left it with a DATE_COMPLETED; otherwise it is
    // stored as captured. The event above goes out before either.
    return withLoyalty(office, office.tickets.put(captured.DATE_COMPLETED ? finish(office, captured, tell) : captured));
  },

  /** It is among the open tickets again, until it is paid or closed. */
  "POST tickets/:id/open": (call) => {
    const ticket = ticketOf(call);
    if (ticket.DATE_VOIDED) throw new Refusal("TICKET_VOIDED", "The ticket has been voided");
    // One payment of the type BILLING is enough to keep the ticket from being reopened.
    if (ticket.PAYMENT_INTENT.PAYMENTS.some(({ TYPE }) => TYPE === "BILLING"))
      throw new Refusal("BILLING_ACCOUNT_OPEN");
    saveChange(call, { ...ticket, STATUS: "REOPENED" });
  },

  /** By a card's number, or by its owner's account: then it is the card that they used last. */
  "POST cards/lookup/:company": ({ office, location, param, text }) => {
    // The same input is tried as a card number and as an account ID. Text that is no number
    // becomes NaN, which equals no account. The card whose last log entry is newest comes first,
    // and one without logs counts as 0, behind the used ones.
    const [card] = office.giftCards
      .filter(({ PAN_ID, ACCOUNT_ID }) => PAN_ID === text("PAN") || ACCOUNT_ID === Number(text("PAN")))
      .sort((a, b) => (b.LOGS.at(-1)?.DATE_CREATED ?? 0) - (a.LOGS.at(-1)?.DATE_CREATED ?? 0));
    // A card looked up under another company gets the same refusal as an unknown one.
    if (!card || Number(param("company")) !== location.COMPANY_ID) throw new Refusal("GIFT_CARD_INVALID");
    return { BALANCE: card.BALANCE };
  },
};

/** The newest ones below the cursor, the oldest of them first. */
function page({ office, location, param, habits }: Call, passes: (ticket: TicketRecord) => boolean, isByDate = false) {
  // Sorted by rising ID, which the ways of reading below rely on: fromOldest takes its slice
  // without sorting again.
  const found = office.tickets
    .filter((ticket) => ticket.LOCATION_ID === location.ID && passes(ticket))
    .sort((a, b) => a.ID - b.ID);
  // With tickets 1 to 60 and the cursor 51, this gives 26 to 50, while fromOldest gives 1 to 25.
  // The whole list ignores the cursor.
  const inPages = () => pageBelow(found, param("cursor")).reverse();
  const fromOldest = () => found.filter(({ ID }) => ID < Number(param("cursor"))).slice(0, PAGE);
  const read = { whole: () => found, "oldest first": fromOldest, newest: inPages };
  // A list that isn't by date, or a call without the byDate habit, falls back to "newest".
  return read[(isByDate && habits.byDate) || "newest"]().map((ticket) => withLoyalty(office, ticket));
}

/** Digits are a ticket's number, its total in cents or the end of a card's number, each of them whole. */
function matchesSearch(search: string): (ticket: TicketRecord) => boolean {
  // "#1042" and "1042" both give "1042", compared whole, so "42" doesn't find ticket 1042. "12.50"
  // isn't digits alone and is looked for in the name. Words of the name are compared too, so "12"
  // finds "Table 12".
  const digits = /^#?(\d+)$/.exec(search)?.[1];
  const holds = holdsWords(search);
  return ({ NAME, TICKET_NUMBER, PAYMENT_INTENT: { TOTAL, PAYMENTS } }) =>
    digits
      ? [TICKET_NUMBER, TOTAL, ...PAYMENTS.map(({ CARD }) => CARD?.LAST_FOUR), ...NAME.split(" ")]
          .map(String)
          .includes(digits)
      : holds(NAME);
}

function matchesFilter({
  TICKET_TYPE_ID = [],
  PLATFORM = [],
  DATE_SCHEDULED,
  DATE_SENT = [],
}: Partial<TicketSearchFilter>) {
  // Entries that only give an order have no RANGE and would otherwise be tested as if they were
  // dates.
  const ranges = DATE_SENT.filter((entry) => "RANGE" in entry);
  // An empty list or a missing key narrows nothing. For DATE_SCHEDULED the test is turned round: a
  // scheduled ticket fails on "NULL", an unscheduled one on "NOT NULL", and undefined passes both.
  // Once there is a range, a ticket that was never sent fails.
  return (ticket: TicketRecord) =>
    (!TICKET_TYPE_ID.length || TICKET_TYPE_ID.includes(Number(ticket.TICKET_TYPE_ID))) &&
    (!PLATFORM.length || PLATFORM.includes(ticket.PLATFORM)) &&
    DATE_SCHEDULED !== (ticket.DATE_SCHEDULED ? "NULL" : "NOT NULL") &&
    ranges.every(
      ({ RANGE, VALUE }) =>
        ticket.DATE_SENT !== null && (RANGE === "AFTER" ? ticket.DATE_SENT >= VALUE : ticket.DATE_SENT <= VALUE),
    );
}

/** Without a PIN nobody is asked for the right: the location may not protect refunds. */
function giveBack(call: Call, shares: Shares) {
  // The shares are worked out as arguments, so a refusal raised there comes before the PIN is
  // looked at.
  const { office, body, location, tell } = call;
  const employee = body.EMPLOYEE_PIN == null ? null : findEmployee(office, body.EMPLOYEE_PIN);
  if (employee && !isEmployeePermitted(employee, ["REFUNDS_FULL", "SALES_FULL"])) {
    throw new Refusal("PERMISSION_DENIED", `${employee.FULL_NAME} may not give refunds`);
  }
  // Only the lookup matters here, not its result. It stands before the refund, so an error from it
  // leaves the ticket unchanged.
  if (body.DRAWER != null) findOpenDrawer(call, body.DRAWER);
  // With nothing to give back, the ticket is returned unsaved, and no event or text goes out.
  if (!shares.size) return { ticket: withLoyalty(office, ticketOf(call)), transactions: [] };

  const NOTES = body.NOTES ? String(body.NOTES) : null;
  const details = { EMPLOYEE_NAME: employee?.FULL_NAME ?? null, NOTES, DATE_CREATED: Date.now() };
  const { ticket, transactions } = refund(call, ticketOf(call), shares, details);
  saveChange(call, ticket);
  announceAccounts(office, ticket, tell);
  // Adds up the transactions that were made, not the amount that was asked for.
  const amount = toDollars(
    sum(transactions, ({ TOTAL }) => TOTAL),
    true,
  );
  text(call, ticket, `${location.NAME} has refunded ${amount} of your order #${ticket.TICKET_NUMBER}.`);
  return { ticket: withLoyalty(office, ticket), transactions };
}

function text({ office, body }: Call, { PHONE }: TicketRecord, message: string): void {
  // Needs both the request's wish for a text and a phone number on the ticket; otherwise it does
  // nothing.
  if (body.SEND_TEXT && PHONE) sendMessage(office, PHONE, message);
}
