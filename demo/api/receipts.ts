// Orders for the printers and drawers that a device reaches only through another one.
import type { Routes } from "../call";
import { findTicket } from "../office/tickets";

export const receiptRoutes: Routes = {
  "POST receipts/order/:id": ({ office, param, body, tell }) =>
    tell("EXECUTE_PRINT_ORDER", { ...body, ticket: findTicket(office, param("id")) }),
  "POST receipts/cash/order": ({ number, tell }) =>
    tell("EXECUTE_CASH_DRAWER_ORDER", { DEVICE_ID: number("DEVICE_ID") }),
};
