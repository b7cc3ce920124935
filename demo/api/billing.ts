// House accounts: keeping them, sending their invoices and receipts, and paying them off.

import type { PaymentSource } from "@/records/checkout";
import { toDollars } from "@/values/money";
import { type Call, Refusal, type Routes } from "../call";
import { findAccount, listAccounts, type OfficeAccount, showAccount, showPayoff, withInvoice } from "../office/billing";
import { bookCash } from "../office/cash";
import { isEmail, isPhone } from "../office/customers";
import { sendMessage } from "../office/messages";
import { payOff } from "../office/payoffs";
import { holdsWords, pageBelow } from "./paging";

export const billingRoutes: Routes = {
  "GET billing": ({ office }) => listAccounts(office),
  "GET billing/bulk/:cursor": ({ office, param }) => pageBelow(listAccounts(office), param("cursor")),
  "POST billing/bulk/search/:cursor": ({ office, param, body }) => {
    const holds = holdsWords(body.SEARCH);
    const found = listAccounts(office).filter(({ NAME, PHONE, EMAIL }) => holds(NAME, PHONE, EMAIL));
    return pageBelow(found, param("cursor"));
  },
  "GET billing/:id": (call) => {
    // This route knows an account by its UNIQUE_ID alone, and it returns the Refusal as its answer
    // where other handlers throw it.
    const account = listAccounts(call.office).find(({ UNIQUE_ID }) => UNIQUE_ID === call.param("id"));
    return account ?? new Refusal("RECORD_NOT_FOUND", "No such house account");
  },

  "POST billing": (call) => {
    const ID = call.office.db.next("house account", 101);
    // An ID of 101 gives the UNIQUE_ID "bill_101". The lists start empty, and readFields adds what
    // the request must supply.
    const empty = { ID, UNIQUE_ID: `bill_${ID}`, CHARGES: [], INVOICES: [], MEMBERS: [] };
    return save(call, { ...empty, ...readFields(call, ID) }, "BILL_INSERT");
  },
  "PATCH billing/:id": (call) => {
    const account = accountOf(call);
    // The account's own ID goes along so that keeping its PIN doesn't count as a clash with
    // itself.
    return save(call, { ...account, ...readFields(call, account.ID) });
  },
  "DELETE billing/:id": (call) => {
    const account = accountOf(call);
    // Any TOTAL other than 0 keeps the account. Archiving only sets a date: the row stays, and
    // receipts for old payments still read its name.
    if (showAccount(call.office, account).TOTAL) throw new Refusal("BILLING_ACCOUNT_OWES", "It has a balance");
    call.office.billings.put({ ...account, DATE_ARCHIVED: Date.now() });
  },

  /** An invoice of what is owed now. */
  "POST billing/:id/receipt": (call) => {
    const account = accountOf(call);
    const { NAME, TICKETS, TOTAL } = showAccount(call.office, account);
    const lines = TICKETS.map((each) => `#${each.TICKET_NUMBER}  ${toDollars(each.PAYMENT_INTENT.TOTAL, true)}`);
    // Sending comes before saving: when the request names no usable address, send throws and no
    // invoice is recorded. The PHONE or EMAIL that it returns becomes part of the invoice.
    const to = send(call, [`Invoice for ${NAME}`, ...lines, `Due  ${toDollars(TOTAL, true)}`]);
    save(call, withInvoice(call.office, account, { LOCATION_ID: call.location.ID, DATE_CREATED: Date.now(), ...to }));
  },
  "POST billing/:id/process": (call) => {
    const { office, location, list, tell } = call;
    // Both an empty list and a second source are refused.
    const [source, ...more] = list<PaymentSource>("SOURCES");
    if (!source || more.length) throw new Refusal("PAYMENT_INVALID", "An account is paid with one tender");
    // payOff comes before the cash is booked and before anybody is told, so a payment that it
    // refuses leaves no trace in the drawer.
    const payoff = showPayoff(office, payOff(office, location.ID, accountOf(call), list<number>("TICKETS"), source));
    if (source.TYPE === "CASH") bookCash(call, payoff.TOTAL);
    tell("BILL_PAID", payoff);
    // The account is looked up and shown afresh, so that listeners get its balance as it is after
    // the payment.
    tell("BILL_UPDATE", showAccount(office, accountOf(call)));
    return payoff;
  },
  "GET billing/payment/:id": (call) => showPayoff(call.office, payoffOf(call)),
  "POST billing/payment/:id/receipt": (call) => {
    const { BILLING_ACCOUNT_ID, PAYMENT } = payoffOf(call);
    const { NAME } = call.office.billings.get(BILLING_ACCOUNT_ID)!;
    send(call, [`Receipt for ${NAME}`, `Thank you for your payment of ${toDollars(PAYMENT.AMOUNT, true)}.`]);
  },
};

const accountOf = ({ office, param }: Call) => findAccount(office, param("id"));

function payoffOf({ office, param }: Call) {
  // The path may hold either the number or the UNIQUE_ID. It is text, so the number is turned into
  // text before the comparison.
  const payoff = office.payoffs.find(({ ID, UNIQUE_ID }) => [String(ID), UNIQUE_ID].includes(param("id")));
  if (!payoff) throw new Refusal("PAYMENT_INVALID", "No such payment");
  return payoff;
}

/**
 * Creating, changing and invoicing all end here. Listeners and the caller get the same shown form,
 * built from the row just stored.
 */
function save({ office, tell }: Call, account: OfficeAccount, event = "BILL_UPDATE") {
  const shown = showAccount(office, office.billings.put(account));
  tell(event, shown);
  return shown;
}

/** Checkout finds an account by its PIN: no two may share one. */
function readFields({ office, body, text }: Call, id: number) {
  const PIN = text("PIN");
  if (!isPhone(body.PHONE)) throw new Refusal("PHONE_INVALID", `No phone number: ${body.PHONE}`);
  // An archived account gives its PIN free. When account 105 is changed, its own row is passed
  // over, but an active account 106 with the same PIN refuses the change.
  if (office.billings.find((other) => other.ID !== id && other.PIN === PIN && !other.DATE_ARCHIVED)) {
    throw new Refusal("PIN_TAKEN", "Another account has this PIN");
  }
  // A missing value and an empty string both become null.
  const optional = (value: unknown) => (value ? String(value) : null);
  return { NAME: text("NAME"), PHONE: body.PHONE, PIN, EMAIL: optional(body.EMAIL), NOTES: optional(body.NOTES) };
}

/** To the phone or the e-mail address that the request names, and to those in its copy. */
function send({ office, body: { PHONE, EMAIL, CC } }: Call, lines: string[]) {
  // Copies are optional: a CC that isn't a list counts as none, and entries that aren't e-mail
  // addresses are dropped without an error.
  const copies = Array.isArray(CC) ? CC.map((address) => String(address).trim()).filter(isEmail) : [];
  // A valid phone number wins over an e-mail address. An invalid one is passed over if the e-mail
  // address is valid; with neither, nothing is sent to the copies.
  const to = isPhone(PHONE) ? { PHONE } : isEmail(EMAIL) ? { EMAIL } : null;
  if (!to) throw new Refusal("REQUEST_INVALID", `No phone or e-mail: ${PHONE ?? EMAIL}`);
  for (const address of [...Object.values(to), ...copies]) sendMessage(office, address, lines.join("\n"));
  return to;
}
