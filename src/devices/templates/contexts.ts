// What a template can name: of the whole ticket, and of each element of a block that repeats itself.

import type { Location } from "@/records/shop";
import type { LineItem, LineItemSelection, Payment, TicketRecord } from "@/records/tickets";
import { objectDot } from "@/values/lists";
import { compareSequence } from "@/values/sequence";
import { getPaymentTypeText } from "../printing/customerReceipt";
import { getItemCustomizations } from "../printing/getItemCustomizations";
import { isOnReceipt } from "../printing/printerFilters";
import { type Context, listOf } from "./blocks";

export function ticketContext(ticket: TicketRecord, location: Location | null): Context {
  const { PAYMENT_INTENT: intent } = ticket;
  return {
    ITEM_NUMBER: 1,
    ITEM_TOTAL: 1,
    ...intent,
    ...ticket,
    ...(location && {
      LOCATION_NAME: location.NAME,
      LOCATION_ADDRESS: location.ADDRESS,
      LOCATION_CITY: location.CITY,
      LOCATION_STATE: location.STATE,
      LOCATION_ZIPCODE: location.ZIPCODE,
    }),
    ...(intent && { AMOUNT: intent.AMOUNT - (intent.AMOUNT_FEES ?? 0) - (intent.AMOUNT_TIP ?? 0) }),
  };
}

/** The type of a payment that has no name keeps its placeholder. */
export const paymentContexts = (context: Context): Context[] =>
  listOf<Payment>(objectDot(context, "PAYMENT_INTENT.PAYMENTS")).map((payment) => ({
    ...payment,
    TYPE: getPaymentTypeText(payment) || undefined,
  }));

export const lineContexts = ({ ITEMS }: Context): Context[] =>
  listOf<LineItem>(ITEMS)
    .filter(isOnReceipt)
    .sort((a, b) => (a.SEQ ?? 0) - (b.SEQ ?? 0))
    .map((line) => ({ ...line }));

/** A line's modifier groups, each with the fields of its first option, and all of them as `OPTIONS`. */
export function groupContexts(line: Context): Context[] {
  const SELECTIONS = listOf<LineItemSelection>(line.SELECTIONS).sort(compareSequence);
  return getItemCustomizations({ SELECTIONS, NOTES: null })
    .sort(compareSequence)
    .map((OPTIONS) => ({ ...OPTIONS[0], OPTIONS }));
}
