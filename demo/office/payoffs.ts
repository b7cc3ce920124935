import { randomUUID } from "node:crypto";
import type { PaymentSource } from "@/records/checkout";
import type { Payment, PaymentType } from "@/records/tickets";
import { Refusal } from "../call";
import type { OfficeAccount, Payoff } from "./billing";
import type { Office } from "./office";
import { capture } from "./payments";
import { sum } from "./sum";

/** Takes one payment for some of an account's open tickets: their sum to the cent, and a tip on a card. */
export function payOff(
  office: Office,
  LOCATION_ID: number,
  account: OfficeAccount,
  tickets: number[],
  source: Pick<PaymentSource, "TYPE" | "AMOUNT" | "CONTENT"> & Partial<PaymentSource>,
  now = Date.now(),
): Payoff {
  const CHARGES = account.CHARGES.filter(({ TICKET_ID }) => tickets.includes(TICKET_ID));
  if (!tickets.length || CHARGES.length !== tickets.length) {
    throw new Refusal("TICKET_INVALID", "Only this account's open tickets can be paid");
  }
  const { CONTENT } = source;
  const TYPE = source.TYPE as PaymentType;
  const isCard = TYPE === "CARD_NOT_PRESENT";
  if (!isCard && TYPE !== "CASH" && TYPE !== "CHECK") {
    throw new Refusal("PAYMENT_INVALID", `${TYPE} can't be taken here`);
  }
  const TOTAL = sum(CHARGES, ({ AMOUNT }) => AMOUNT);
  const AMOUNT_TIP = isCard ? (source.AMOUNT_TIP ?? 0) : 0;
  const AMOUNT = TOTAL + AMOUNT_TIP;
  if (source.AMOUNT !== AMOUNT || AMOUNT_TIP < 0 || TOTAL <= 0) {
    throw new Refusal("PAYMENT_INVALID", `${source.AMOUNT} was paid, ${AMOUNT} is due`);
  }

  const ID = office.db.next("record", 2_000_001);
  const key = randomUUID().slice(0, 18);
  const PAYMENT: Payment = {
    ID,
    UNIQUE_ID: `pay_${key}`,
    TYPE,
    AMOUNT,
    AMOUNT_TIP,
    AMOUNT_REFUNDED: 0,
    CONTENT,
    DATE_CREATED: now,
    DATE_CAPTURED: now,
    CARD: null,
    ...(isCard && capture(office, source as PaymentSource, AMOUNT, now)),
  };
  office.billings.put({ ...account, CHARGES: account.CHARGES.filter((charge) => !CHARGES.includes(charge)) });
  const where = { BILLING_ACCOUNT_ID: account.ID, LOCATION_ID };
  return office.payoffs.put({ ID, UNIQUE_ID: `billpay_${key}`, ...where, DATE_CREATED: now, TOTAL, PAYMENT, CHARGES });
}
