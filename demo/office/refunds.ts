// Gives money back. A refund takes shares off a ticket's lines, and their sum off its payments, both to the cent.
import type { Cents, Time } from "@/records/common";
import type { LineItem, Payment, PaymentTransaction, Refund, TicketRecord } from "@/records/tickets";
import { type Call, Refusal } from "../call";
import { chargeAccount } from "./billing";
import { bookCash } from "./cash";
import { changeBalance, findGiftCard, giftCardOfLine } from "./giftCards";
import { returnPoints } from "./loyalty";
import type { Office } from "./office";
import { isTip, type OfficePayment, tipOf, transaction } from "./payments";
import { spread, sum } from "./sum";

/** What goes back of each line, by its `ID`. */
export type Shares = Map<number, Cents>;

/** It remembers its shares, for the reports. */
export type OfficeRefund = Refund & { SHARES?: [line: number, Cents][] };

/** All that these lines still hold. */
export function sharesOfLines(office: Office, ticket: TicketRecord, ids: number[]): Shares {
  if (!ids.length) throw new Refusal("LINE_INVALID", "No line is named");
  const lines = ids.map((id) => {
    const line = ticket.ITEMS.find(({ ID }) => ID === id);
    if (!line?.DATE_PAYED) throw new Refusal("LINE_INVALID", `No such line has been paid: ${id}`);
    if (line.DATE_REFUNDED) throw new Refusal("LINE_REFUNDED", `${line.NAME} has been refunded`);
    return line;
  });
  const isThere = (line: LineItem) => !restOf(line) || leftOf(office, line) > 0;
  return new Map(lines.filter(isThere).map((line) => [line.ID, leftOf(office, line)]));
}

/** An amount, from each line as much as it has of what is left. */
export function sharesOfAmount(office: Office, ticket: TicketRecord, amount: Cents): Shares {
  const lines = ticket.ITEMS.filter((line) => line.DATE_PAYED && leftOf(office, line) > 0);
  const left = lines.map((line) => leftOf(office, line));
  const rest = sum(left, (cents) => cents);
  if (amount <= 0 || amount > rest) throw new Refusal("AMOUNT_INVALID", `${amount} can't go back, ${rest} is left`);
  const shares = spread(amount, left);
  return new Map(lines.flatMap(({ ID }, at) => (shares[at] ? [[ID, shares[at]]] : [])));
}

const restOf = (paid: LineItem | Payment): Cents => ("TOTAL" in paid ? paid.TOTAL : paid.AMOUNT) - paid.AMOUNT_REFUNDED;

/** What a sold gift card has to lose when so much more of its price goes back. A discount lowered only its price. */
function worthOf({ AMOUNT, AMOUNT_DISCOUNT, AMOUNT_REFUNDED, TOTAL }: LineItem, share: Cents): Cents {
  const upTo = (cents: Cents) => (TOTAL ? Math.round(((AMOUNT + (AMOUNT_DISCOUNT ?? 0)) * cents) / TOTAL) : 0);
  return upTo(AMOUNT_REFUNDED + share) - upTo(AMOUNT_REFUNDED);
}

const soldCard = (office: Office, line: LineItem) =>
  line.TYPE === "GIFT_CARD" ? giftCardOfLine(office, line) : undefined;

/** What can go back of a line: of a sold gift card, only what nobody has spent yet. */
function leftOf(office: Office, line: LineItem): Cents {
  const card = soldCard(office, line);
  const rest = restOf(line);
  const worth = worthOf(line, rest);
  return card && card.BALANCE < worth ? Math.floor((rest * card.BALANCE) / worth) : rest;
}

/** How much of each payment goes back, and how much of that are tips: every line's share the way that it was paid. */
function partsOf(ticket: TicketRecord, shares: Shares) {
  const { ITEMS, PLATFORM, PAYMENT_INTENT } = ticket;
  const { PAYMENTS, TRANSACTIONS } = PAYMENT_INTENT;
  const parts = PAYMENTS.map(() => ({ part: 0, tip: 0 }));
  const tips = PAYMENTS.map((payment) => {
    const refunds = TRANSACTIONS.filter(({ TYPE, PAYMENT }) => TYPE === "REFUND" && PAYMENT?.ID === payment.ID);
    return tipOf(ticket, payment) - sum(refunds, ({ AMOUNT_TIP }) => AMOUNT_TIP);
  });
  const restAt = (at: number) => restOf(PAYMENTS[at]!) - parts[at]!.part;
  const tipAt = (at: number) => Math.min(Math.max(tips[at]! - parts[at]!.tip, 0), restAt(at));
  const isFreeItem = ({ TYPE }: Payment) => TYPE === "REWARD" && PLATFORM !== "KIOSK";
  const goodsOf = ({ LINES = [] }: OfficePayment) => ITEMS.filter((line) => LINES.includes(line.ID) && !isTip(line));
  for (const line of ITEMS.filter(({ ID }) => shares.has(ID))) {
    const hasPaidIt = (payment: Payment) =>
      isFreeItem(payment) ? String(payment.CONTENT) === String(line.OBJECT_ID) : goodsOf(payment).includes(line);
    const paysForAnything = (payment: Payment) =>
      !isFreeItem(payment) && !goodsOf(payment).some(({ TYPE }) => TYPE.endsWith("PRODUCT"));
    const goodsOn = (isMeant: typeof hasPaidIt) => (at: number) =>
      isMeant(PAYMENTS[at]!) ? restAt(at) - tipAt(at) : 0;
    let open = shares.get(line.ID)!;
    for (const leftAt of [...(isTip(line) ? [tipAt] : [hasPaidIt, paysForAnything].map(goodsOn)), restAt]) {
      const rests = PAYMENTS.map((_, at) => leftAt(at));
      const amount = Math.min(
        open,
        sum(rests, (rest) => rest),
      );
      for (const [at, part] of spread(amount, rests).entries()) {
        parts[at]!.part += part;
        if (isTip(line)) parts[at]!.tip += part;
      }
      open -= amount;
    }
  }
  return parts;
}

type Details = Pick<Refund, "EMPLOYEE_NAME" | "NOTES" | "DATE_CREATED">;

/** The ticket with the refund written on it, and a transaction for each payment that has a part in it. */
export function withRefund(ticket: TicketRecord, shares: Shares, details: Details, nextID: () => number) {
  const now: Time = details.DATE_CREATED;
  const intent = ticket.PAYMENT_INTENT;
  const AMOUNT = sum([...shares.values()], (share) => share);
  const ITEMS = ticket.ITEMS.map((line) => {
    if (!shares.has(line.ID)) return line;
    const AMOUNT_REFUNDED = line.AMOUNT_REFUNDED + shares.get(line.ID)!;
    return { ...line, AMOUNT_REFUNDED, DATE_REFUNDED: AMOUNT_REFUNDED === line.TOTAL ? now : null };
  });
  const parts = partsOf(ticket, shares);
  const transactions: PaymentTransaction[] = [];
  const PAYMENTS = intent.PAYMENTS.map((held, at) => {
    const { part, tip } = parts[at]!;
    if (!part) return held;
    // Of a card that was only held the whole is released, or else the rest is taken: nobody can capture it any more.
    const DATE_CAPTURED = held.DATE_CAPTURED ?? (part < restOf(held) ? now : null);
    const payment = { ...held, AMOUNT_REFUNDED: held.AMOUNT_REFUNDED + part, DATE_CAPTURED };
    const ID = nextID();
    transactions.push({
      ...transaction(payment),
      ID,
      UNIQUE_ID: `trans_${ID}`,
      TYPE: "REFUND",
      NOTES: "Refund",
      AMOUNT: part,
      AMOUNT_TIP: tip,
      AMOUNT_REFUNDED: part,
      AMOUNT_PROCESSING: 0,
      TOTAL: part,
      DATE_CREATED: now,
    });
    return payment;
  });
  const AMOUNT_REFUNDED = intent.AMOUNT_REFUNDED + AMOUNT;
  const PAYMENT_INTENT = {
    ...intent,
    AMOUNT_REFUNDED,
    DATE_CAPTURED: intent.DATE_CAPTURED ?? (PAYMENTS.every(({ DATE_CAPTURED }) => DATE_CAPTURED) ? now : null),
    DATE_REFUNDED: AMOUNT_REFUNDED === intent.AMOUNT_PAYED ? now : null,
    PAYMENTS,
    REFUNDS: [...(intent.REFUNDS ?? []), { ID: nextID(), AMOUNT, ...details, SHARES: [...shares] }],
    TRANSACTIONS: [...intent.TRANSACTIONS, ...transactions],
  };
  return { ticket: { ...ticket, ITEMS, PAYMENT_INTENT }, transactions };
}

/** Makes the refund: the money goes back the way it came, and what the lines had brought is taken back. */
export function refund(call: Call, before: TicketRecord, shares: Shares, details: Details) {
  const { office } = call;
  const { ticket, transactions } = withRefund(before, shares, details, () => office.db.next("record", 2_000_001));
  const { PAYMENTS, DATE_REFUNDED } = ticket.PAYMENT_INTENT;
  if (!DATE_REFUNDED && PAYMENTS.some(({ TYPE }) => TYPE === "BILLING")) throw new Refusal("BILLING_ACCOUNT_FULL_ONLY");
  for (const line of before.ITEMS.filter(({ ID }) => shares.has(ID))) {
    const share = shares.get(line.ID)!;
    const card = soldCard(office, line);
    const AMOUNT = -worthOf(line, share);
    if (card) changeBalance(office, card, { TYPE: "REFUND_PURCHASE", AMOUNT, TICKET_ID: ticket.ID });
  }
  for (const { PAYMENT, TOTAL } of transactions) payBack(call, ticket, PAYMENT!, TOTAL);
  return { ticket: returnPoints(office, ticket), transactions };
}

function payBack(call: Call, ticket: TicketRecord, { TYPE, CONTENT, DATE_CAPTURED }: Payment, amount: Cents): void {
  const { office } = call;
  switch (TYPE) {
    case "CASH":
      bookCash(call, -amount, call.body.DRAWER);
      break;
    case "BILLING":
      chargeAccount(office, Number(CONTENT), ticket, -amount);
      break;
    case "GIFT_CARD":
    case "E_GIFT_CARD": {
      const card = findGiftCard(office, CONTENT);
      if (card) changeBalance(office, card, { TYPE: "REFUND_USAGE", AMOUNT: amount, TICKET_ID: ticket.ID });
      break;
    }
    case "CARD_PRESENT":
    case "CARD_NOT_PRESENT": {
      const hold = !DATE_CAPTURED && office.intents.get(String(CONTENT));
      if (hold) office.intents.put({ ...hold, status: "canceled" });
      break;
    }
    case "REWARD": // `returnPoints`
    case "CUSTOM_TYPE":
    case "BALANCE":
    case "CHECK":
      break;
    default:
      TYPE satisfies never;
  }
}
