import { generateTicket } from "@/backoffice/generateTicket";
import { logBreadcrumb } from "@/backoffice/log";
import type { TicketPayload } from "@/records/checkout";
import { fetchKitchenTicket } from "@/store/actions/cart/kitchenOrder";
import { giveToQueuedSale } from "@/store/actions/tickets/queuedSales";
import type { Thunk } from "@/store/reducer";
import { watchSale } from "@/store/sale";
import { updateTicketID } from "@/store/slices/ticket";
import { ignore } from "@/values/ignore";
import { endIfPaid, refuse, sell, showReceipt } from "./endSale";
import { describeSale, queueUnanswered } from "./processOffline";
import { processTicket } from "./processTicket";

/** Makes a paid ticket of a sale that has none yet. Never rejects: a failure shows on the error step. */
export const createTicket = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const isHere = dispatch(watchSale());
  const { ticket, checkout } = getState();
  try {
    const payload: TicketPayload = {
      ...describeSale(getState()),
      PROMOTIONS: ticket.promotions,
      REDEEM_RULES: ticket.redeemRules,
      UNIQUE_ID: ticket.uniqueID ?? undefined,
    };
    logBreadcrumb("CREATE_TICKET", { PAYLOAD: payload });
    const mayExist = checkout.isFiredTicket || ticket.uniqueID === dispatch(fetchKitchenTicket())?.uniqueID;
    const made = await dispatch(sell(() => generateTicket(payload)));
    if (mayExist && ticket.sources.length > 0 && made.PAYMENT_INTENT?.PAYMENTS?.length === 0) {
      // It had been made for the kitchen, and that is what came back: it is still to be paid, here or from the queue.
      if (!isHere()) return void dispatch(giveToQueuedSale(made));
      dispatch(updateTicketID(made.ID));
      await dispatch(processTicket()).catch(ignore); // it has shown its failure
    } else if (!mayExist || !isHere() || !dispatch(endIfPaid(made))) {
      dispatch(showReceipt(made, ticket, isHere));
    }
  } catch (failure) {
    if (await dispatch(queueUnanswered(failure, isHere))) return;
    dispatch(refuse("POS_CREATE_TICKET_FAILURE", failure, isHere, "POS_GENERATE_TICKET_ERROR"));
  }
};
