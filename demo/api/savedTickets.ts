// What a register does with an order that is kept open: its customer, its card, its table, its lines.
import type { Patron } from "@/records/customers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { Refusal, type Routes } from "../call";
import { findReader } from "../counter/cardReader";
import { askForCard, createSetup, findSetup } from "../counter/cardSetups";
import { listAccounts } from "../office/billing";
import { freeTable, seat } from "../office/checks";
import { signUp } from "../office/customers";
import { findPatron } from "../office/loyalty";
import type { Office } from "../office/office";
import { checkUnpaid, merge, type Part, split } from "../office/regroup";
import { ticketOf } from "../office/tickets";

export const savedTicketRoutes: Routes = {
  "GET tickets/account": ({ office, body: { PHONE, EMAIL } }) => {
    // One of the two is enough, and an empty text counts as missing.
    if (!PHONE && !EMAIL) throw new Refusal("REQUEST_INVALID", "Neither a phone nor an e-mail address");
    const patron = findPatron(office, { PHONE, EMAIL });
    // Finding nobody is an ordinary answer here, in the same shape with nulls and empty lists. The
    // add-ons route below refuses instead.
    if (!patron) return { account: null, patron: null, addresses: [], billings: [] };
    return {
      account: { ID: patron.ACCOUNT_ID, FULL_NAME: patron.FULL_NAME },
      patron,
      addresses: office.addresses.filter(({ ACCOUNT_ID }) => ACCOUNT_ID === patron.ACCOUNT_ID),
      billings: listAccounts(office).filter(({ MEMBERS }) => MEMBERS.some(({ ID }) => ID === patron.ID)),
    };
  },
  "GET patrons/:id/addons": ({ office, param }) => {
    const patron = findPatron(office, { ID: param("id") });
    if (!patron) throw new Refusal("ACCOUNT_INVALID", "No such patron");
    const tickets = pastOrders(office, patron);
    // The favorites are counted over all past orders, while only the newest 20 are sent along; the
    // slice relies on the sorting in pastOrders.
    return { items: favorites(tickets), tickets: tickets.slice(0, 20) };
  },
  "POST terminal/account": ({ office, text }) => signUp(office, { FULL_NAME: text("FULL_NAME"), PHONE: text("PHONE") }),

  /** Without a reader, the register hands it to its front reader. */
  "POST terminal/setup": ({ office, body }) => {
    // The setup is created in either case and returned, so the register can ask for its state by
    // id afterwards. The check with != null treats a missing READER_ID like null.
    const setup = createSetup(office);
    if (body.READER_ID != null) askForCard(office, findReader(office, String(body.READER_ID)), setup);
    return setup;
  },
  "GET terminal/setup/:id": ({ office, param }) => findSetup(office, param("id")),

  "POST tickets/:id/merge": (call) => {
    const { office, list, tell } = call;
    // The ticket in the path survives and takes in the one that MERGED_TICKET names.
    const source = ticketOf(call, call.text("MERGED_TICKET"));
    const merged = merge(office, ticketOf(call), source, { items: list("ITEMS"), discounts: list("DISCOUNTS") });
    // The merged ticket is stored before its source goes. The variable source still holds the
    // removed record, which the event and freeTable below need.
    office.tickets.put(merged);
    office.tickets.remove(source.ID);
    tell("TICKET_UPDATE", merged);
    tell("DELETE_TICKET", source.UNIQUE_ID);
    freeTable(call, source);
    return merged;
  },
  "POST tickets/:id/split": (call) => {
    const parts = split(call.office, ticketOf(call), call.list<Part>("TICKETS"));
    // The first part goes out as a change of a ticket that devices know, the others as new ones,
    // so split has to return the original first. Three parts make one TICKET_UPDATE and two
    // TICKET_CREATE. IGNORE_PRINT_TICKET is only in the message, neither stored nor returned.
    for (const [at, part] of parts.entries()) {
      call.office.tickets.put(part);
      if (at === 0) call.tell("TICKET_UPDATE", part);
      else call.tell("TICKET_CREATE", { ...part, IGNORE_PRINT_TICKET: 1 });
    }
    return parts;
  },

  "GET check": ({ office, location }) => office.checks.filter(({ LOCATION_ID }) => LOCATION_ID === location.ID),
  "POST check": (call) => {
    // Read as a number and turned back into text, the form in which ids also come from a path.
    const ticket = ticketOf(call, String(call.number("TICKET_ID")));
    // Has to come before seat, so that a refused ticket takes no table.
    checkUnpaid(ticket, { mayBePartlyPaid: true });
    const check = seat(call.office, ticket, call.number("TABLE_ID"), call.number("EMPLOYEE_ID"));
    call.tell("CHECK_INSERT", check);
    return check;
  },
};

/** The newest first. */
const pastOrders = (office: Office, patron: Patron): TicketRecord[] =>
  office.tickets
    .filter(
      ({ ACCOUNT_ID, PHONE, PAYMENT_INTENT, DATE_VOIDED }) =>
        PAYMENT_INTENT.DATE_PAYED &&
        !DATE_VOIDED &&
        (ACCOUNT_ID ? ACCOUNT_ID === patron.ACCOUNT_ID : PHONE && PHONE === patron.PHONE),
    )
    .sort((a, b) => b.DATE_CREATED - a.DATE_CREATED);

/** The products that were ordered most often, each with the same options. */
function favorites(tickets: TicketRecord[]) {
  // Groups the lines by product and options, then sorts the groups by their size. Lines of another
  // TYPE than PRODUCT don't count.
  const counts = new Map<string, { line: LineItem; count: number }>();
  for (const line of tickets.flatMap(({ ITEMS }) => ITEMS).filter(({ TYPE }) => TYPE === "PRODUCT")) {
    // Sorting makes the order of choosing irrelevant: product 7 with options 3 and 1 gets the key
    // "7 1,3", just as with 1 and 3. The sort works on the mapped array, so the ticket's own
    // selections keep their order.
    const key = `${line.OBJECT_ID} ${line.SELECTIONS.map(({ OPTION_ID }) => OPTION_ID).sort()}`;
    // Each line adds one, whatever quantity it stands for.
    counts.set(key, { line, count: (counts.get(key)?.count ?? 0) + 1 });
  }
  // Six at most. Among equal counts, the group that was met first stays ahead, which is the one
  // from the newer order. Selections without an OPTION_ID are left out of the answer.
  return [...counts.values()]
    .sort((a, b) => b.count - a.count)
    .slice(0, 6)
    .map(({ line: { OBJECT_ID, NAME, SELECTIONS } }) => ({
      OBJECT_ID,
      NAME,
      SELECTIONS: SELECTIONS.filter(({ OPTION_ID }) => OPTION_ID),
    }));
}
