// A back office may send null where a list of a record is empty, or where nobody has typed its name. Every screen reads
// both without asking, so what arrives is filled here, once.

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
  ...["TICKETS", "INVOICES", "MEMBERS", "EMPLOYEE_ROLES", "PERMISSIONS", "BREAKS", "PAYINS"],
]);

/**
 * What only records have that are searched, sorted and cooked by their name: products, their categories, groups and
 * options, lines, employees.
 */
const NAMED = ["SEQ", "CUSTOMIZATION_ID", "OBJECT_ID", "PIN"];

/** Fills what has just been read, in place: nobody else has it yet. */
export function fillGaps<Data>(data: Data): Data {
  if (typeof data !== "object" || data === null) return data;
  const record = data as Record<string, unknown>;
  for (const name in record) {
    const value = record[name];
    if (typeof value === "object" && value !== null) fillGaps(value);
    else if (value === null && LISTS.has(name)) record[name] = [];
    else if (value === null && (name === "NAME" || name === "FULL_NAME") && NAMED.some((mark) => mark in record)) {
      record[name] = "Unnamed";
    }
  }
  return data;
}
