// The regulars and their points: one for each dollar paid.

import type { Patron } from "@/records/customers";
import { exampleRedeemRules } from "@/records/examples/offers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { Refusal } from "../call";
import type { Office } from "./office";
import { sum } from "./sum";

const rules = Object.values(exampleRedeemRules);

/** By any of what is known of a customer. */
export function findPatron(office: Office, by: { ID?: unknown; PHONE?: unknown; EMAIL?: unknown }): Patron | undefined {
  if (by.ID) return office.patrons.get(Number(by.ID));
  return office.patrons.find(
    ({ PHONE, EMAIL }) => (by.PHONE && PHONE === by.PHONE) || (by.EMAIL && EMAIL === by.EMAIL),
  );
}

const ownerOf = (office: Office, { ACCOUNT_ID }: TicketRecord) =>
  ACCOUNT_ID ? office.patrons.find((patron) => patron.ACCOUNT_ID === ACCOUNT_ID) : undefined;

/** Those of the last payment. */
function pointsFor({ ITEMS, PAYMENT_INTENT }: TicketRecord) {
  const counts = ({ TYPE, DATE_PAYED }: LineItem) =>
    (TYPE === "PRODUCT" || TYPE === "CUSTOM_PRODUCT") && DATE_PAYED && DATE_PAYED === PAYMENT_INTENT.DATE_PAYED;
  return Math.floor(sum(ITEMS.filter(counts), ({ AMOUNT }) => AMOUNT) / 100);
}

/** Gives a paid ticket's points to its customer, and takes those that its rewards cost. */
export function earnPoints(office: Office, ticket: TicketRecord): TicketRecord {
  const card = ticket.PAYMENT_INTENT.PAYMENTS.find(({ CARD }) => CARD)?.CARD;
  const linked = card && office.linkedCards.get(card.LAST_FOUR);
  const owned = { ...ticket, ACCOUNT_ID: ticket.ACCOUNT_ID ?? linked?.ACCOUNT_ID ?? null };
  const patron = ownerOf(office, owned);
  if (!patron) return owned;
  const redeemed = ticket.DISCOUNTS.filter(({ DATE_PAYED }) => DATE_PAYED === ticket.PAYMENT_INTENT.DATE_PAYED);
  const spent = sum(redeemed, ({ REDEEM_RULE_ID }) => rules.find(({ ID }) => ID === REDEEM_RULE_ID)?.POINT_AMOUNT);
  if (spent > patron.POINTS) throw new Refusal("POINTS_INVALID", `${patron.FULL_NAME} has ${patron.POINTS} points`);
  const earned = pointsFor(ticket);
  const LIFETIME = (patron.LIFETIME ?? 0) + earned;
  office.patrons.put({ ...patron, POINTS: patron.POINTS - spent + earned, LIFETIME });
  return owned;
}

/** The ticket with what a receipt says of its customer. */
export function withLoyalty(office: Office, ticket: TicketRecord) {
  const card = ticket.PAYMENT_INTENT.PAYMENTS.find(({ CARD }) => CARD)?.CARD;
  const patron = ownerOf(office, ticket);
  return {
    ...ticket,
    PATRON: patron ?? null,
    POINTS: patron?.POINTS ?? 0,
    POINTS_EARNED: pointsFor(ticket),
    ...(card && { LAST_FOUR: card.LAST_FOUR, POINTS_CARD_LINKED: Boolean(office.linkedCards.get(card.LAST_FOUR)) }),
  };
}
