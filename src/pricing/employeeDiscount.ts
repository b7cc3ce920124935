import { DISCOUNT_TYPE } from "@/records/lineTypes";
import type { MenuDiscount } from "@/records/menu";
import type { TicketDiscount } from "@/records/tickets";
import { toDollars } from "@/values/money";
import { fetchTicketDiscount, isPercentage } from "./lines";

/** A discount of the menu, or a typed one without `ID`. */
type Given = Pick<MenuDiscount, "NAME" | "TYPE" | "CONTENT"> & { ID: number | null };

/** A discount that an employee gives on the whole ticket. */
export const fetchEmployeeDiscount = (discount: Given, employeeId: number | null): TicketDiscount => ({
  ...fetchTicketDiscount({ discount }),
  NAME: discount.NAME,
  NOTES: isPercentage(discount.TYPE) ? `${discount.CONTENT}%` : toDollars(discount.CONTENT, true),
  TYPE: DISCOUNT_TYPE,
  EMPLOYEE_ID: employeeId,
});
