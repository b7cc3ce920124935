// A card that was only held is charged once its tip is known.
import { fetchTipLineItem } from "@/pricing/lines";
import type { Cents } from "@/records/common";
import type { TicketRecord } from "@/records/tickets";
import { type Call, Refusal } from "../call";
import { changeBalance, findGiftCard } from "./giftCards";
import { type OfficePayment, transaction } from "./payments";
import { awaitPayout } from "./staff";
import { sum } from "./sum";
import { storeLines, withLines } from "./tickets";

/** The ticket with this payment taken, and the tip among its lines. */
export function captureWithTip(call: Call, ticket: TicketRecord, paymentID: unknown, tip: Cents): TicketRecord {
  // Every refusal comes before the first change, so a refused capture leaves the gift card, the
  // hold and the payouts as they were.
  const { office } = call;
  const intent = ticket.PAYMENT_INTENT;
  const held = intent.PAYMENTS.find(({ ID }) => ID === paymentID);
  if (!held) throw new Refusal("PAYMENT_INVALID", "The ticket has no such payment");
  if (held.DATE_CAPTURED) throw new Refusal("PAYMENT_CAPTURED", "The payment has been captured already");
  if (held.AMOUNT_REFUNDED) throw new Refusal("PAYMENT_REFUNDED", "The payment has been refunded");
  if (intent.DATE_VOIDED) throw new Refusal("TICKET_VOIDED", "The ticket has been voided");
  if (tip < 0) throw new Refusal("AMOUNT_INVALID", "A tip can't be less than nothing");

  const now = Date.now();
  // A payment of 1000 without a tip, captured with a tip of 200, gets AMOUNT 1200, AMOUNT_TIP 200
  // and LATE_TIP 200.
  const tipped = { AMOUNT: held.AMOUNT + tip, AMOUNT_TIP: held.AMOUNT_TIP + tip, LATE_TIP: tip };
  const payment: OfficePayment = { ...held, ...tipped, DATE_CAPTURED: now };
  // Only the tip is booked on the gift card here, as -200 in that example; a tip of 0 books
  // nothing.
  const giftCard = tip > 0 && held.TYPE.endsWith("GIFT_CARD") && findGiftCard(office, held.CONTENT);
  if (giftCard) changeBalance(office, giftCard, { TYPE: "USAGE", AMOUNT: -tip, TICKET_ID: ticket.ID });
  const hold = office.intents.get(String(held.CONTENT));
  if (hold) office.intents.put({ ...hold, amount: payment.AMOUNT });
  if (tip) awaitPayout(call, held.DATE_CREATED);

  // `held` was found in this very array, so identity picks it out; its transaction is a separate
  // object and is matched by ID.
  const PAYMENTS = intent.PAYMENTS.map((each) => (each === held ? payment : each));
  const TRANSACTIONS = intent.TRANSACTIONS.map((each) => (each.ID === held.ID ? transaction(payment) : each));
  // AMOUNT_PAYED grows by the tip alone, not by the whole payment. DATE_CAPTURED stays null as
  // long as another payment is neither captured nor refunded.
  const PAYMENT_INTENT = {
    ...intent,
    AMOUNT_PAYED: intent.AMOUNT_PAYED + tip,
    AMOUNT_PROCESSING: sum(TRANSACTIONS, ({ AMOUNT_PROCESSING }) => AMOUNT_PROCESSING),
    DATE_CAPTURED: PAYMENTS.every((each) => each.DATE_CAPTURED || each.AMOUNT_REFUNDED) ? now : null,
    PAYMENTS,
    TRANSACTIONS,
  };
  // Spread last over the tip line, so these values win: after three lines it gets SEQ 4.
  const place = { SEQ: ticket.ITEMS.length + 1, DATE_PAYED: now };
  const tips = storeLines(office, { ...ticket, ITEMS: [] }, tip ? [fetchTipLineItem(tip)] : []);
  return withLines({ ...ticket, PAYMENT_INTENT }, [...ticket.ITEMS, ...tips.map((line) => ({ ...line, ...place }))]);
}
