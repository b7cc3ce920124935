// The readers that the back office doesn't drive: a handheld that a register speaks to by Bluetooth, and a reader on the
// customer's side, which gets its payments with what the register shows there.
import { Refusal } from "../call";
import type { Office } from "../office/office";
import { authorise, type CardKind, declineCharge, findIntent, type Intent } from "./cardReader";

/** What the customer does with a reader that waits. */
export type Gesture = CardKind | "declined" | "fumbled";

/** The payment that such a reader has been given. */
export interface Collection {
  /** A handheld's serial number, or what `frontOf` gives. */
  ID: string;
  payment: string;
  /** A handheld reads a card first, and asks the bank when its register says so. */
  gesture?: Gesture;
}

export const frontOf = (device: number) => `front_${device}`;

/** The payment that the reader wants a card for, if there is one. */
export function findWaiting(office: Office, reader: string): Intent | undefined {
  const intent = office.intents.get(office.collections.get(reader)?.payment ?? "");
  return intent?.status === "requires_payment_method" ? intent : undefined;
}

/** A declined card leaves the payment open for the next one. */
function askBank(office: Office, intent: Intent, card: Exclude<Gesture, "fumbled">): Intent {
  if (card !== "declined") return authorise(office, intent, card);
  return office.intents.put({ ...intent, last_payment_error: declineCharge() });
}

// ------------------------------------------------------------------------------------------------- on the customer's side

/** What its register shows now. A card is asked for until that is something else. */
export function followRegister(office: Office, device: number, state: unknown, intent?: { id?: unknown } | null) {
  const ID = frontOf(device);
  if (intent?.id) office.collections.put({ ID, payment: String(intent.id) });
  else if (state && state !== "card") office.collections.remove(ID);
}

/** Gives the payment as it is then. */
export function holdToFrontReader(office: Office, device: number, card: Exclude<Gesture, "fumbled">): Intent {
  const intent = findWaiting(office, frontOf(device));
  if (!intent) throw new Refusal("READER_IDLE", "No card is asked for");
  return askBank(office, intent, card);
}

// --------------------------------------------------------------------------------------------------------- the handheld

export function holdToHandheld(office: Office, serial: string, gesture: Gesture): void {
  const intent = findWaiting(office, serial);
  if (!intent) throw new Refusal("READER_IDLE", "No card is asked for");
  office.collections.put({ ID: serial, payment: intent.id, gesture });
}

const hasCard = (gesture?: Gesture): gesture is Exclude<Gesture, "fumbled"> => !!gesture && gesture !== "fumbled";

/** What a register in a browser says to its handheld, in the place of Bluetooth, and what that answers. */
export function askHandheld(office: Office, what: string, { serial, secret }: Record<string, unknown>): object {
  const ID = String(serial);
  const payment = String(secret).replace(/_secret$/, "");
  const fail = (code: string, message: string, isDecline = false) => ({ error: { code, message, isDecline } });
  if (!office.handhelds.get(ID)?.ON) return fail("NOT_CONNECTED_TO_READER", "No reader is connected.");
  if (what === "collect") office.collections.put({ ID, payment });
  const collection = office.collections.get(ID);
  if (collection?.payment !== payment || !findWaiting(office, ID)) return fail("CANCELED", "The payment is over.");

  const { gesture } = collection;
  if (what === "cancel" || what === "confirm") office.collections.remove(ID);
  if (!hasCard(gesture)) return { message: gesture ? "cardRemovedTooEarly" : "insertOrSwipeCard" };
  if (what !== "confirm") return { paymentIntent: { secret }, message: "removeCard" };
  const { status, last_payment_error: error } = askBank(office, findIntent(office, payment), gesture);
  return status === "requires_capture" ? { paymentIntent: { secret } } : fail(error!.code, error!.message, true);
}
