// Every report is worked out when it is asked for; demo/reports/ledger.ts says how sales are counted.
import { REPORT_TIME_FRAMES, type SalesSummary, TIME_CARD_GROUPINGS, TIP_CALCULATION_METHODS } from "@/records/reports";
import type { Call, Routes } from "../call";
import { settingsOf } from "../office/settings";
import { cashDrawers, cashFlow } from "../reports/cash";
import { discountSummary } from "../reports/discounts";
import { invoiceFilters, invoices } from "../reports/invoices";
import { laborVsSales } from "../reports/labor";
import { type Entry, PLATFORMS, platformOf, readLedger, salesFigures } from "../reports/ledger";
import { categorySales, giftCardSales, modifierSales, productOf, productSales } from "../reports/products";
import {
  byPeriod,
  customTypeTips,
  paymentMethods,
  platformSales,
  taxableSales,
  ticketTypeSales,
} from "../reports/sales";
import { chosenScope, companyLocations, oneOf, ownScope, passes, selection } from "../reports/scope";
import { ingredientSales, inventorySales } from "../reports/stock";
import { timeCards } from "../reports/timeCards";
import { exampleBreakOptions } from "../seed/staff";
import { exampleTags } from "../seed/tags";

/**
 * Differs from ownLedger in nothing but the scope. salesSummary calls readLedger by itself,
 * because it needs the scope a second time.
 */
const chosenLedger = (call: Call) => readLedger(chosenScope(call));
const ownLedger = (call: Call) => readLedger(ownScope(call));

/** Its devices show other columns, which list the refunds above the net sales. */
const isAudit = ({ office, location }: Call) => settingsOf(office, location.ID).REPORTING_MODE === "AUDIT";

/**
 * Handlers pick the scope, narrow the entries where the report allows it, and leave the counting
 * to the report's own function. Only product sales go through narrow; the other reports take no
 * notice of chosen platforms or tags.
 */
export const reportRoutes: Routes = {
  "POST report/salessummary": salesSummary,
  "POST report/paymentmethods": (call) => paymentMethods(chosenLedger(call)),
  "POST report/ordertypesales": (call) => ticketTypeSales(chosenLedger(call), isAudit(call)),
  "POST report/platformsales": (call) => platformSales(chosenLedger(call), isAudit(call)),
  "POST report/taxable": (call) => taxableSales(chosenLedger(call)),
  "POST report/discounts": (call) => discountSummary(call.office, ownLedger(call)),
  "POST report/custom": (call) => customTypeTips(ownLedger(call)),

  "GET tags": () => exampleTags.map(({ ID, NAME }) => ({ ID, NAME })),
  "GET report/productsales/options": () => PLATFORMS.map((PLATFORM) => ({ PLATFORM })),
  "POST report/productsales": (call) => productSales(call.office, narrow(call, chosenLedger(call)), isAudit(call)),
  "POST report/categorysales": (call) => categorySales(call.office, chosenLedger(call)),
  "POST report/modifiersales": (call) => modifierSales(chosenLedger(call)),
  "POST report/giftcards": (call) => giftCardSales(chosenLedger(call)),
  "POST report/ingredientsales": (call) => ingredientSales(ownScope(call)),
  "POST report/inventorysales": (call) => inventorySales(ownScope(call)),

  "GET team/break-option/company": () => exampleBreakOptions,
  "POST report/timesheets": (call) => {
    // The allowed ids come from the record tables, so a choice that is added there is allowed here
    // without another change.
    const method = oneOf(idsOf(TIP_CALCULATION_METHODS), call.body.TIP_CALCULATION_METHOD);
    return timeCards(chosenScope(call), method, oneOf(idsOf(TIME_CARD_GROUPINGS), call.body.GROUP_BY));
  },
  "POST report/laborvssales": (call) => laborVsSales(ownScope(call)),

  "POST report/cashdrawers": (call) => cashDrawers(ownScope(call)),
  "POST report/cashflow": (call) => cashFlow(ownScope(call)),

  "GET report/invoicing/filters": (call) => invoiceFilters(call.office, companyLocations(call)),
  "POST report/invoicing": (call) =>
    invoices(chosenScope(call), selection(call, "SELECTED_STATUSES_ARRAY"), selection(call, "SELECTED_CONTACTS_ARRAY")),
};

/**
 * Turns [{ id: "a" }, { id: "b" }] into ["a", "b"]. The type parameter hands the ids' own type on
 * to oneOf.
 */
const idsOf = <Id>(choices: readonly { id: Id }[]) => choices.map(({ id }) => id);

/**
 * Reads the ledger once and derives everything from the same entries, so the payment methods and
 * each time frame rest on the same sales. The answer has PAYMENT_METHODS and one key for each
 * frame that was asked for.
 */
function salesSummary(call: Call): SalesSummary {
  // EXCLUDE_THIRD_PARTY counts twice: its truth drops entries, its mere presence picks the layout.
  // Sent as false, it keeps every entry and still puts the refunds above the net sales.
  const { EXCLUDE_THIRD_PARTY, POPULATE_MISSING_DATES } = call.body;
  // Each frame later becomes a key of the summary, so it has to be one of the known values first.
  const frames = call.list("EXECUTE_REPORTS").map((frame) => oneOf(Object.values(REPORT_TIME_FRAMES), frame));
  const scope = chosenScope(call);
  // Filtered before anything is summed; otherwise the payment methods would include sales that the
  // frames leave out.
  const entries = readLedger(scope).filter((entry) => !EXCLUDE_THIRD_PARTY || platformOf(entry) !== "THIRD");
  // The screen lists the refunds above the net sales, the paper below what was collected. Only the screen sends this field.
  const isAboveNetSales = EXCLUDE_THIRD_PARTY !== undefined;
  const summary: SalesSummary = { PAYMENT_METHODS: paymentMethods(entries) };
  // A frame that is named twice is worked out once. An empty list leaves just the payment methods.
  for (const frame of new Set(frames)) {
    // Entries alone can't reveal a period without sales, so the scope goes along when such periods
    // are wanted too.
    const periods = byPeriod(entries, frame, POPULATE_MISSING_DATES ? scope : undefined);
    // Period and figures end up in one flat row.
    summary[frame] = periods.map(([period, own]) => ({ ...period, ...salesFigures(own, isAboveNetSales) }));
  }
  return summary;
}

/** To the platforms and the tags that the request has chosen. */
function narrow(call: Call, entries: Entry[]): Entry[] {
  // The list may hold null, which becomes undefined here instead of throwing.
  const platforms = selection<{ PLATFORM: string } | null>(call, "SELECTED_PLATFORMS_ARRAY").map(
    (one) => one?.PLATFORM,
  );
  const tags = selection<number>(call, "SELECTED_TAGS_ARRAY");
  // Joins the products of all chosen tags, so one matching tag is enough. With tags 1 and 2
  // chosen, holding products [10, 11] and [11, 12], the set is 10, 11 and 12. Without tags it is
  // empty, which is why the filter below looks at tags.length first.
  const tagged = new Set<unknown>(exampleTags.flatMap(({ ID, PRODUCTS }) => (tags.includes(ID) ? PRODUCTS : [])));
  // Platform and tag both have to fit.
  return entries.filter(
    (entry) => passes(platforms, platformOf(entry)) && (!tags.length || tagged.has(productOf(entry))),
  );
}
