/*
 * Turns an order into paper for the kitchen. `composeMakeTicket` first decides whether this
 * printer is concerned and with which lines, then hands over to one of two layouts: the whole
 * order on one ticket, or a small one for each unit. Both share the head, the title, the details
 * and the foot, and write onto a single slip. The printer's record steers nearly all of it:
 * categories, modifiers, grouping and line breaks.
 */
import { findCategories, productIdOf } from "@/pricing/menuProducts";
import { quantityOf } from "@/pricing/rollUp";
import { CUSTOM_PRODUCT_TYPE } from "@/records/lineTypes";
import { CUSTOMIZATION_TYPES, type Product } from "@/records/menu";
import type { LegacyPrinter } from "@/records/printers";
import type { LineItem, LineItemSelection, TicketRecord } from "@/records/tickets";
import { dayjs } from "@/values/dates";
import { parseFilter, passesFilter } from "@/values/filter";
import { getFormattedPhone } from "@/values/phone";
import { compareOnPaper, compareSequence } from "@/values/sequence";
import { sum } from "@/values/sum";
import { getItemCustomizations, NOTES_ID } from "./getItemCustomizations";
import { getItems, ofNewestBatch } from "./printerFilters";
import { Slip } from "./Slip";

const WIDE = { wide: true };
const TITLE = { wide: true, bold: true };

/**
 * The kitchen's copy of an order, without prices; null when this printer has nothing to print of it: what is sent again
 * may have brought it nothing new. Tables order again and again: of theirs only the latest lines are printed. Whoever
 * asks for a reprint gets them all.
 */
export function composeMakeTicket(
  ticket: TicketRecord,
  printer: LegacyPrinter,
  products: Product[],
  isReprint = false,
): Slip | null {
  // The filter "*" lets all categories through. Gift cards are dropped in either case, since there
  // is nothing to make.
  const list = (filter: string) => getItems(ticket, products, filter).filter(({ TYPE }) => TYPE !== "GIFT_CARD");
  const own = list(printer.CATEGORIES);
  // `own` decides whether the printer is due, `all` what it then prints. A printer with
  // `PRINT_ALL_CATEGORIES` shows the rest of the order too, but isn't set off by it.
  const all = printer.PRINT_ALL_CATEGORIES ? list("*") : own;
  const isOnlyNew = ticket.TICKET_TYPE_TYPE === "TABLE" || printer.ONLY_PRINT_NEW;
  // This is asked of each printer, not only of those with `ONLY_PRINT_NEW`. If a latte was sent
  // before and a croissant is added, the printer for drinks stays silent, while the one for food
  // prints.
  const isDue = isReprint || ofNewestBatch(own, ticket).length > 0;
  const lines = isOnlyNew && !isReprint ? ofNewestBatch(all, ticket) : all;
  if (!isDue || !lines.length) return null;
  return (printer.PRINT_SEPARATE_ITEMS ? composeUnits : composeOrder)(ticket, lines, printer, products);
}

/** All lines on one ticket. */
function composeOrder(ticket: TicketRecord, lines: LineItem[], printer: LegacyPrinter, products: Product[]): Slip {
  const { PLATFORM, TICKET_TYPE_NAME, DATE_SCHEDULED, NOTES, PHONE, DELIVERY } = ticket;
  const categoryOf = findCategories(products);
  // Lines without a known category get -1 and so stand before all groups with a positive number.
  // Lines of equal place keep their order, as the sort is stable.
  const place = (line: LineItem) => (printer.GROUP_BY_CATEGORY ? (categoryOf(line) ?? -1) : (line.SEQ ?? 0));
  const slip = new Slip();

  printHead(slip.feed(5), ticket);
  slip.print(KITCHEN_PLATFORM_LABELS[PLATFORM] ?? "", WIDE).print(TICKET_TYPE_NAME ?? "", TITLE);
  slip.print([DATE_SCHEDULED ? `Scheduled - ${formatTime(DATE_SCHEDULED)}` : "ASAP", ""], WIDE).rule();
  // The lines are copied before sorting, so that the caller's array keeps its order. `at` counts
  // in the printed order, which the check for the last line needs.
  for (const [at, line] of [...lines].sort((a, b) => place(a) - place(b)).entries()) {
    slip.print(titleOf(line, printer), TITLE);
    const hasModifiers = printDetails(slip, line, printer, products, compareOnPaper, WIDE);
    // Items without modifiers get a wider gap, so that short entries don't run together. After the
    // last one there is none.
    if (at < lines.length - 1) slip.feed(hasModifiers ? 1 : 2);
  }
  if (NOTES) slip.print([`Notes: ${NOTES}`, ""], WIDE);
  printFoot(slip.rule(), ticket);
  // The country code is cut off: "1 206-555-0100" becomes "206-555-0100".
  if (PHONE) slip.print([`Contact: ${getFormattedPhone(PHONE).replace(/^1 /, "")}`, ""], WIDE);
  if (DELIVERY) {
    const { LINE_ONE, LINE_TWO, CITY, STATE, ZIPCODE } = DELIVERY.ADDRESS;
    // A missing second line would leave a gap in the address, so empty parts are removed.
    const address = [LINE_ONE, LINE_TWO ?? "", `${CITY} ${STATE}, ${ZIPCODE}`].filter(Boolean);
    const estimate = DELIVERY.DATE_ESTIMATE ? formatTime(DELIVERY.DATE_ESTIMATE) : "";
    slip.print(["Delivery Estimate", estimate, "", "Delivery Address", ...address, ""], WIDE);
  }
  return slip.rule().feed(5).cut();
}

/** A small ticket for each unit, to go with the cup. */
function composeUnits(ticket: TicketRecord, lines: LineItem[], printer: LegacyPrinter, products: Product[]): Slip {
  const isMade = ({ TYPE }: LineItem) => TYPE === "PRODUCT" || TYPE === CUSTOM_PRODUCT_TYPE;
  // Counted over the whole ticket and not over this printer's lines, so that the total is the same
  // on each printer's papers. Fees, tips and the like are no units and don't count.
  const count = sum(ticket.ITEMS.filter(isMade).map(quantityOf));
  const units = [...lines]
    .sort((a, b) => (a.SEQ ?? 0) - (b.SEQ ?? 0))
    .flatMap((line) => Array.from({ length: quantityOf(line) }, () => ({ ...line, QUANTITY: 1 })));
  const slip = new Slip();
  // Each unit ends in its own cut, so one slip gives as many papers as there are units.
  for (const [at, unit] of units.entries()) {
    printHead(slip.feed(3), ticket);
    slip.print(getFormattedPhone(ticket.PHONE), WIDE).print([ticket.TICKET_TYPE_NAME ?? "", ""], TITLE);
    // `at` starts from 0, hence the + 1: the second of three units reads (2/3).
    slip.print(`${titleOf(unit, printer)} (${at + 1}/${count})`, TITLE);
    printDetails(slip, unit, printer, products, compareSequence);
    printFoot(slip.rule(), ticket);
    slip.feed(3).cut();
  }
  return slip;
}

function printHead(slip: Slip, { DATE_SCHEDULED, TICKET_NUMBER, NAME }: TicketRecord) {
  if (DATE_SCHEDULED) slip.print(["SCHEDULED TICKET", "", ""], { ...TITLE, tall: true, align: "center" });
  slip.print(`#${TICKET_NUMBER} ${NAME ?? ""}`, TITLE);
}

/**
 * The wanted time takes the place of the order's time if there is one.
 */
const printFoot = (slip: Slip, { TICKET_NUMBER, DATE_SCHEDULED, DATE_CREATED }: TicketRecord) =>
  slip.print([`#${TICKET_NUMBER} - ${formatTime(DATE_SCHEDULED ?? DATE_CREATED)}`, ""], WIDE);

const formatTime = (time: number) => dayjs(time).format("h:mma MM/DD/YY");

/** "2x Latte - Large" */
function titleOf(line: LineItem, printer: LegacyPrinter): string {
  // The size belongs in the title unless modifiers get their own lines; `describe` makes the same
  // distinction the other way round. The two have to change together, or the size would print
  // twice or not at all.
  const variant = !printer.NEW_LINE_MODIFIERS && getItemCustomizations(line).find(isVariant);
  return `${quantityOf(line)}x ${line.NAME}${variant ? ` - ${variant[0]?.OPTION_NAME}` : ""}`;
}

/** How it is prepared, and what was chosen. Says whether anything was. */
function printDetails(
  slip: Slip,
  line: LineItem,
  printer: LegacyPrinter,
  products: Product[],
  order: typeof compareSequence,
  look = {},
): boolean {
  // A line that isn't on the menu finds no product and simply has no instructions.
  const product = products.find(({ ID }) => ID === productIdOf(line));
  if (product?.INSTRUCTIONS) slip.print(product.INSTRUCTIONS.split("\n")); // the café's own
  // The groups come as a new array, so sorting in place doesn't touch the line. The comparison is
  // handed in because the two layouts order modifiers by different rules.
  const modifiers = getItemCustomizations(line)
    .sort(order)
    .flatMap((group) => describe(group, printer));
  if (modifiers.length) {
    // Either each text gets its own dash, or all are joined behind a single one.
    const lines = printer.NEW_LINE_MODIFIERS ? modifiers : [modifiers.join(", ")];
    slip.print(
      lines.map((line) => ` - ${line}`),
      { ...look, indent: 3 },
    );
  }
  // `composeOrder` sets the gap after the item by this. Instructions alone don't count.
  return modifiers.length > 0;
}

/** The texts of one modifier group. What the customer wrote passes every filter. */
function describe(group: LineItemSelection[], printer: LegacyPrinter): string[] {
  const { MODIFIER_ID = null, MODIFIER_NAME = "" } = group[0] ?? {};
  const filter = parseFilter(printer.MODIFIERS);
  if (isVariant(group) && !printer.NEW_LINE_MODIFIERS) return []; // stands in the title
  // Notes have an ID of their own that no printer's filter would list, so they are let through
  // before the filter is asked.
  if (MODIFIER_ID !== NOTES_ID && !passesFilter(filter, MODIFIER_ID)) return [];
  // The quantity shows from 2 upwards: "Vanilla (2)", but just "Caramel".
  const options = group.map(({ OPTION_NAME, QUANTITY }) => `${OPTION_NAME}${QUANTITY > 1 ? ` (${QUANTITY})` : ""}`);
  // On a shared line the options of a group form one text, "Vanilla (2),Caramel", so that the
  // group's name is put in front only once.
  const texts = printer.NEW_LINE_MODIFIERS ? options : [options.join(",")];
  // A weight belongs to no group.
  return printer.IGNORE_MODIFIER_NAME || !MODIFIER_NAME ? texts : texts.map((text) => `${MODIFIER_NAME}: ${text}`);
}

/**
 * The first selection speaks for its group, as all in it share one modifier.
 */
const isVariant = (group: LineItemSelection[]) => group[0]?.MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT;

/**
 * A platform that isn't listed here prints as an empty text.
 */
const KITCHEN_PLATFORM_LABELS: Record<string, string> = {
  MOBILE: "Mobile",
  POS: "Point of Sale",
  KIOSK: "Kiosk",
  WEB: "Web",
};
