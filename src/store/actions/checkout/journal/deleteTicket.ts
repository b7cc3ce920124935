import { lookUpTicket } from "@/backoffice/lookUp";
import { request } from "@/backoffice/request";
import { removeItem } from "@/backoffice/tickets";
import { isRefusal } from "@/backoffice/transport";
import { isIn } from "@/records/lineNames";
import type { LineItem } from "@/records/tickets";
import { hasOtherGoods } from "../ticketChanges";

/**
 * Deletes an order that the kitchen got before its payment, and that nobody will pay. Where another register has added to
 * it, only these lines go. False: it was refused, and the kitchen goes on with it. Rejects when nobody answers.
 */
export async function deleteTicket(id: number, lines: LineItem[]): Promise<boolean> {
  try {
    const { ITEMS = [] } = (await lookUpTicket(id)) ?? {};
    const own = ITEMS.filter(isIn(lines));
    if (hasOtherGoods({ ITEMS }, lines)) await Promise.all(own.map((line) => removeItem(id, line.ID)));
    else await request(`tickets/${id}`, "DELETE", {});
    return true;
  } catch (failure) {
    if (isRefusal(failure)) return false;
    throw failure;
  }
}
