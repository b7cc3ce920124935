import { searchTickets } from "@/backoffice/lookUp";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import { updateCartItem } from "@/pricing/cart";
import { freshID } from "@/pricing/freshID";
import type { OfflineTicket } from "@/records/checkout";
import { isMissing, isSameItem, isSameLine } from "@/records/lineNames";
import type { LineItem, TicketDiscount, TicketRecord } from "@/records/tickets";
import { findOtherGoods } from "@/store/actions/checkout/ticketChanges";
import type { Thunk } from "@/store/reducer";
import { tellCashier } from "@/store/tellCashier";
import { placeOf } from "@/store/tellRefused";

/**
 * What another register has added to an order that was paid offline is still to pay. A payment pays all that is open on its
 * ticket: so that becomes an order of its own, and the cashier reads which.
 */
export const setApart =
  (ticket: TicketRecord, { ITEMS, local }: OfflineTicket): Thunk<Promise<void>> =>
  async (_, getState) => {
    const known = [...ITEMS, ...(local?.earlier ?? [])];
    const added = findOtherGoods(ticket, known);
    if (added.length === 0) return;
    const { settings } = getState().shop;
    const price = (items: LineItem[], discounts: TicketDiscount[]) => updateCartItem({ items, discounts, settings });
    const { ITEMS: items, DISCOUNTS: discounts } = ticket;
    // Of a line that has more units by now, the rest becomes a new one.
    const paidOf = (line: LineItem) => Math.max(0, ...known.filter(isSameLine(line)).map(({ QUANTITY }) => QUANTITY));
    const paid = added.filter(paidOf).map((line) => ({ ...line, QUANTITY: paidOf(line) }));
    const others = added.map((line) => {
      const QUANTITY = line.QUANTITY - paidOf(line);
      return paidOf(line) > 0 ? { ...line, ID: freshID({ items, discounts }), CART_ID: undefined, QUANTITY } : line;
    });
    const rates = discounts.filter(({ PERCENT_AMOUNT }) => PERCENT_AMOUNT != null);
    const TICKETS = [price([...items.filter(isMissing(added)), ...paid], discounts), price(others, rates)];
    await request(`tickets/${ticket.UNIQUE_ID}/split`, "POST", { TICKETS }).catch((failure) => {
      if (!isRefusal(failure)) throw failure;
      throw new Error("Another device has added to this ticket. Remove this order and charge the ticket again.");
    });
    const isIt = ({ ID, ITEMS: lines }: TicketRecord) =>
      ID !== ticket.ID && lines.some((line) => others.some(isSameItem(line)));
    const found = await searchTickets(isIt).catch(() => null);
    const place = found ? `#${found.TICKET_NUMBER} ${found.NAME}, ${placeOf(found)}` : "an order of its own";
    const names = others.map(({ NAME }) => NAME).join(", ");
    const text = `Not paid with ${ticket.NAME}: ${names}. It is still to pay, as ${place}.`;
    tellCashier("Added on Another Device", text);
  };
