// A back office may send null where a list of a record is empty, and no text where nobody has typed its name. Every
// screen reads both without asking, so what arrives is filled here, once.

/** A ticket's `ITEMS` aren't among them: its news may come without its lines, which then stay as they are. */
const LISTS = new Set([
  // The menu
  ...["CUSTOMIZATIONS", "OPTIONS", "DEPENDENCIES", "DEFAULTS", "PRODUCT_DISCOUNTS", "TAX_RATES", "RECIPES"],
  ...["INGREDIENTS", "PRODUCTS", "CATEGORIES", "TICKET_TYPES", "RECURRING_ENTRIES", "PROMPT_OPTIONS"],
  ...["TICKET_TYPE_TOGGLES", "DEVICES", "MODIFIERS", "CONVERSIONS", "VENDOR_ITEMS", "CHILDREN"],
  // Tickets
  ...["SELECTIONS", "DISCOUNTS", "BATCHES", "PROMPT_RESPONSES", "PROMOTION_USAGES", "REDEEM_RULES"],
  ...["PAYMENTS", "REFUNDS", "TRANSACTIONS", "ACTIONS", "EARNS", "REDEEMS"],
  // People
  ...["ORDERS", "ADDRESSES", "CARDS", "GIFTS", "GIFT_CARDS", "SUBSCRIPTIONS", "COMPANY_LISTS", "LOGS"],
  ...["TICKETS", "INVOICES", "MEMBERS", "EMPLOYEE_ROLES", "PERMISSIONS", "LOCATIONS", "ROLES", "BREAKS", "PAYINS"],
  ...["cards", "roles", "breakOptions", "cashDrawers", "payins", "TICKS", "LINES", "PROMPTS", "TIMESHEETS"],
  ...["PAY_RATES"],
  // Reports
  ...["BREAKDOWN", "breakdown", "LOG", "LINE_ITEM_RECORDS", "ORDER_TYPE_RECORDS", "DEVICE_SALES_RECORDS"],
  ...["TALLIES", "EMPLOYEE_TIMESHEET_BREAKDOWN", "TOTALS_BY_TYPE", "invoices", "storeBanks", "transactions"],
  // What a reply brings several of
  ...["data", "products", "categories", "discounts", "ruleDiscounts", "orderTypes", "otherPayments", "serviceFees"],
  ...["devices", "taxRates", "redeemRules", "promotions", "autoGratuityRules", "supportTexts", "giftCardImages"],
  ...["textCampaigns", "buttons", "consumptions", "expires", "rules", "deliveryGroups", "deliveryZones"],
  ...["deliveryRuns", "billings", "tabs", "dailyTabs", "tabPayoffs", "timesheets", "breaks", "tipBuckets"],
  ...["employees", "shifts", "printers", "receipts", "drawers", "labels", "ingredients", "ingredientUnits"],
  ...["stockUnits", "locations", "addresses", "statuses", "contacts", "items", "tickets", "percentages"],
  ...["fixed_amounts"],
]);

/** Names that stand for a list in some records alone, each with what only those have. */
const SOME_LISTS: Marks = { ITEMS: ["AMOUNT_REFUNDED", "REQUIRE_PIN", "PO_NUMBER"], POINTS: ["MIN_ORDER"] };

/** Names that are searched, sorted and read, each with what only those records have that need one. */
const NAMES: Marks = {
  NAME: ["SEQ", "CUSTOMIZATION_ID", "OBJECT_ID", "PIN", "COLOR"],
  FULL_NAME: ["PIN", "ROLE_ID", "PAY_TOTALS"],
  ROLE_NAME: ["ROLE_ID"], // not where that is null: a time card may have no role
  EMPLOYEE_NAME: ["STORE_BANK_ID"],
};

type Marks = Record<string, string[]>;

/** In a plain loop: of many thousand gift cards most have no name, and need none. */
function isAmong(marks: Marks, name: string, record: Record<string, unknown>) {
  if (marks[name]) for (const mark of marks[name]) if (record[mark] !== undefined) return true;
  return false;
}

/** What a request for `Data` brings. Where that is a list, the compiler asks for `listOf`. */
export type Answer<Data> = Data extends readonly unknown[] ? Data | null : Data;

/** A whole reply that is a list. In the place of a record, null says that there is none: so this is for its caller to say. */
export const listOf = async <Item>(answer: Promise<Item[] | null>): Promise<Item[]> => (await answer) ?? [];

/** Fills what has just been read, in place: nobody else has it yet. */
export function fillGaps<Data>(data: Data): Data {
  if (Array.isArray(data)) {
    for (const entry of data) if (typeof entry === "object") fillGaps(entry);
    return data;
  }
  if (typeof data !== "object" || data === null) return data;
  const record = data as Record<string, unknown>;
  // These lists may lack altogether. News of a part of their record doesn't have the field that it always has.
  if ("OBJECT_ID" in record) record.SELECTIONS ??= [];
  if ("AMOUNT_PAYED" in record) record.PAYMENTS ??= [];
  for (const name in record) {
    const value = record[name];
    if (value === null || value === "") {
      if (value === null && (LISTS.has(name) || isAmong(SOME_LISTS, name, record))) record[name] = [];
      else if (name === "ROLE_NAME" && !record.ROLE_ID) record[name] = "";
      else if (isAmong(NAMES, name, record)) record[name] = "Unnamed";
    } else if (typeof value === "object") fillGaps(value);
  }
  return data;
}
