// The cash drawers.
import { exampleEmployees } from "@/records/examples";
import type { CashDrawer } from "@/records/staff";
import type { Database } from "./database";

export function cashTables(db: Database) {
  const now = Date.now();
  const drawer: CashDrawer = {
    ID: 1,
    DEVICE_ID: null,
    DEVICE_NAME: null,
    EMPLOYEE_ID: null,
    EMPLOYEE_NAME: null,
    DATE_OPEN: now - 3 * 3_600_000,
    DATE_CLOSE: null,
    DATE_VERIFIED: null,
    AMOUNT_OPEN: 20_000,
    AMOUNT_CLOSE: null,
    AMOUNT_EXPECTED: 20_000,
    CASH_REMAINING: 20_000,
    OPEN_EMPLOYEE_NAME: exampleEmployees.manager.FULL_NAME,
    PAYINS: [],
  };
  return { drawers: db.table<CashDrawer>("drawers", [drawer]) };
}
