// The regulars: finding them, signing them up, and their profiles.
import type { Address, Patron, PatronLookup, PatronOrder, PatronProfile, PatronRedemption } from "@/records/customers";
import { exampleRedeemRules } from "@/records/examples/offers";
import { REDEEM_RULE_TYPES } from "@/records/menu";
import type { TicketRecord } from "@/records/tickets";
import { type Call, findLocation, Refusal, type Routes } from "../call";
import { isEmail, signUp } from "../office/customers";
import { giftCardsOf } from "../office/giftCards";
import { findPatron, ruleOfPayment } from "../office/loyalty";
import type { Office } from "../office/office";
import { findTicket } from "../office/tickets";
import { holdsWords, pageBelow } from "./paging";

/**
 * Answers requests about patrons from the collections that the office holds, and writes back to
 * them with put. Patrons are fetched by their own ID, but addresses, saved cards, subscriptions
 * and tickets are joined to them through ACCOUNT_ID. A patron that a handler depends on is looked
 * up before anything is written, and a missing one ends the call with a Refusal. In
 * patrons/create, PATRON_EXISTS has to stand before the spread of signUp: properties are evaluated
 * in order, and afterwards the new patron could be found as well.
 */
export const customerRoutes: Routes = {
  "GET patrons/:cursor": ({ office, param }) => pageBelow(office.patrons.list(), param("cursor")),
  "POST patrons/search/:cursor": ({ office, param, body }) => pageBelow(search(office, body.SEARCH), param("cursor")),
  "POST patrons/dumb": ({ office, body }) => {
    // Without a cursor the bound is Infinity, which lies above every finite ID. A VALUE of 0 is
    // kept, since ?? replaces only null and undefined.
    const cursor = (body.CURSOR as { VALUE?: number } | null)?.VALUE ?? Number.POSITIVE_INFINITY;
    return { data: pageBelow(search(office, body.SEARCH), cursor) };
  },

  "GET terminal/patron": ({ office, body }) => {
    const patron = findPatron(office, body);
    return patron ? lookup(office, patron) : null;
  },
  "POST terminal/patron": ({ office, body }) => signUp(office, body),
  "POST patrons/create": ({ office, body }) => ({
    PATRON_EXISTS: Boolean(findPatron(office, { PHONE: body.PHONE, EMAIL: body.EMAIL })),
    ...signUp(office, body),
  }),

  "GET device/patron/:id": ({ office, param }) => profile(office, patronWith(office, param("id"))),
  "PATCH device/patron/:id": edit,
  /** A customer's order, of whichever location of this account. */
  "GET ticket/:id": ({ office, param, account }) => {
    const ticket = findTicket(office, param("id"));
    // The ticket was looked up by its id alone, so this check is what confines the answer to the
    // account's own locations.
    if (!account.LOCATIONS.some(({ ID }) => ID === ticket.LOCATION_ID)) throw new Refusal("TICKET_INVALID");
    return ticket;
  },
  "POST addresses/:account": ({ office, param, body, text }) => {
    // An account that is no number becomes NaN, which equals nothing, so the next line refuses it.
    const ACCOUNT_ID = Number(param("account"));
    if (!office.patrons.find((patron) => patron.ACCOUNT_ID === ACCOUNT_ID)) throw new Refusal("ACCOUNT_INVALID");
    // The results are dropped: the calls are there to check the fields, and they come before put
    // so that a refusal stores nothing.
    for (const field of ["LINE_ONE", "CITY", "STATE", "ZIPCODE"]) text(field);
    // ID and ACCOUNT_ID follow the spread, so values of the same name in the body can't replace
    // them.
    return office.addresses.put({ ...(body as unknown as Address), ID: office.db.next("address", 1001), ACCOUNT_ID });
  },
  /** Keeps a card on file. Its number went to the card processor alone. */
  "POST device/card/attach": ({ office, text }) => {
    const owner = office.patrons.find(({ MEMBER_ID }) => MEMBER_ID === text("customer"));
    const method = office.keyedCards.get(text("paymentMethod"));
    if (!owner) throw new Refusal("ACCOUNT_INVALID", "No such customer");
    // Covers an unknown method too: the optional chain then gives undefined, which the negation
    // turns into true.
    if (!method?.ID.startsWith("pm_")) throw new Refusal("PAYMENT_INVALID", "No such payment method");
    if (method.kind === "declined") throw new Refusal("PAYMENT_INVALID", "The card was declined");
    // The brand is renamed before the comparison below, because saved cards carry the long form:
    // "amex" ending in 0005 is looked for as "american express" and 0005.
    const card = { BRAND: method.brand === "amex" ? "american express" : method.brand, LAST_FOUR: method.last4 };
    // Within one account, brand and last four digits identify a card. Attaching the same one twice
    // returns the first record, and no new ID is drawn.
    const held = office.savedCards
      .filter(belongsTo(owner))
      .find((each) => each.BRAND === card.BRAND && each.LAST_FOUR === card.LAST_FOUR);
    return (
      held ?? office.savedCards.put({ ID: office.db.next("saved card", 1001), ACCOUNT_ID: owner.ACCOUNT_ID!, ...card })
    );
  },

  "POST marketing/subscribe/email": (call) => {
    const patron = subscribe(call, 1);
    const { EMAIL } = call.body;
    // The subscription is already stored here and stays, even if the address isn't taken over. The
    // patron gets the address only if it is valid and findPatron finds nobody by it.
    if (isEmail(EMAIL) && !findPatron(call.office, { EMAIL })) call.office.patrons.put({ ...patron, EMAIL });
  },
  "POST text/marketing/subscribe/device": (call) => void subscribe(call, 0),
};

function search(office: Office, text: unknown) {
  const holds = holdsWords(text);
  return office.patrons.filter(({ FULL_NAME, PHONE, EMAIL }) => holds(FULL_NAME, PHONE, EMAIL));
}

/**
 * Takes an ID as a number or as path text. Text that is no number becomes NaN, finds nobody and is
 * refused like an unknown ID.
 */
function patronWith(office: Office, id: number | string): Patron {
  const patron = office.patrons.get(Number(id));
  if (!patron) throw new Refusal("ACCOUNT_INVALID", "No such patron");
  return patron;
}

const belongsTo = (patron: Patron) => (record: { ACCOUNT_ID?: number | null }) =>
  record.ACCOUNT_ID === patron.ACCOUNT_ID;

/**
 * An account of null is shown as 0 at the top level, while the nested PATRON keeps its null.
 */
const lookup = (office: Office, patron: Patron): PatronLookup => ({
  ID: patron.ID,
  ACCOUNT_ID: patron.ACCOUNT_ID ?? 0,
  FULL_NAME: patron.FULL_NAME,
  PHONE: patron.PHONE,
  EMAIL: patron.EMAIL,
  PATRON: patron,
  GIFT_CARDS: giftCardsOf(office, patron),
  SUBSCRIPTIONS: office.subscriptions.filter(belongsTo(patron)),
  COMPANY_LISTS: [],
});

/**
 * Keeps one subscription for each account and value of EMAIL_ONLY. Subscribing again reuses the ID
 * of the held one and sets UNSUBSCRIBED back to 0, so it also revives a subscription that had been
 * ended.
 */
function subscribe({ office, number }: Call, EMAIL_ONLY: 0 | 1): Patron {
  const patron = patronWith(office, number("PATRON_ID"));
  const held = office.subscriptions.filter(belongsTo(patron)).find((each) => each.EMAIL_ONLY === EMAIL_ONLY);
  const ID = held?.ID ?? office.db.next("subscription", 1001);
  office.subscriptions.put({ ID, ACCOUNT_ID: patron.ACCOUNT_ID!, EMAIL_ONLY, UNSUBSCRIBED: 0, IS_DEFAULT: 1 });
  return patron;
}

function edit({ office, param, body, number }: Call): Patron {
  // Changes a copy, and put at the end is the only write. If POINTS is refused after FULL_NAME was
  // set, the stored patron is still as it was.
  const patron = { ...patronWith(office, param("id")) };
  // Only fields present in the body change. A name sent as null becomes an empty text, whereas
  // empty notes become null.
  if ("FULL_NAME" in body) patron.FULL_NAME = String(body.FULL_NAME ?? "");
  if ("NOTES" in body) patron.NOTES = body.NOTES ? String(body.NOTES) : null;
  if ("LIFETIME" in body) patron.LIFETIME = number("LIFETIME");
  if ("POINTS" in body) {
    // Only digits pass: "120" becomes 120, while "-5", "1.5" and null are refused. An empty text
    // passes too and counts as 0.
    if (!/^\d*$/.test(String(body.POINTS))) throw new Refusal("REQUEST_INVALID", `POINTS can't be ${body.POINTS}`);
    patron.POINTS = Number(body.POINTS);
  }
  return office.patrons.put(patron);
}

function profile(office: Office, patron: Patron): PatronProfile {
  // Paid tickets that aren't voided, newest first. ORDERS and REDEEMS are both built from this
  // list and so share its order.
  const tickets = office.tickets
    .filter(belongsTo(patron))
    .filter(({ PAYMENT_INTENT, DATE_VOIDED }) => PAYMENT_INTENT.DATE_PAYED && !DATE_VOIDED)
    .sort((a, b) => b.DATE_CREATED - a.DATE_CREATED);
  return {
    ...patron,
    ORDERS: tickets.map(orderOf),
    ADDRESSES: office.addresses.filter(belongsTo(patron)),
    CARDS: office.savedCards.filter(belongsTo(patron)),
    GIFTS: giftCardsOf(office, patron),
    REDEEMS: tickets.flatMap((ticket) => rewardsOf(office, ticket)),
  };
}

const placeOf = ({ LOCATION_ID }: TicketRecord) => findLocation(Number(LOCATION_ID))?.NAME ?? "";

const orderOf = (ticket: TicketRecord): PatronOrder => ({
  ID: ticket.ID,
  UNIQUE_ID: ticket.UNIQUE_ID,
  ORDER_NUMBER: ticket.TICKET_NUMBER,
  NAME: ticket.NAME,
  DATE_SENT: ticket.DATE_SENT ?? ticket.DATE_CREATED,
  DATE_SCHEDULED: ticket.DATE_SCHEDULED,
  TOTAL: ticket.PAYMENT_INTENT.TOTAL,
  PLATFORM: ticket.PLATFORM,
  LOCATION_NAME: placeOf(ticket),
});

/** A reward is a discount by one of the location's rules, or a free product taken as a payment. */
function rewardsOf(office: Office, ticket: TicketRecord): PatronRedemption[] {
  const where = { LOCATION_NAME: placeOf(ticket), DATE_REDEEMED: ticket.DATE_CREATED };
  // A discount that belongs to no rule yields an empty array and drops out, but still counts in
  // the index. On ticket 57 with a plain discount first and a rule's second, the reward gets ID 57
  // * 100 + 1 = 5701. The IDs of two tickets stay apart as long as a ticket has at most 100
  // discounts.
  const byRule = ticket.DISCOUNTS.flatMap(({ REDEEM_RULE_ID, AMOUNT_ADJUSTED }, at) => {
    const rule = Object.values(exampleRedeemRules).find(({ ID }) => ID === REDEEM_RULE_ID);
    if (!rule) return [];
    const PRODUCT_NAME = rule.TYPE === REDEEM_RULE_TYPES.TICKET ? null : rule.NAME;
    return { ID: ticket.ID * 100 + at, PRODUCT_NAME, ADV_RULE_TYPE: rule.TYPE, PRICE: AMOUNT_ADJUSTED, ...where };
  });
  const free = ticket.PAYMENT_INTENT.PAYMENTS.filter(({ TYPE }) => TYPE === "REWARD").map(({ ID, CONTENT, AMOUNT }) => {
    // CONTENT can lead to a rule or be a product's ID. The rule comes first; without one the
    // product gives the name, and ADV_RULE_TYPE is null.
    const rule = ruleOfPayment(ticket, CONTENT);
    return {
      ID,
      PRODUCT_NAME: (rule ?? office.products.get(Number(CONTENT)))?.NAME,
      ADV_RULE_TYPE: rule?.TYPE ?? null,
      PRICE: AMOUNT,
      ...where,
    };
  });
  return [...byRule, ...free];
}
