import { findCategories } from "@/pricing/menuProducts";
import { CUSTOM_PRODUCT_TYPE, isDonation } from "@/records/lineTypes";
import { type Product, typesInUse } from "@/records/menu";
import type { LegacyPrinter } from "@/records/printers";
import { type LineItem, sentBatches, type TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { liveFilter, parseFilter, passesFilter, whileNamed } from "@/values/filter";
import { perObject } from "@/values/perObject";

/** The printer with its filters as they count now: see `whileNamed`. */
export const withLiveFilters = (printer: LegacyPrinter, { menu, shop }: RootState): LegacyPrinter => ({
  ...printer,
  TYPES: liveFilter(printer.TYPES, typesInUse(menu.orderTypes)),
  CATEGORIES: liveFilter(printer.CATEGORIES, menu.categories),
  MODIFIERS: liveFilter(printer.MODIFIERS, modifiersOf(menu.products)),
  TARGET_DEVICE_ID: whileNamed([printer.TARGET_DEVICE_ID], shop.devices)[0] ?? null,
});

/** Every modifier group of every product. A large menu has thousands: they are listed once. */
const modifiersOf = perObject((products: Product[]): { ID: number }[] =>
  products.flatMap(({ CUSTOMIZATIONS }) => CUSTOMIZATIONS ?? []),
);

/** Whether the printer takes the ticket at all. */
export function canPrinterTicket(printer: LegacyPrinter, ticket: TicketRecord, products: Product[]): boolean {
  return (
    !printer.DISABLED &&
    passesFilter(parseFilter(printer.PLATFORMS), ticket.PLATFORM) &&
    passesFilter(parseFilter(printer.TYPES), ticket.TICKET_TYPE_ID) &&
    (!printer.TARGET_DEVICE_ID || printer.TARGET_DEVICE_ID === ticket.DEVICE_ID) &&
    getItems(ticket, products, printer.CATEGORIES).length > 0
  );
}

/**
 * The lines of a ticket that stand for items, no tips or fees. With a filter only those of its categories, and all that
 * have none: custom items, gift cards, and products that this device's copy of the menu doesn't hold yet.
 */
export function getItems(ticket: TicketRecord, products: Product[], filter = "*"): LineItem[] {
  const categories = parseFilter(filter);
  const categoryOf = findCategories(products);
  return ticket.ITEMS.filter((line) => {
    if (line.TYPE === CUSTOM_PRODUCT_TYPE || line.TYPE === "GIFT_CARD") return true;
    const category = categoryOf(line);
    return line.TYPE === "PRODUCT" && (category === undefined || passesFilter(categories, category));
  });
}

/** Something that was sold: no tip, fee or discount. */
export const isItem = ({ TYPE }: LineItem): boolean => ["PRODUCT", "GIFT_CARD", CUSTOM_PRODUCT_TYPE].includes(TYPE);

/** What a customer's receipt lists: with their donation, the lines come to the subtotal. */
export const isOnReceipt = (line: LineItem): boolean => isItem(line) || isDonation(line);

/** Those of the lines that the kitchen got last, or that say nothing of when; all of a ticket that was never sent. */
export function ofNewestBatch(lines: LineItem[], ticket: TicketRecord): LineItem[] {
  const newest = sentBatches(ticket).at(-1);
  return newest ? lines.filter(({ BATCH_ID = newest.ID }) => BATCH_ID === newest.ID) : lines;
}
