import { Unconfirmed } from "@/backoffice/sendOnce";
import { refusalCode } from "@/backoffice/transport";
import type { Cents } from "@/records/common";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import type { RefundDetails, RefundOf, RefundOutcome } from "@/store/actions/orders/refunds";
import { removeModal } from "@/store/slices/layout";
import { showAlertResolve } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import type { Message } from "@/ui/dialogs/Submission";
import { showModal } from "@/ui/dialogs/showModal";
import { toDollars } from "@/values/money";
import type { ShownTicket } from "../ticketView/shownTicket";

/** A refund for a `Submission` to run. It ends once the employee has read what there is to do. */
export const refundSteps = (shown: ShownTicket, wanted: RefundOf, details?: RefundDetails) => ({
  send: async () => {
    const outcome = await shown.actions.refundTicket(shown.ticket, wanted, details);
    shown.onChange(outcome.ticket);
    if (outcome.isEarlier) {
      await showAlertResolve("Earlier Refund Confirmed", "The earlier refund did go through. This one was not sent.");
    }
    await tellOutcome(outcome, wanted);
  },
  failed: (failure: unknown) => refundFailed(shown, failure),
});

/** It names the order: the cashier may have gone on to another one by then. */
export function refundFailed({ ticket, refresh }: ShownTicket, failure: unknown, isVoided = false): Message {
  const order = `order #${ticket.TICKET_NUMBER}`;
  if (failure instanceof Unconfirmed) {
    return [
      "Refund Not Confirmed",
      `The refund of ${order} may have gone through. Please try again: the ticket is checked first, so that nothing is refunded twice.`,
    ];
  }
  refresh();
  const isOnAccount = refusalCode(failure) === "BILLING_ACCOUNT_FULL_ONLY";
  const next = isVoided ? `. The customer still has to get the money: please refund it from ${order}.` : "";
  return [
    isVoided ? "Voided, but Not Refunded" : `Order #${ticket.TICKET_NUMBER} Not Refunded`,
    isOnAccount
      ? "We only support full refunds on tickets paid for with a billing account."
      : `Error Processing Refund${next}`,
  ];
}

export async function tellOutcome({ ticket, cash, isEarlier }: RefundOutcome, wanted: RefundOf): Promise<void> {
  const asked = !isEarlier && "ITEMS" in wanted ? ticket.ITEMS.filter(({ ID }) => wanted.ITEMS.includes(ID)) : [];
  if (asked.some(({ AMOUNT, AMOUNT_REFUNDED }) => AMOUNT !== 0 && AMOUNT_REFUNDED === 0)) {
    await showAlertResolve(
      "Gift Card Not Refunded",
      "Could not refund gift card purchase. The gift card balance was less than the purchase price. All other requested items were refunded.",
    );
  } else if (asked.some((line) => line.TYPE === "GIFT_CARD" && !line.DATE_REFUNDED && !numberOf(line))) {
    await showAlertResolve("Gift Card Partly Refunded", "Some of it was spent. Only what is left was refunded.");
  }
  if (cash > 0) await tellCash(cash, ticket, "ITEMS" in wanted);
}

/** That of the gift card which a line has sold: its balance can be looked up before a refund. */
export const numberOf = ({ TYPE, SELECTIONS }: LineItem) =>
  TYPE === "GIFT_CARD" ? SELECTIONS?.find(({ MODIFIER_NAME }) => MODIFIER_NAME === "PAN")?.OPTION_NAME : null;

/**
 * It belongs to no screen, and names the order: the reply may come when another customer is served, and would pay them.
 */
async function tellCash(cash: Cents, { TICKET_NUMBER }: TicketRecord, backdropPressToClose: boolean): Promise<void> {
  const amount = toDollars(cash, true);
  const message = `${amount} in cash should be refunded to the customer. Their order was #${TICKET_NUMBER}.`;
  let id = "";
  await showModal<ConfirmModal>(
    (place) => {
      id = place.id;
      return <ConfirmModal ref={place.ref} alert icon="money-bill-wave" backdropPressToClose={backdropPressToClose} />;
    },
    (alert) => alert.open(`${amount} Cash Refund`, message),
  );
  getStore()?.dispatch(removeModal({ id }));
}
