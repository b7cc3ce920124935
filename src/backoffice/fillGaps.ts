// A back office may send null where a list of a record is empty, and no text where nobody has typed its name. Every
// screen reads both without asking, so what arrives is filled here, once.

/** `ITEMS` isn't among them: news of a ticket may come without its lines, which then stay as they are. */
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
  ...["cards", "roles", "breakOptions", "cashDrawers", "payins", "TICKS", "LINES"],
]);

/** A delivery zone's corners have a name that is a number elsewhere. */
const isList = (name: string, record: object) => LISTS.has(name) || (name === "POINTS" && "MIN_ORDER" in record);

/** Names that are searched, sorted and read, each with what only those records have that need one. */
const NAMES: Record<string, string[]> = {
  NAME: ["SEQ", "CUSTOMIZATION_ID", "OBJECT_ID", "PIN", "COLOR"],
  FULL_NAME: ["PIN", "ROLE_ID", "PAY_TOTALS"],
  ROLE_NAME: ["ROLE_ID"],
  EMPLOYEE_NAME: ["STORE_BANK_ID"],
};

/** In a plain loop: of many thousand gift cards most have no name, and need none. */
function needsName(name: string, record: Record<string, unknown>) {
  const marks = NAMES[name];
  if (marks) for (const mark of marks) if (record[mark] !== undefined) return true;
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
      if (value === null && isList(name, record)) record[name] = [];
      else if (needsName(name, record)) record[name] = "Unnamed";
    } else if (typeof value === "object") fillGaps(value);
  }
  return data;
}
