/*
 * Defines which options a legacy printer has, with their texts, and picks them out of a record.
 * The lists separate what belongs to one printer from what should be equal on all, and the dialogs
 * draw their rows from the same lists that flagsOf reads. An option added to a list therefore
 * appears in the form and in the request together. A flag keeps its stored value, such as 1, and
 * becomes false only when it is null or missing.
 */
import type { LegacyPrinter } from "@/records/printers";

/**
 * The flag must be a field of the record, since it serves as the key in the form's values as well
 * as in the request.
 */
export type Option = readonly [flag: keyof LegacyPrinter, label: string, description: string];

/**
 * Label and description without a flag, so that they can be spread behind one. As const keeps the
 * pair's length, without which the spread wouldn't fit Option.
 */
export const SEPARATE_ITEMS = [
  "Print Ticket For Each Product",
  "When set up to print make tickets, this will print a unique ticket for each product.",
] as const;

/** What each printer has for itself. */
export const OWN_OPTIONS: Option[] = [
  [
    "PRINT_PLACED",
    "Print When Order is Placed",
    "This will print a ticket when an order is received or paid for at the POS.",
  ],
  [
    "MAKE_TICKET",
    "Default Print Make Tickets",
    "When enabled, all tickets printed from this device will be formatted as a make ticket for BOH prep.",
  ],
  ["PRINT_SEPARATE_ITEMS", ...SEPARATE_ITEMS],
  [
    "PRINT_SAVED_ORDERS",
    "Print Saved Orders",
    "When enabled, this will print a ticket when a new saved order is created at the POS. It will not print again when the order is paid.",
  ],
  ["CASH_DRAWER", "Cash Drawer", "When enabled, this indicates there is a cash drawer attached."],
  ["SHOW_TIP", "Show Tip", "When enabled, the tip will shown on receipts printed."],
  [
    "PRINT_PAYMENTS",
    "Show Payment Methods",
    "When enabled, the payment methods will show at the bottom of the receipt.",
  ],
  [
    "ONLY_PRINT_NEW",
    "Only Print New Items",
    "When enabled, saving the ticket will not reprint items that have already been printed.",
  ],
];

/**
 * Both global lists use this flag and label, but each adds a description of its own.
 */
const IGNORE_NAME = ["IGNORE_MODIFIER_NAME", "Make receipts ignore modifier name"] as const;
/**
 * This option and the next stand in both global lists, so their texts are written once.
 */
const NEW_LINES: Option = [
  "NEW_LINE_MODIFIERS",
  "Print each modifier on new line",
  "When enabled, each modifier on a product will print on a new line to help the kitchen clearly see all modifiers.",
];
const ALL_CATEGORIES: Option = [
  "PRINT_ALL_CATEGORIES",
  "Print all categories when category filter used",
  "When enabled, a ticket will print all products regardless of category but only if a category filtered for is on the ticket.",
];

/** What is meant to be the same on all printers. */
export const GLOBAL_OPTIONS: Option[] = [
  [
    ...IGNORE_NAME,
    "When enabled, modifier options will print by themselves without the name of the set in front of them",
  ],
  NEW_LINES,
  ALL_CATEGORIES,
  [
    "PRINT_SUGGESTED_TIPS",
    "Print suggested tip options on receipts.",
    "When enabled, a ticket will print suggested tip options if tipping on receipts is enabled.",
  ],
  [
    "GROUP_BY_CATEGORY",
    "Group line items by product category.",
    "When enabled, line items will be grouped by product categories.",
  ],
];

/** Those of them that a printer's editor shows, and that a new printer takes over. */
export const SHOWN_GLOBAL_OPTIONS: Option[] = [
  [...IGNORE_NAME, "Make receipts will ignore the modifier name."],
  NEW_LINES,
  ALL_CATEGORIES,
];

/** What a printer has for itself. The back office takes it only together. */
export const ownFieldsOf = (printer: LegacyPrinter): Partial<LegacyPrinter> => {
  // A missing target becomes null, so the field is present even when the printer takes orders from
  // any device.
  const { NAME, IP_ADDRESS, DEVICE_ID, TARGET_DEVICE_ID = null, DISABLED } = printer;
  const { PLATFORMS, MODIFIERS, TYPES, CATEGORIES } = printer;
  const filters = { PLATFORMS, MODIFIERS, TYPES, CATEGORIES };
  // The global options are left out on purpose of saving one printer: sending them would let a
  // single record drift from the others. The flags come from OWN_OPTIONS, so a new option there is
  // sent without a change here.
  return { NAME, IP_ADDRESS, DEVICE_ID, TARGET_DEVICE_ID, DISABLED, ...filters, ...flagsOf(printer, OWN_OPTIONS) };
};

/** A printer's flags as it has them; off without one. */
export const flagsOf = (printer: LegacyPrinter | null | undefined, options: Option[]): Partial<LegacyPrinter> =>
  Object.fromEntries(options.map(([flag]) => [flag, printer?.[flag] ?? false]));
