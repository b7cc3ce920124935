// Takes the money for a ticket. Every source is checked before any is taken: a sale is paid whole, or not at all.

import { randomUUID } from "node:crypto";
import type { PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { exampleMenu } from "@/records/examples/menu";
import type {
  LineItem,
  Payment,
  PaymentAction,
  PaymentCard,
  PaymentTransaction,
  PaymentType,
  TicketRecord,
} from "@/records/tickets";
import { Refusal } from "../call";
import { cardOf, findIntent } from "../counter/cardReader";
import { chargeAccount } from "./billing";
import { changeBalance, findGiftCard, sellGiftCards } from "./giftCards";
import { checkReward } from "./loyalty";

import type { Office } from "./office";
import { spread, sum } from "./sum";

const PROCESSOR_SHARE = 0.029;
/** What comes on top of it for each payment. */
const PROCESSOR_FEE: Record<string, Cents> = { CARD_PRESENT: 5, CARD_NOT_PRESENT: 30 };

export type OfficePayment = Payment & {
  /** The `ID`s of those that were chosen for it, where a bill was split by item. */
  LINES?: number[];
  /** What its tip grew by when the held card was charged. */
  LATE_TIP?: Cents;
};

/** The ticket with its open lines paid by these sources; they have to come to what is due, to the cent. */
export function pay(
  office: Office,
  ticket: TicketRecord,
  sources: PaymentSource[],
  payer: Payer,
  now = Date.now(),
): TicketRecord {
  const open = ticket.ITEMS.filter(({ DATE_PAYED }) => !DATE_PAYED);
  const due = sum(open, ({ TOTAL }) => TOTAL);
  const offered = sum(sources, ({ AMOUNT }) => AMOUNT);
  if (ticket.DATE_VOIDED) throw new Refusal("TICKET_VOIDED", "The ticket has been voided");
  if (!open.length) throw new Refusal("TICKET_PAID", "Nothing is left to pay");
  if (offered !== due) throw new Refusal("PAYMENT_INVALID", `${offered} was paid, ${due} is due`);

  const payments = sources.map((source) => take(office, ticket, source, now));
  sellGiftCards(office, ticket, open);
  const paid = withPayments(ticket, payments, now);
  const action = toAction(office, payments, payer);
  const ACTIONS = [...(ticket.PAYMENT_INTENT.ACTIONS ?? []), action];
  const ITEMS = paid.ITEMS.map((line, at) =>
    ticket.ITEMS[at]!.DATE_PAYED ? line : { ...line, PAYMENT_ACTION_ID: action.ID },
  );
  return { ...paid, ITEMS, PAYMENT_INTENT: { ...paid.PAYMENT_INTENT, ACTIONS, LAST_ACTION: action } };
}

/** Who has taken the money, and on which device. */
type Payer = Pick<PaymentAction, "EMPLOYEE_ID" | "DEVICE_ID">;

function toAction(office: Office, payments: Payment[], payer: Payer): PaymentAction {
  const ID = office.db.next("record", 2_000_001);
  const AMOUNT = sum(payments, (payment) => payment.AMOUNT);
  return {
    ...payer,
    ID,
    UNIQUE_ID: `payact_${ID}`,
    STATUS: "SUCCEEDED",
    AMOUNT,
    AMOUNT_TIP: sum(payments, ({ AMOUNT_TIP }) => AMOUNT_TIP),
    AMOUNT_TAX: 0,
    AMOUNT_FEES: 0,
    AMOUNT_DISCOUNT: 0,
    AMOUNT_REFUNDED: 0,
    AMOUNT_PROCESSING: sum(payments, cost),
    TOTAL: AMOUNT,
    DATE_CREATED: payments[0]?.DATE_CREATED ?? Date.now(),
    ITEMS: [],
    TRANSACTIONS: [],
  };
}

/** The ticket with all that was open on it paid by these. */
export function withPayments(ticket: TicketRecord, payments: Payment[], now: number): TicketRecord {
  const intent = ticket.PAYMENT_INTENT;
  const isHeld = ({ DATE_CAPTURED, AMOUNT_REFUNDED }: Payment) => !DATE_CAPTURED && !AMOUNT_REFUNDED;
  const captured = [...intent.PAYMENTS, ...payments].some(isHeld) ? null : now;
  return {
    ...ticket,
    STATUS: "PROCESSED",
    ITEMS: ticket.ITEMS.map((line) => (line.DATE_PAYED ? line : { ...line, DATE_PAYED: now })),
    DISCOUNTS: ticket.DISCOUNTS.map((discount) => ({ ...discount, DATE_PAYED: discount.DATE_PAYED ?? now })),
    PAYMENT_INTENT: {
      ...intent,
      AMOUNT_PAYED: intent.AMOUNT_PAYED + sum(payments, ({ AMOUNT }) => AMOUNT),
      AMOUNT_PROCESSING: intent.AMOUNT_PROCESSING + sum(payments, cost),
      DATE_PAYED: now,
      DATE_CAPTURED: captured,
      PAYMENTS: [...intent.PAYMENTS, ...payments],
      TRANSACTIONS: [...intent.TRANSACTIONS, ...payments.map(transaction)],
    },
  };
}

/** What the card processor keeps of it. */
export const cost = ({ CARD, TYPE, AMOUNT }: Payment) =>
  CARD ? Math.round(AMOUNT * PROCESSOR_SHARE) + (PROCESSOR_FEE[TYPE] ?? 0) : 0;

/** A tip for the café's own staff. */
export const isTip = ({ TYPE }: LineItem) => TYPE === "TIP" || TYPE === "PRE_TIP";

/** The tip that a payment names, and its share of those that none names, such as an automatic gratuity. */
export function tipOf({ ITEMS, PAYMENT_INTENT }: TicketRecord, payment: OfficePayment): Cents {
  const together: OfficePayment[] = PAYMENT_INTENT.PAYMENTS.filter(
    ({ DATE_CREATED }) => DATE_CREATED === payment.DATE_CREATED,
  );
  const tips = ITEMS.filter((line) => isTip(line) && line.DATE_PAYED === payment.DATE_CREATED);
  const named = sum(together, ({ AMOUNT_TIP, LATE_TIP = 0 }) => AMOUNT_TIP - LATE_TIP);
  const weights = together.map(({ AMOUNT, AMOUNT_TIP }) => AMOUNT - AMOUNT_TIP);
  return payment.AMOUNT_TIP + spread(sum(tips, ({ AMOUNT }) => AMOUNT) - named, weights)[together.indexOf(payment)]!;
}

function take(office: Office, ticket: TicketRecord, source: PaymentSource, now: number): OfficePayment {
  const { TYPE, CONTENT, AMOUNT } = source;
  const refuse = (why: string): never => {
    throw new Refusal("PAYMENT_INVALID", `${TYPE}: ${why}`);
  };
  if (AMOUNT == null || !Number.isInteger(AMOUNT) || AMOUNT < 0) return refuse(`an amount of ${AMOUNT}`);
  const chosen = new Set<unknown>(source.ITEMS?.map(({ ID }) => ID));
  const payment: OfficePayment = {
    ID: office.db.next("record", 2_000_001),
    UNIQUE_ID: `pay_${randomUUID().slice(0, 18)}`,
    PAYMENT_INTENT_ID: ticket.PAYMENT_INTENT_ID,
    TYPE: TYPE as PaymentType, // or it is refused below
    AMOUNT,
    AMOUNT_TIP: source.AMOUNT_TIP ?? 0,
    AMOUNT_REFUNDED: 0,
    CONTENT,
    DATE_CREATED: now,
    DATE_CAPTURED: now,
    CARD: null,
    LINES: ticket.ITEMS.filter(({ ID, CART_ID }) => chosen.has(ID) || chosen.has(CART_ID)).map(({ ID }) => ID),
  };

  switch (TYPE) {
    case "CASH":
      if (Number(CONTENT) < AMOUNT || CONTENT == null) refuse(`${CONTENT} doesn't cover ${AMOUNT}`);
      return payment;
    case "CARD_PRESENT":
    case "CARD_NOT_PRESENT":
      return { ...payment, ...capture(office, source, AMOUNT, now) };
    case "GIFT_CARD":
    case "E_GIFT_CARD": {
      const card = findGiftCard(office, CONTENT);
      if (!card) return refuse(`no such card: ${CONTENT}`);
      changeBalance(office, card, { TYPE: "USAGE", AMOUNT: -AMOUNT, TICKET_ID: ticket.ID });
      return payment;
    }
    case "BILLING":
      chargeAccount(office, Number(CONTENT), ticket, AMOUNT);
      return payment;
    case "CUSTOM_TYPE":
      if (!exampleMenu.otherPayments.some(({ ID }) => ID === Number(CONTENT))) refuse(`no such type: ${CONTENT}`);
      return payment;
    case "REWARD":
      checkReward(office, ticket, CONTENT, AMOUNT);
      return payment;
    case "BALANCE":
    case "OTHER_CARD":
    case "US_BANK":
    case "OFFLINE_CARD":
    case null:
      break;
    default:
      TYPE satisfies never;
  }
  return refuse("can't be taken here");
}

/**
 * Takes what a card was authorised for, or less, but never without the tip given on the reader. A card that allows it also
 * pays the tip that came afterwards.
 */
export function capture(office: Office, source: PaymentSource, amount: number, now: number) {
  const intent = findIntent(office, String(source.CONTENT));
  const card = cardOf(intent);
  if (intent.status !== "requires_capture" || !card) {
    throw new Refusal("PAYMENT_INVALID", `The card payment is ${intent.status}`);
  }
  const tipped = card.overcapture_supported ? intent.amount + (source.AMOUNT_TIP ?? 0) : intent.amount;
  if (amount > tipped || (intent.amount_details && amount < intent.amount)) {
    throw new Refusal("PAYMENT_INVALID", `The card was authorised for ${intent.amount}, not for ${amount}`);
  }
  const later = intent.extended && !source.OVERRIDE_EXTEND;
  office.intents.put({ ...intent, amount, status: "succeeded" });
  const CARD: PaymentCard = {
    BRAND: card.brand,
    FUNDING: card.funding,
    LAST_FOUR: card.last4,
    PAYMENT_ID: intent.id,
  };
  return { CARD, DATE_CAPTURED: later ? null : now };
}

export function transaction(payment: Payment): PaymentTransaction {
  return {
    ID: payment.ID,
    UNIQUE_ID: payment.UNIQUE_ID.replace("pay_", "trans_"),
    TYPE: "PAYMENT",
    NOTES: "Payment",
    AMOUNT: payment.AMOUNT,
    AMOUNT_TIP: payment.AMOUNT_TIP,
    AMOUNT_TAX: 0,
    AMOUNT_FEES: 0,
    AMOUNT_DISCOUNT: 0,
    AMOUNT_REFUNDED: 0,
    AMOUNT_PROCESSING: cost(payment),
    TOTAL: payment.AMOUNT,
    DATE_CREATED: payment.DATE_CREATED,
    DATE_CAPTURED: payment.DATE_CAPTURED,
    PAYMENT: payment,
    BALANCE_TRANSACTION_ID: null,
    BALANCE_TRANSACTION: null,
  };
}
