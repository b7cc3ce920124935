// What drawers and banks add up to. An amount that the back office leaves out counts as 0.
import type { Cents, Time } from "@/records/common";
import type { DriverBank } from "@/records/delivery";
import type { CashDrawer, CashDrawerEvent, StoreBank } from "@/records/staff";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";

export const dollars = (amount: Cents | null | undefined): string => toDollars(amount, true);

export const less = (amount: Cents | null | undefined, taken: Cents | null | undefined): Cents =>
  (amount ?? 0) - (taken ?? 0);

export const totalOf = (events: CashDrawerEvent[] | null | undefined): Cents =>
  sumOf(events ?? [], ({ AMOUNT }) => AMOUNT);

export const cashSalesOf = ({ CASH_SALES }: CashDrawer): Cents => CASH_SALES?.TOTAL_COLLECTED ?? 0;

/** What a drawer should hold. For an open one it needs the drawer's events and sales. */
export const expectedIn = (drawer: CashDrawer): Cents =>
  drawer.DATE_CLOSE == null
    ? cashSalesOf(drawer) + totalOf(drawer.PAYINS) + (drawer.AMOUNT_OPEN ?? 0)
    : (drawer.AMOUNT_EXPECTED ?? 0);

/** What of its cash is to be deposited: all but the starting cash, or once it and its store bank are closed, what was kept. */
export function depositOf(drawer: CashDrawer, bank: Pick<StoreBank, "DATE_CLOSE"> = drawer): Cents {
  const isOpen = drawer.DATE_CLOSE == null || bank.DATE_CLOSE == null;
  return less(drawer.AMOUNT_EXPECTED, isOpen ? drawer.AMOUNT_OPEN : drawer.CASH_REMAINING);
}

/** What a driver has taken at the doors and has earned, and what is left of the starting cash once they keep that. */
export function driverSums({ AMOUNT_OPEN, ORDERS = [] }: Pick<DriverBank, "AMOUNT_OPEN" | "ORDERS">) {
  const atDoors = sumOf(ORDERS, ({ PAY_AT_DOOR, TOTAL }) => (Number(PAY_AT_DOOR) === 1 ? TOTAL : 0));
  const tips = sumOf(ORDERS, ({ TIP }) => TIP);
  const pay = sumOf(ORDERS, ({ DELIVERY_COMPENSATION }) => DELIVERY_COMPENSATION);
  return { atDoors, tips, pay, payBack: AMOUNT_OPEN - tips - pay };
}

/** An amount of 0 says that the drawer was opened without a sale. */
export const kindOf = ({ AMOUNT }: CashDrawerEvent): string =>
  AMOUNT > 0 ? "Pay In" : AMOUNT < 0 ? "Pay Out" : "No Action";

/** The words before a name, and the name; nothing without one. */
export const by = (name: string | null | undefined, words = "by"): string => (name ? ` ${words} ${name}` : "");

export const describeEvent = (event: CashDrawerEvent, name?: string | null): string =>
  `${kindOf(event)} - ${dayjs(event.DATE_SENT).format("h:mma")}${by(name)}${event.NOTES ? `\n${event.NOTES}` : ""}`;

export const openedAt = (time: Time | null, format: string): string =>
  time == null ? "Not Opened" : dayjs(time).format(format);
