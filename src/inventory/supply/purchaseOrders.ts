import { listOf } from "@/backoffice/fillGaps";
import { PurchaseOrderRequests } from "@/backoffice/SupplyRequests";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import type { PurchaseOrder, PurchaseOrderItem } from "@/records/stock";
import { hasId } from "@/store/changeList";
import { readAmount } from "@/values/money";
import { readCount } from "../common/numbers";

/** Those that can be received, the earliest delivery first. */
export const fetchSentOrders = async (): Promise<PurchaseOrder[]> =>
  (await listOf(PurchaseOrderRequests.fetchPurchaseOrders()))
    .filter(({ STATUS }) => STATUS === "SENT")
    .sort((a, b) => (a.DELIVERY_DATE ?? 0) - (b.DELIVERY_DATE ?? 0));

export const orderNumberOf = ({ PO_NUMBER }: PurchaseOrder): string | null =>
  PO_NUMBER ? `#${String(PO_NUMBER).padStart(7, "0")}` : null;

export type ItemField = "QUANTITY" | "AMOUNT" | "AMOUNT_TAX";
export type TypedItem = Partial<Record<ItemField, string>>;

export const isWrong = (field: ItemField, typed = ""): boolean =>
  typed.trim() !== "" && (field === "QUANTITY" ? readCount : readAmount)(typed) === null;

/** The item as it came. An emptied quantity is the ordered one again; an emptied cost or tax is 0. */
export function asReceived(item: PurchaseOrderItem, typed: TypedItem = {}): PurchaseOrderItem {
  const counted = { ...item, QUANTITY: readCount(typed.QUANTITY ?? "") ?? item.QUANTITY };
  if (typed.AMOUNT === undefined && typed.AMOUNT_TAX === undefined) return counted;
  const centsOf = (field: ItemField) =>
    typed[field] === undefined ? item[field] : (readAmount(typed[field]) ?? item[field]);
  const [AMOUNT, AMOUNT_TAX] = [centsOf("AMOUNT"), centsOf("AMOUNT_TAX")];
  return { ...counted, AMOUNT, AMOUNT_TAX, TOTAL: AMOUNT + AMOUNT_TAX };
}

/** Books the delivery, never twice: an order that is no longer among the sent ones was received. */
export const receiveOrder = (id: number, ITEMS: PurchaseOrderItem[], doubt: Doubt) =>
  sendOnce(doubt, () => ({
    send: () => PurchaseOrderRequests.receivePurchaseOrder(id, { ITEMS }),
    trace: async () => !(await fetchSentOrders()).some(hasId(id)),
    isRefusalFinal: true, // another device may have received it, with other quantities
  }));
