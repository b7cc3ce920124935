// The regulars and their points: one for each dollar paid.

import { getKioskReward, SIMPLE_REDEEM_AMOUNT } from "@/pricing/rewards";
import type { Cents } from "@/records/common";
import type { Patron } from "@/records/customers";
import { exampleRedeemRules } from "@/records/examples/offers";
import type { LineItem, Payment, TicketDiscount, TicketRecord } from "@/records/tickets";
import { Refusal } from "../call";
import type { Office } from "./office";
import { settingsOf } from "./settings";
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
function pointsFor({ ITEMS, PAYMENT_INTENT: { DATE_PAYED, PAYMENTS } }: TicketRecord): number {
  const lines = ITEMS.filter((line) => line.DATE_PAYED && line.DATE_PAYED === DATE_PAYED);
  return pointsOf(
    lines,
    PAYMENTS.filter(({ DATE_CREATED }) => DATE_CREATED === DATE_PAYED),
  );
}

/** What these lines bring, as far as they haven't been refunded, and as far as money has paid for them. */
function pointsOf(lines: LineItem[], payments: Payment[]): number {
  const goods = lines.filter(({ TYPE, TOTAL }) => TYPE.endsWith("PRODUCT") && TOTAL);
  const total = sum(goods, ({ TOTAL, AMOUNT_REFUNDED }) => TOTAL - AMOUNT_REFUNDED);
  const free = sum(payments, ({ TYPE, AMOUNT, AMOUNT_REFUNDED }) => (TYPE === "REWARD" ? AMOUNT - AMOUNT_REFUNDED : 0));
  if (free >= total) return 0;
  const worth = sum(goods, ({ AMOUNT, AMOUNT_REFUNDED, TOTAL }) => AMOUNT * (1 - AMOUNT_REFUNDED / TOTAL));
  return Math.floor(Math.round(worth * (1 - free / total)) / 100);
}

/** Gives a paid ticket's points to its customer, and takes those that its rewards cost. */
export function earnPoints(office: Office, ticket: TicketRecord): TicketRecord {
  const card = ticket.PAYMENT_INTENT.PAYMENTS.find(({ CARD }) => CARD)?.CARD;
  const linked = card && office.linkedCards.get(card.LAST_FOUR);
  const owned = { ...ticket, ACCOUNT_ID: ticket.ACCOUNT_ID ?? linked?.ACCOUNT_ID ?? null };
  const patron = ownerOf(office, owned);
  if (!patron) return owned;
  const redeemed = ticket.DISCOUNTS.filter(({ DATE_PAYED }) => DATE_PAYED === ticket.PAYMENT_INTENT.DATE_PAYED);
  const rewards = ticket.PAYMENT_INTENT.PAYMENTS.filter(
    ({ TYPE, DATE_CREATED }) => TYPE === "REWARD" && DATE_CREATED === ticket.PAYMENT_INTENT.DATE_PAYED,
  );
  const spent = costOf(ticket, rewards, redeemed);
  if (spent > patron.POINTS) throw new Refusal("POINTS_INVALID", `${patron.FULL_NAME} has ${patron.POINTS} points`);
  const earned = pointsFor(ticket);
  const LIFETIME = (patron.LIFETIME ?? 0) + earned;
  office.patrons.put({ ...patron, POINTS: patron.POINTS - spent + earned, LIFETIME });
  return withPoints(withPatron(office, owned), earned, spent);
}

/** The ticket with so many points more that it has earned, and that it has cost. */
export function withPoints(ticket: TicketRecord, earned: number, spent = 0): TicketRecord {
  const { POINTS_EARNED = 0, POINTS_REDEEMED = 0, EARNS = [], REDEEMS = [] } = ticket.LOYALTY ?? {};
  const LOYALTY = {
    POINTS_EARNED: POINTS_EARNED + earned,
    POINTS_REDEEMED: POINTS_REDEEMED + spent,
    EARNS: earned ? [...EARNS, { POINTS: earned }] : EARNS,
    REDEEMS: spent ? [...REDEEMS, { POINTS: spent }] : REDEEMS,
  };
  return { ...ticket, LOYALTY };
}

/** What a ticket brings that has been paid for and not refunded. */
export const pointsLeft = ({ ITEMS, PAYMENT_INTENT }: TicketRecord): number =>
  pointsOf(
    ITEMS.filter(({ DATE_PAYED }) => DATE_PAYED),
    PAYMENT_INTENT.PAYMENTS,
  );

/** What its rewards have cost. One goes back with its whole payment, or with the whole ticket that it was taken off. */
function pointsSpent(ticket: TicketRecord): number {
  const { PAYMENTS, DATE_REFUNDED } = ticket.PAYMENT_INTENT;
  const rewards = PAYMENTS.filter(({ TYPE, AMOUNT, AMOUNT_REFUNDED }) => TYPE === "REWARD" && AMOUNT_REFUNDED < AMOUNT);
  return costOf(ticket, rewards, DATE_REFUNDED ? [] : ticket.DISCOUNTS);
}

const costOf = (ticket: TicketRecord, rewards: Payment[], discounts: TicketDiscount[]): number =>
  sum(discounts, ({ REDEEM_RULE_ID }) => rules.find(({ ID }) => ID === REDEEM_RULE_ID)?.POINT_AMOUNT) +
  sum(rewards, ({ CONTENT }) => ruleOfPayment(ticket, CONTENT)?.POINT_AMOUNT ?? SIMPLE_REDEEM_AMOUNT);

/**
 * After a refund: gives back the points that were spent on it, and takes those that it had earned too much. Where they
 * have been spent meanwhile, that is no debt.
 */
export function returnPoints(office: Office, ticket: TicketRecord): TicketRecord {
  const patron = ownerOf(office, ticket);
  const { POINTS_EARNED = 0, POINTS_REDEEMED = 0 } = ticket.LOYALTY ?? {};
  const lost = Math.max(POINTS_EARNED - pointsLeft(ticket), 0);
  const returned = Math.max(POINTS_REDEEMED - pointsSpent(ticket), 0);
  if (!patron || (!lost && !returned)) return ticket;
  const POINTS = Math.max(patron.POINTS + returned - lost, 0);
  office.patrons.put({ ...patron, POINTS, LIFETIME: Math.max((patron.LIFETIME ?? 0) - lost, 0) });
  return withPoints(ticket, -lost, -returned);
}

export const withPatron = (office: Office, ticket: TicketRecord): TicketRecord => ({
  ...ticket,
  PATRON: ownerOf(office, ticket) ?? null,
});

/** What a payment by reward names: at a kiosk a redeem rule, anywhere else a product. */
export const ruleOfPayment = ({ PLATFORM }: TicketRecord, content: unknown) =>
  PLATFORM === "KIOSK" ? rules.find(({ ID }) => ID === Number(content)) : undefined;

/** A payment by reward is worth no more than what it names. `earnPoints` takes what it costs. */
export function checkReward(office: Office, ticket: TicketRecord, content: unknown, amount: Cents): void {
  if (ticket.PLATFORM === "KIOSK") checkRule(office, ticket, content, amount);
  else checkFreeItem(office, ticket, content, amount);
  if (!ownerOf(office, ticket)) throw new Refusal("POINTS_INVALID", "Nobody's points pay for it");
}

function checkRule(office: Office, ticket: TicketRecord, id: unknown, amount: Cents): void {
  const rule = ruleOfPayment(ticket, id);
  const settings = settingsOf(office, ticket.LOCATION_ID ?? 0);
  if (!rule || amount > getKioskReward(rule, { cart: ticket.ITEMS, products: office.products.list(), settings })) {
    throw new Refusal("PAYMENT_INVALID", `Reward ${id} isn't worth ${amount} here`);
  }
}

/** It is a line of the ticket, up to the location's cap. */
function checkFreeItem(office: Office, ticket: TicketRecord, product: unknown, amount: Cents): void {
  const cap = Number.parseInt(String(settingsOf(office, ticket.LOCATION_ID ?? 0).MOBILE_REWARD_MAX_REDEEM), 10);
  const isIt = ({ TYPE, OBJECT_ID, DATE_PAYED }: LineItem) =>
    ["PRODUCT", "CUSTOM_PRODUCT"].includes(TYPE) && !DATE_PAYED && String(OBJECT_ID) === String(product);
  if (!ticket.ITEMS.some(isIt) || amount > cap) throw new Refusal("PAYMENT_INVALID", `No free item is worth ${amount}`);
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
