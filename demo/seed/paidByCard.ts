import { examplePaidTicket } from "@/records/examples/tickets";
import type { Payment, TicketRecord } from "@/records/tickets";

const CARD = { BRAND: "visa", FUNDING: "credit", LAST_FOUR: "4242" };

/** One of today's orders. No drawer has seen its money, and nobody pays a website in cash. */
export function paidByCard(fields: Partial<TicketRecord>): TicketRecord {
  const ticket = examplePaidTicket(fields);
  const TYPE = ticket.PLATFORM === "POS" ? "CARD_PRESENT" : "CARD_NOT_PRESENT";
  const PAYMENTS = ticket.PAYMENT_INTENT.PAYMENTS.map(
    (paid): Payment => ({
      ...paid,
      TYPE,
      CONTENT: `pi_seed${paid.ID}`,
      CARD,
    }),
  );
  return { ...ticket, PAYMENT_INTENT: { ...ticket.PAYMENT_INTENT, PAYMENTS } };
}
