import { fetchGratuityLine, getAutoGratuity } from "@/pricing/gratuity";
import { getItemTotalSum } from "@/pricing/totals";
import { isPaidAtDoor, type LineItem, type TicketRecord } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { sumOf } from "@/values/sum";
import { fetchServiceFees } from "../cart/serviceFees";
import { fetchDueLines, kindOf } from "../cart/totals";

/**
 * A ticket for its customer's eyes. One that is still to be paid has the sums that checkout will ask for: with the gratuity
 * and the service fees that it adds, and without the taxes that it leaves out. A driver adds nothing.
 */
export const asCharged =
  (ticket: TicketRecord): Thunk<TicketRecord> =>
  (dispatch, getState) => {
    const { ITEMS, PAYMENT_INTENT: intent } = ticket;
    const open = ITEMS.filter((line) => !line.DATE_PAYED);
    if (!intent || intent.DATE_PAYED || intent.DATE_VOIDED || open.length === 0) return ticket;
    const { shop, menu } = getState();
    const kind = kindOf(getState(), ticket);
    const waived = getItemTotalSum(open) - getItemTotalSum(dispatch(fetchDueLines(open, kind)));
    const isAtDoor = isPaidAtDoor(ticket);
    const hasTip = isAtDoor || Boolean(intent.PRE_AUTHORIZATION_ID); // with a held card, it is agreed
    const gratuity = hasTip ? 0 : getAutoGratuity(shop.autoGratuityRules, ITEMS, menu.products);
    const tips = gratuity > 0 ? [fetchGratuityLine(gratuity)] : [];
    const fees = isAtDoor ? [] : dispatch(fetchServiceFees([...open, ...tips], 0, kind)).map(({ line }) => line);
    const added = (field: "AMOUNT" | "AMOUNT_TAX" | "TOTAL") =>
      sumOf([...tips, ...fees], (line: LineItem) => line[field]);
    return {
      ...ticket,
      ITEMS: [...ITEMS, ...tips, ...fees],
      PAYMENT_INTENT: {
        ...intent,
        AMOUNT: intent.AMOUNT + added("AMOUNT"),
        AMOUNT_TAX: intent.AMOUNT_TAX - waived + added("AMOUNT_TAX"),
        AMOUNT_TIP: (intent.AMOUNT_TIP ?? 0) + gratuity,
        AMOUNT_FEES: (intent.AMOUNT_FEES ?? 0) + sumOf(fees, ({ AMOUNT }) => AMOUNT),
        TOTAL: intent.TOTAL - waived + added("TOTAL"),
      },
    };
  };
