import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import type { Patron } from "@/records/customers";
import type { Thunk } from "@/store/reducer";
import { type KioskState, resetKiosk, updateKiosk } from "@/store/slices/kiosk";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import { cancelIntent } from "../checkout/cards/cancelCard";
import { PERIOD, TRIES } from "../checkout/cards/readerPayments";
import { findSale, noteSale } from "../checkout/journal/journal";
import { leaveSale } from "../checkout/journal/settleSales";
import { cancelWifiReaderAction } from "../devices/readers";
import { newTicketID } from "../tickets/queuedSales";
import { toCharge, withPayment } from "./kiosk";
import { describeTicket } from "./kioskTicket";

export const startKioskOrder = (name: string, phone: string | null, patron: Patron | null) =>
  updateKiosk({ name, phone, patron, unique: newTicketID() });

/**
 * Done, or given up: the next customer finds nothing of it. A paid order is sent until it has its ticket, whoever orders
 * next; otherwise no money stays held on the customer's card.
 */
export const endKioskOrder = (): Thunk => (dispatch, getState) => {
  const order = getState().kiosk;
  const { payment, ticket, unique } = order;
  dispatch(resetKiosk());
  const isOpen = unique && payment && !ticket && !findSale(getState(), unique)?.order;
  if (isOpen) dispatch(endPayment(order, unique, payment));
  else dispatch(leaveSale(unique));
};

/** A card may have paid at the last moment: who has held it to the reader and gone to the counter gets what they ordered. */
const endPayment =
  (order: KioskState, unique: string, payment: ProcessorPaymentIntent): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isWithdrawn = getState().offline.paymentIntents.some(({ id }) => id === payment.id);
    await dispatch(cancelWifiReaderAction()).catch(ignore); // no card pays any more once it is read
    const intent = isWithdrawn ? null : await readPayment(payment);
    const isForCart = order.deviceTip || payment.amount === toCharge(order); // the reader's tip came on top
    if (intent?.status === "requires_capture" && isForCart) {
      const paid = await describeTicket(withPayment(order, intent), 0);
      await dispatch(noteSale(unique, { order: paid }));
    } else {
      dispatch(cancelIntent(payment)).catch(ignore); // it keeps trying by itself
    }
    dispatch(leaveSale(unique));
  };

/** Until somebody knows. Null when the back office keeps refusing to say. */
async function readPayment({ id }: ProcessorPaymentIntent): Promise<ProcessorPaymentIntent | null> {
  for (let refusals = 0; refusals < TRIES; await asyncTimeout(PERIOD)) {
    try {
      return await request<ProcessorPaymentIntent>(`stripe/payment/${id}`);
    } catch (failure) {
      if (isRefusal(failure)) refusals++;
    }
  }
  return null;
}
