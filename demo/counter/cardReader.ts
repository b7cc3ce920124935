// The card processor, and the readers that it drives: a payment is created, shown on a reader, and then a customer
// holds a card to it. Its records keep the processor's own lower-case keys.
import { randomUUID } from "node:crypto";
import type { Cents, Time } from "@/records/common";
import { Refusal } from "../call";
import type { News } from "../events";
import type { Office } from "../office/office";
import { offeredTips } from "../office/readerTips";
import { awaitedSetup, presentCard } from "./cardSetups";

export type Tell = (name: string, payload: unknown, to?: News["to"]) => void;

type Status =
  | "requires_payment_method"
  | "requires_confirmation"
  | "payment_failed"
  | "requires_capture"
  | "succeeded"
  | "canceled";

export interface Intent {
  ID: string;
  id: string;
  client_secret: string;
  currency: "usd";
  /** To be charged, the tip given on the reader included. */
  amount: Cents;
  status: Status;
  /** The card money is taken when the tip is known, hours later. */
  extended: boolean;
  /** Of a keyed card: what will be charged, and whether a tip came before the bank was asked. */
  payment_method?: string;
  isRaised?: boolean;
  amount_details?: { tip?: { amount: Cents } };
  last_payment_error: { charge: string; message: string; code: string; decline_code: string } | null;
  latest_charge?: Charge;
  charges: { data: Charge[] };
}

interface Charge {
  id: string;
  /** Of a card that was held to a reader, or of a keyed one. */
  payment_method_details: { card_present?: Card; card?: Card };
}

interface Card {
  brand: string;
  funding: string;
  last4: string;
  fingerprint?: string;
  cardholder_name?: string;
  incremental_authorization_supported?: boolean;
  overcapture_supported?: boolean;
}

/** The card that has paid, if one has. */
export const cardOf = ({ latest_charge }: Intent): Card | undefined =>
  latest_charge?.payment_method_details.card_present ?? latest_charge?.payment_method_details.card;

export interface Reader {
  ID: string;
  DEVICE_ID: number;
  /** What it is busy with. */
  action: {
    type: "process_payment_intent" | "process_setup_intent" | "set_reader_display";
    status: "in_progress" | "failed" | "succeeded";
    failure_code: string | null;
    failure_message: string | null;
    /** The payment it collects. */
    payment?: string;
    skipTip?: boolean;
    /** The card that it collects to hold, without a payment. */
    process_setup_intent?: { setup_intent: string };
    /** What it shows before a payment. */
    cart?: { tax: Cents; total: Cents; line_items: { amount: Cents; description: string; quantity: number }[] };
  } | null;
  /** When the last payment went through. */
  approved?: Time;
}

/** The cards in the customer's wallet. */
export const cards = {
  tipping: { label: "Tips on the reader", brand: "visa", last4: "4242", name: "ABARA/ADA", later: false },
  overcapture: { label: "Can be tipped later", brand: "mastercard", last4: "5454", name: "BERG/BEN", later: true },
  plain: { label: "Can't be tipped", brand: "discover", last4: "1117", name: "", later: false },
};
export type CardKind = keyof typeof cards;

export function createIntent(office: Office, amount: Cents, extended = false, more: Partial<Intent> = {}): Intent {
  if (!(amount > 0)) throw new Refusal("PAYMENT_INVALID", `Nothing to charge: ${amount}`);
  const id = `pi_${randomUUID().replaceAll("-", "").slice(0, 24)}`;
  return office.intents.put({
    ID: id,
    id,
    client_secret: `${id}_secret`,
    currency: "usd",
    amount,
    status: "requires_payment_method",
    extended,
    last_payment_error: null,
    charges: { data: [] },
    ...more,
  });
}

export function findIntent(office: Office, id: string): Intent {
  const intent = office.intents.get(id);
  if (!intent) throw new Refusal("PAYMENT_INVALID", `No such payment: ${id}`);
  return intent;
}

/** Nothing is charged any more. Money already taken has to be refunded instead. */
export function cancelIntent(office: Office, id: string): void {
  const intent = findIntent(office, id);
  if (intent.status === "succeeded") throw new Refusal("PAYMENT_INVALID", "The payment has already been captured");
  office.intents.put({ ...intent, status: "canceled" });
  const reader = office.readers.find(({ action }) => action?.payment === id);
  if (reader) office.readers.put({ ...reader, action: null });
}

export function findReader(office: Office, id: string): Reader {
  const DEVICE_ID = Number(id.replace("reader_", ""));
  if (!id.startsWith("reader_") || !office.devices.get(DEVICE_ID))
    throw new Refusal("READER_INVALID", `No such reader`);
  return office.readers.get(id) ?? { ID: id, DEVICE_ID, action: null };
}

/** Asks for a card on the reader. */
export function collect(office: Office, readerID: string, id: string, skipTip: boolean): void {
  const reader = findReader(office, readerID);
  const intent = findIntent(office, id);
  if (reader.action?.type === "process_payment_intent" && reader.action.status === "in_progress") {
    if (reader.action.payment !== id) throw new Refusal("READER_BUSY", "The reader is collecting another payment");
  }
  if (awaitedSetup(reader)) throw new Refusal("READER_BUSY", "The reader is collecting a card to hold");
  if (intent.status !== "requires_payment_method" && intent.status !== "payment_failed") {
    throw new Refusal("PAYMENT_INVALID", `The payment is ${intent.status}`);
  }
  office.intents.put({ ...intent, status: "requires_payment_method", last_payment_error: null });
  const idle = { status: "in_progress", failure_code: null, failure_message: null } as const;
  const offersTips = offeredTips(office, reader.DEVICE_ID, intent.amount).length > 0;
  const action = { type: "process_payment_intent", ...idle, payment: id, skipTip: skipTip || !offersTips } as const;
  office.readers.put({ ...reader, action });
}

/** What the reader waits for; refuses when it waits for no card. */
function waiting(office: Office, readerID: string) {
  const reader = findReader(office, readerID);
  const { action } = reader;
  if (!action?.payment || action.status !== "in_progress") throw new Refusal("READER_IDLE", "No card is asked for");
  return { reader, action, intent: findIntent(office, action.payment) };
}

/** Whether this card makes the reader ask for a tip. */
export const asksForTip = ({ action }: Reader, card: CardKind) => card === "tipping" && !action?.skipTip;

/** A customer taps a card, and the processor accepts it. The tip counts only where the reader asks for one. */
export function tap(office: Office, tell: Tell, readerID: string, card: CardKind, tip: Cents = 0): void {
  const holding = findReader(office, readerID);
  if (awaitedSetup(holding)) {
    presentCard(office, holding, { brand: cards[card].brand, last4: cards[card].last4 });
    return;
  }
  const { reader, intent } = waiting(office, readerID);
  const paid = authorise(office, intent, card, asksForTip(reader, card) ? tip : undefined);
  office.readers.put({ ...reader, action: null, approved: Date.now() });
  tell("PAYMENT_PROCESSING", paid);
}

/** The bank says yes to a card that was held to any reader. Without a tip, that reader hasn't asked for one. */
export function authorise(office: Office, intent: Intent, card: CardKind, tip?: Cents): Intent {
  const { brand, last4, name, later } = cards[card];
  const charge: Charge = {
    id: `ch_${randomUUID().slice(0, 8)}`,
    payment_method_details: {
      card_present: {
        brand,
        funding: "credit",
        last4,
        fingerprint: `card_${last4}`,
        cardholder_name: name,
        incremental_authorization_supported: later,
        overcapture_supported: later,
      },
    },
  };
  return office.intents.put({
    ...intent,
    amount: intent.amount + (tip ?? 0),
    status: "requires_capture",
    last_payment_error: null,
    ...(tip !== undefined && { amount_details: { tip: { amount: tip } } }),
    latest_charge: charge,
    charges: { data: [charge] },
  });
}

/** What the bank says to a card that it refuses. */
export const declineCharge = () => ({
  charge: `ch_${randomUUID().slice(0, 8)}`,
  message: "Your card was declined.",
  code: "card_declined",
  decline_code: "generic_decline",
});

/** The bank says no. The payment fails until the reader asks for a card again. */
export function decline(office: Office, tell: Tell, readerID: string): void {
  const holding = findReader(office, readerID);
  if (awaitedSetup(holding)) {
    presentCard(office, holding, null);
    return;
  }
  const { reader, action, intent } = waiting(office, readerID);
  const last_payment_error = declineCharge();
  const { message } = last_payment_error;
  const failed = office.intents.put({ ...intent, status: "payment_failed", last_payment_error });
  const failure = { status: "failed", failure_code: "card_declined", failure_message: message } as const;
  office.readers.put({ ...reader, action: { ...action, ...failure } });
  tell("PAYMENT_FAILED", failed);
}
