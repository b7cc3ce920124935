import { quantityOf } from "@/pricing/rollUp";
import { CUSTOMIZATION_TYPES, type Product, typesInUse } from "@/records/menu";
import type { ItemLabelTexts, Labeler } from "@/records/printers";
import type { LineItem, LineItemSelection, TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import { dayjs } from "@/values/dates";
import { liveFilter, parseFilter, passesFilter } from "@/values/filter";
import { onOneLine } from "@/values/text";
import { getItemCustomizations } from "../printing/getItemCustomizations";
import { getItems, ofNewestBatch } from "../printing/printerFilters";
import { startDrawing } from "../printing/printJob";

/** Prints a label for every new cup of the ticket, on those of this device's label printers that want it. */
export async function printLabels(ticket: TicketRecord): Promise<void> {
  for (const { labeler, texts } of listLabels(ticket)) {
    startDrawing(labeler, { kind: "item label", texts }, `the labels of #${ticket.TICKET_NUMBER}`, ticket);
  }
}

export function listLabels(ticket: TicketRecord): { labeler: Labeler; texts: ItemLabelTexts }[] {
  const { label, shop, menu } = getStore()!.getState();
  return label.devices.flatMap((labeler) => {
    if (labeler.DEVICE_ID !== shop.device?.ID) return [];
    const TICKET_TYPES = liveFilter(labeler.TICKET_TYPES, typesInUse(menu.orderTypes));
    const CATEGORIES = liveFilter(labeler.CATEGORIES, menu.categories);
    const all = composeLabels({ ...labeler, TICKET_TYPES, CATEGORIES }, ticket, menu.products);
    return all.map((texts) => ({ labeler, texts }));
  });
}

const canPrinterLabel = ({ PRINT_PRODUCTS, TICKET_TYPES }: Labeler, ticket: TicketRecord) =>
  PRINT_PRODUCTS && passesFilter(parseFilter(TICKET_TYPES), ticket.TICKET_TYPE_ID);

/** One for each unit of the lines that pass the printer's filters. What was sent before has its labels, and still counts. */
export function composeLabels(labeler: Labeler, ticket: TicketRecord, products: Product[]): ItemLabelTexts[] {
  if (!canPrinterLabel(labeler, ticket)) return [];
  const lines = getItems(ticket, products, labeler.CATEGORIES);
  const added = new Set(ofNewestBatch(lines, ticket));
  const units = lines.flatMap((line) => Array<LineItem>(Math.ceil(quantityOf(line))).fill(line));
  const time = dayjs(ticket.DATE_SCHEDULED ?? ticket.DATE_CREATED).format("ddd MMMM Do h:mma");
  const compose = (line: LineItem, at: number): ItemLabelTexts => ({
    count: `Item (${at + 1} of ${units.length})`,
    customer: onOneLine(`${ticket.NAME ?? ""} (${ticket.TICKET_NUMBER})`),
    ...describe(line),
    order: `${ticket.TICKET_TYPE_NAME ?? ""} - ${time}`,
  });
  return units.flatMap((line, at) => (added.has(line) ? compose(line, at) : []));
}

function describe(line: LineItem): Pick<ItemLabelTexts, "item" | "options"> {
  const groups = getItemCustomizations(line);
  const variant = groups.find(isVariant)?.[0];
  const option = ({ OPTION_NAME, QUANTITY }: LineItemSelection) =>
    `${OPTION_NAME ?? ""}${QUANTITY > 1 ? ` (${QUANTITY})` : ""}`;
  return {
    item: onOneLine(
      `${line.QUANTITY > 1 ? `(x${line.QUANTITY}) ` : ""}${line.NAME}${variant ? ` - ${variant.OPTION_NAME}` : ""}`,
    ),
    options: groups
      .filter((group) => !isVariant(group))
      .sort((a, b) => placeOf(a) - placeOf(b))
      .map((group) => onOneLine(group.map(option).join(", "))),
  };
}

const isVariant = ([first]: LineItemSelection[]) => first?.MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT;

/** Groups without a place come after the others, and before the notes. */
const placeOf = ([first]: LineItemSelection[]) => first?.SEQ || Number.MAX_SAFE_INTEGER;
