// The sales by time, by way of paying and by channel.
import isoWeek from "dayjs/plugin/isoWeek";
import { DAY, type Time } from "@/records/common";
import { exampleMenu } from "@/records/examples/menu";
import type {
  CustomTypeTips,
  PaymentMethodRecord,
  PaymentMethods,
  Period,
  PlatformSales,
  TaxableSales,
  TicketTypeSales,
  TimeFrame,
} from "@/records/reports";
import type { PaymentType } from "@/records/tickets";
import { dayjs } from "@/values/dates";
import { Refusal } from "../call";
import { readShopTime, shopTime } from "../office/shopTime";
import { groupBy, groupsOf } from "./group";
import { addUp, type Entry, HELD, PLATFORMS, platformOf, salesFigures } from "./ledger";
import type { Scope } from "./scope";

// The plugin has to be in place before the code below runs, as `isoWeek()`, `isoWeekYear()` and
// `startOf("isoWeek")` come from it.
dayjs.extend(isoWeek);

/**
 * `from` is the unit to round down to and `step` the unit to add, which differ for weeks: `add`
 * knows no "isoWeek". A week's name is a number made with the ISO year, not the calendar's: 1
 * January 2027 lies in week 53 of 2026 and gives 2026 * 100 + 53 = 202653.
 */
const PERIODS = {
  DAY: { from: "day", step: "day", name: (day) => day.format("YYYY-MM-DD") },
  WEEK: { from: "isoWeek", step: "week", name: (day) => day.isoWeekYear() * 100 + day.isoWeek() },
  MONTH: { from: "month", step: "month", name: (day) => day.format("MM-YYYY") },
} as const satisfies Record<keyof Period, { from: string; step: string; name: (day: dayjs.Dayjs) => unknown }>;

/**
 * Bounds the loop that fills empty periods, which by days makes one record for each day of the
 * range.
 */
const LONGEST_FILLED = 3660 * DAY;

/** The entries of each day, week or month. `filled`: also of those in this range that have none. */
export function byPeriod(entries: Entry[], frame: TimeFrame, filled?: Scope): [Period, Entry[]][] {
  // A time span is one period without a name. It comes back even when there are no entries, and
  // `filled` has no effect on it.
  if (frame === "TIMESPAN") return [[{}, entries]];
  const { from, step, name } = PERIODS[frame];
  // Each entry is put on its own location's clock before rounding down, so that a late sale counts
  // for the day that the shop's clock showed.
  const startOf = (time: Time, location: number) => readShopTime(shopTime(time, location)).startOf(from as "isoWeek");
  const periods: Map<Time, Entry[]> = groupBy(entries, ({ time, location }) => +startOf(time, location));
  if (filled) {
    if (filled.end - filled.start > LONGEST_FILLED) throw new Refusal("REQUEST_INVALID", "The range is too long");
    const [location = 0] = filled.locations;
    // The periods' keys are in shop time, so the end of the range must be converted too before the
    // two are compared.
    const last = shopTime(filled.end, location);
    // Starts at the beginning of the first period, not of the range, to meet the same keys as the
    // grouping: by weeks, a range from a Wednesday on starts at that week's Monday. `<=` keeps a
    // period that begins exactly at the end.
    for (let day = startOf(filled.start, location); +day <= last; day = day.add(1, step)) {
      if (!periods.has(+day)) periods.set(+day, []);
    }
  }
  // Filled periods were added to the map last, so it needs sorting. This goes by the start, as the
  // names wouldn't do: "01-2027" would come before "12-2026".
  return [...periods].sort(([a], [b]) => a - b).map(([start, own]) => [{ [frame]: name(readShopTime(start)) }, own]);
}

/** The record in which a tender is added up with others, besides its own. */
const GROUPS: Record<PaymentType, "CARDS" | "GIFT_CARDS" | "NET_AR" | null> = {
  CASH: null,
  CARD_PRESENT: "CARDS",
  CARD_NOT_PRESENT: "CARDS",
  GIFT_CARD: "GIFT_CARDS",
  E_GIFT_CARD: "GIFT_CARDS",
  REWARD: null,
  BALANCE: null,
  CUSTOM_TYPE: null,
  BILLING: "NET_AR",
  CHECK: null,
};
/**
 * Every name in this list gets a record, also when no entry belongs to it.
 */
const METHODS = [...Object.keys(GROUPS), "CARDS", "GIFT_CARDS", "NET_AR", "INVOICE", "BANK_PAYOUT", "PAYDOWN"];
/** The printed summary has words for the tenders only: whatever else it gets, it prints as it is. */
const NAMES: Record<string, string> = { CARDS: "Cards", GIFT_CARDS: "Gift Cards", BANK_PAYOUT: "Bank Payouts" };

export function paymentMethods(entries: Entry[]): PaymentMethods {
  // One entry can count in two records: a CARD_PRESENT payment is in its own and in CARDS. Adding
  // up all records would therefore count it twice, which is why TOTALS is worked out from the
  // entries. An entry without a tender reaches TOTALS only, and a null group matches no method.
  const recordsOf = ({ tender }: Entry): unknown[] =>
    !tender ? [] : tender.TYPE === HELD ? ["NET_AR"] : [tender.TYPE, GROUPS[tender.TYPE]];
  // Unlike the fixed methods, a custom type without entries is left out of the breakdown.
  const custom = customTypes(entries).filter(({ own }) => own.length);
  return {
    PAYMENT_METHOD_RECORDS: Object.fromEntries(
      METHODS.map((method) => {
        const own = entries.filter((entry) => recordsOf(entry).includes(method));
        return [method, methodRecord(NAMES[method] ?? method, own)];
      }),
    ),
    CUSTOM_TYPE_BREAKDOWN: Object.fromEntries(custom.map(({ ID, NAME, own }) => [ID, methodRecord(NAME, own)])),
    TOTALS: methodRecord("TOTALS", entries),
  };
}

function methodRecord(PAYMENT_TYPE: string, entries: Entry[]): PaymentMethodRecord {
  const { PAYMENT_COUNT, PAID, PAID_BACK, PROCESSING_FEES } = addUp(entries);
  // With 50.00 paid, 8.00 paid back and 1.50 of fees, the net payment is 42.00 and the net total
  // 40.50.
  const NET_PAYMENT = PAID - PAID_BACK;
  const net = { NET_PAYMENT, PROCESSING_FEES, NET_TOTAL: NET_PAYMENT - PROCESSING_FEES };
  return { PAYMENT_TYPE, PAYMENT_COUNT, TOTAL_COLLECTED: PAID, REFUND_AMOUNT: PAID_BACK, ...net };
}

/**
 * The tender's CONTENT is turned into a number because it is compared strictly with the type's ID.
 * Types without entries stay in the list with an empty `own`; each caller decides whether to show
 * them.
 */
const customTypes = (entries: Entry[]) =>
  exampleMenu.otherPayments.map((type) => ({
    ...type,
    own: entries.filter(({ tender }) => tender?.TYPE === "CUSTOM_TYPE" && Number(tender.CONTENT) === type.ID),
  }));

export const customTypeTips = (entries: Entry[]): CustomTypeTips[] =>
  customTypes(entries).map(({ NAME, own }) => ({ NAME, AMOUNT_TIPS: addUp(own).PAID_TIPS }));

/**
 * Groups by the type's ID and takes the name from the group's first entry, so tickets of one type
 * stay together even if their names differ.
 */
export const ticketTypeSales = (entries: Entry[], isAudit: boolean): TicketTypeSales => ({
  ORDER_TYPE_RECORDS: groupsOf(entries, ({ ticket }) => ticket.TICKET_TYPE_ID).map((own) => ({
    ORDER_TYPE_NAME: own[0].ticket.TICKET_TYPE_NAME ?? "No Ticket Type",
    ...salesFigures(own, isAudit),
  })),
  TOTALS: salesFigures(entries, isAudit),
});

export function platformSales(entries: Entry[], isAudit: boolean): PlatformSales {
  // Grouped once for both lists: the platforms, where a missing one gets the figures of no
  // entries, and the devices, which are those of "POS" alone, the one with the most payments
  // first.
  const platforms = groupBy(entries, platformOf);
  return {
    PLATFORM_SALES_RECORDS: Object.fromEntries(
      PLATFORMS.map((platform) => [platform, salesFigures(platforms.get(platform) ?? [], isAudit)]),
    ),
    DEVICE_SALES_RECORDS: groupsOf(platforms.get("POS") ?? [], ({ ticket }) => ticket.DEVICE_ID)
      .map((own) => ({
        DEVICE_ID: own[0].ticket.DEVICE_ID,
        DEVICE_NAME: own.at(-1)!.ticket.DEVICE_NAME ?? "No Device",
        ...salesFigures(own, isAudit),
      }))
      .sort((a, b) => b.PAYMENT_COUNT - a.PAYMENT_COUNT),
    TOTALS: salesFigures(entries, isAudit),
  };
}

export function taxableSales(entries: Entry[]): TaxableSales {
  const { NET_SALES, TAXES } = salesFigures(entries);
  // An entry counts as taxable when its line bears a tax other than zero. The rest is found by
  // subtraction, so that both parts add up to the net sales: 100.00 with 60.00 taxable leaves
  // 40.00, which includes entries that have no line.
  const TAXABLE = salesFigures(entries.filter(({ line }) => line?.AMOUNT_TAX)).NET_SALES;
  return { NET_SALES, TAXABLE, NON_TAXABLE: NET_SALES - TAXABLE, TAXES };
}
