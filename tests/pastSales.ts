// Sales as a register would have sent them, for tests of what happens to them afterwards.

import type { PaymentSource, TicketPayload } from "@/records/checkout";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import { collect, createIntent } from "../demo/counter/cardReader";
import {
  confirmIntent,
  createKeyedIntent,
  createPaymentMethod,
  createToken,
  testCards,
} from "../demo/counter/keyedCards";
import type { Demo } from "../demo/server";

/** Pays so many cents. */
export type Tender = (
  demo: Demo,
  AMOUNT: number,
) => { TYPE: string; CONTENT: unknown } & Partial<Pick<PaymentSource, "AMOUNT" | "AMOUNT_TIP" | "ITEMS">>;

export const inCash: Tender = (_, AMOUNT) => ({ TYPE: "CASH", CONTENT: AMOUNT });

const card =
  (isHeld: boolean): Tender =>
  (demo, AMOUNT) => {
    const { id } = createIntent(demo.office, AMOUNT, isHeld);
    collect(demo.office, demo.reader().id, id, true);
    demo.reader().tap("overcapture");
    return { TYPE: "CARD_PRESENT", CONTENT: id };
  };
export const byCard = card(false);
/** It is captured when the tip is known. */
export const byHeldCard = card(true);

/** Its digits were typed. */
export const byKeyedCard: Tender = ({ office }, AMOUNT) => {
  const details = { number: testCards.good.number, exp_month: 12, exp_year: 99, cvc: "737" };
  const form = Object.fromEntries(Object.entries(details).map(([name, value]) => [`card[${name}]`, value]));
  const { id } = createKeyedIntent(office, createPaymentMethod(office, createToken(office, form).ID), AMOUNT);
  confirmIntent(office, office.intents.get(id)!);
  return { TYPE: "CARD_NOT_PRESENT", CONTENT: id };
};

/** A latte for $5.14 and a cookie for $3.52 with their tax, unless it has other lines. The tenders share the total. */
export async function sell(demo: Demo, tenders: Tender[], more: Partial<TicketPayload> = {}) {
  const { ITEMS = [exampleLine(exampleProducts.latte), exampleLine(exampleProducts.cookie)] } = more;
  const total = ITEMS.reduce((sum, { TOTAL }) => sum + TOTAL, 0);
  const upTo = (count: number) => Math.floor((total * count) / tenders.length);
  const SOURCES = tenders.map((tender, at) => {
    const AMOUNT = upTo(at + 1) - upTo(at);
    return { AMOUNT, AMOUNT_TIP: 0, ITEMS: [], ...tender(demo, AMOUNT) };
  });
  const reply = await demo.ask("POST", "tickets", { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS, SOURCES, ...more });
  if (!reply.success) throw new Error(reply.message);
  return reply.data as TicketRecord;
}
