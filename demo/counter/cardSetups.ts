// Cards that a reader takes without charging them. The card processor makes a payment method of each, which can be
// charged later like that of a keyed card.
import { randomUUID } from "node:crypto";
import { Refusal } from "../call";
import type { Office } from "../office/office";
import { readerOf } from "../office/readers";
import type { Reader } from "./cardReader";

export interface CardSetup {
  ID: string;
  id: string;
  client_secret: string;
  /** Null until a card is presented. One that the bank refuses generates nothing. */
  latest_attempt: { payment_method_details: { card_present: { generated_card: string | null } } } | null;
}

export function createSetup(office: Office): CardSetup {
  const id = `seti_${randomUUID().replaceAll("-", "").slice(0, 24)}`;
  return office.cardSetups.put({ ID: id, id, client_secret: `${id}_secret`, latest_attempt: null });
}

export function findSetup(office: Office, id: string): CardSetup {
  const setup = office.cardSetups.get(id);
  if (!setup) throw new Refusal("SETUP_INVALID", `No such setup: ${id}`);
  return setup;
}

/** The setup that the reader asks a card for, if it does. */
export const awaitedSetup = ({ action }: Reader): string | undefined =>
  action?.status === "in_progress" ? action.process_setup_intent?.setup_intent : undefined;

export function askForCard(office: Office, reader: Reader, { id }: CardSetup): void {
  if (reader.action?.payment && reader.action.status === "in_progress") {
    throw new Refusal("READER_BUSY", "The reader is collecting a payment");
  }
  const idle = { status: "in_progress", failure_code: null, failure_message: null } as const;
  const action = { type: "process_setup_intent", ...idle, process_setup_intent: { setup_intent: id } } as const;
  office.readers.put({ ...reader, action });
}

/** A customer presents a card to a reader that asks for one. Null: the bank refuses it. */
export function presentCard(office: Office, reader: Reader, card: { brand: string; last4: string } | null): void {
  const setup = findSetup(office, awaitedSetup(reader) ?? "");
  const method = card && office.keyedCards.put({ ID: setup.id.replace("seti", "pm"), kind: "good", ...card });
  const card_present = { generated_card: method?.ID ?? null };
  office.cardSetups.put({ ...setup, latest_attempt: { payment_method_details: { card_present } } });
  const outcome = card
    ? ({ status: "succeeded" } as const)
    : ({ status: "failed", failure_code: "card_declined", failure_message: "Your card was declined." } as const);
  office.readers.put({ ...reader, action: { ...reader.action!, ...outcome }, approved: card ? Date.now() : undefined });
}

/** A front reader is told by its register, along with what a customer display shows. The one with a screen stands in. */
export function followPreauth(office: Office, DEVICE_ID: number, state: unknown, secret: unknown): void {
  const setup = office.cardSetups.find(({ client_secret }) => client_secret === secret);
  if (!setup) return;
  const reader = office.readers.get(readerOf(DEVICE_ID)) ?? { ID: readerOf(DEVICE_ID), DEVICE_ID, action: null };
  if (state === "preauth") askForCard(office, reader, setup);
  if (state === "cancel-preauth" && awaitedSetup(reader) === setup.id) office.readers.put({ ...reader, action: null });
}

/** The card that is held for a ticket. A token or a payment is none. */
export function findHeldCard(office: Office, id: unknown) {
  const card = office.keyedCards.get(String(id));
  if (card?.ID.startsWith("pm_")) return card;
  throw new Refusal("PAYMENT_INVALID", "No such card", { code: "card_declined", decline_code: "lost_card" });
}
