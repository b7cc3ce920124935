/*
 * Lays out the closing report of one cash drawer as a slip. The letterhead comes first, then the
 * sums, then the pay-ins and pay-outs with their notes, and a cut ends it. The sums have two
 * sources: the stored drawer record, and the figures that the caller hands in.
 */
import { officeTime } from "@/backoffice/officeTime";
import type { Cents, Time } from "@/records/common";
import type { Location } from "@/records/shop";
import type { CashDrawer } from "@/records/staff";
import { kindOf, less } from "@/staff/cash/cashFigures";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { letterhead } from "./letterhead";
import type { Slip } from "./Slip";

/** The sums that the drawer's card shows. */
interface CashFigures {
  paidInOut: Cents;
  cashSales: Cents;
  expected: Cents | null;
}

/** The end-of-day report of one drawer. */
export function composeCashReport(drawer: CashDrawer, figures: CashFigures, location: Location | null): Slip {
  // Both sums are the ones stored on the drawer, not those in `figures`.
  const difference = less(drawer.AMOUNT_CLOSE, drawer.AMOUNT_EXPECTED);
  // A drawer without a closing time is dated with `officeTime()`.
  const slip = letterhead(location, drawer.DATE_CLOSE ?? officeTime(), "End of Day Cash Report")
    .row("Started", clock(drawer.DATE_OPEN))
    .row("Starting Cash", `$${toDollars(drawer.AMOUNT_OPEN)}`)
    .row("Paid In/Out", toDollars(figures.paidInOut, true))
    .row("Cash Sales", `$${toDollars(figures.cashSales)}`)
    .row("Expected in Drawer", `$${toDollars(figures.expected)}`)
    .row("Close Amount", toDollars(drawer.AMOUNT_CLOSE, true))
    .row("Open/Close Difference", toDollars(difference, true))
    .rule();
  for (const event of drawer.PAYINS ?? []) {
    slip.row(`${kindOf(event)} - ${clock(event.DATE_SENT)}`, toDollars(event.AMOUNT, true)).print(event.NOTES ?? "");
  }
  if (drawer.PAYINS?.length) slip.rule();
  else slip.print("No Pay In/Out Events");
  return slip.feed(5).cut();
}

/**
 * dayjs reads undefined as the present moment, so a missing time has to be caught here and left
 * blank.
 */
const clock = (time: Time | null | undefined) => (time ? dayjs(time).format("h:mma") : "");
