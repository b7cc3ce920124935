import { filtersOf, type LegacyPrinter, type ReceiptAssignment } from "@/records/printers";
import { getStore } from "@/running";
import { parseFilter, passesFilter } from "@/values/filter";
import { withLiveFilters } from "../printing/printerFilters";
import { idsOf, PLATFORM_FLAGS } from "./printOrders";

type Link = Pick<ReceiptAssignment, "TOGGLE">;

/**
 * Whether these templates print all that a legacy printer does. Each may print some of its products, but one that leaves out
 * some of its orders doesn't count.
 */
export function replaceLegacy(links: Link[], printer: LegacyPrinter): boolean {
  const state = getStore()!.getState();
  const { PLATFORMS, TYPES, TARGET_DEVICE_ID, CATEGORIES } = withLiveFilters(printer, state);
  const takesAll = (link: Link) => {
    const { types, devices } = idsOf(link);
    const { PLATFORMS: flags } = filtersOf(link);
    const missing = [...PLATFORM_FLAGS].filter(([, flag]) => !flags[flag]);
    return (
      !missing.some(([platform]) => passesFilter(parseFilter(PLATFORMS), platform)) &&
      isWithin(parseFilter(TYPES), types) &&
      isWithin(TARGET_DEVICE_ID ? [TARGET_DEVICE_ID] : [], devices)
    );
  };
  const filters = links.filter(takesAll).map(idsOf);
  const isPrinted = (CATEGORY_ID: number, ID: number) =>
    filters.some(({ categories, products }) => passesFilter(categories, CATEGORY_ID) && passesFilter(products, ID));
  const listed = printer.PRINT_ALL_CATEGORIES ? [] : parseFilter(CATEGORIES);
  const own = state.menu.products.filter(({ CATEGORY_ID }) => passesFilter(listed, CATEGORY_ID));
  return filters.length > 0 && own.every(({ CATEGORY_ID, ID }) => isPrinted(CATEGORY_ID, ID));
}

/** Whether all that passes a filter passes another one, too. */
const isWithin = (filter: unknown[], other: unknown[]) =>
  other.length === 0 || (filter.length > 0 && filter.every((id) => passesFilter(other, id)));
