// What is read of drawers and banks without landing in the store.
import type { DriverBank } from "@/records/delivery";
import type { CashDrawer, CashDrawerEvent, DriverBankOrder, StoreBankTemplate } from "@/records/staff";
import { listOf } from "./fillGaps";
import { officeTime } from "./officeTime";
import { request } from "./request";

/** Those of the whole location. */
export const fetchOpenDrawers = () => listOf(request<CashDrawer[]>("cashboxManagement/active/all"));

export const fetchBankTemplates = () => listOf(request<StoreBankTemplate[]>("storebanks/templates"));

/** With its events, and the orders that the driver carried while it was open. */
export async function fetchDriverBank(ID: number): Promise<DriverBank> {
  type Detail = { cashbox: CashDrawer; payins?: CashDrawerEvent[] };
  const { cashbox, payins } = await request<Detail>(`cashboxManagement/cash_drawers/${ID}`);
  const period = { DATE_START: cashbox.DATE_OPEN, DATE_END: cashbox.DATE_CLOSE || officeTime() };
  const ORDERS = await listOf(
    request<DriverBankOrder[]>(`delivery/driver/bank/${cashbox.EMPLOYEE_ID}`, "POST", period),
  );
  return { ...cashbox, PAYINS: payins ?? [], ORDERS };
}
