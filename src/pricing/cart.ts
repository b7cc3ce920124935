import { CUSTOM_PRODUCT_TYPE, DELIVERY_FEE_TYPE, FEE_TYPE } from "@/records/lineTypes";
import type { LocationSettings } from "@/records/settings";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { copyRecord } from "./copyRecord";
import { calculateDiscounts } from "./discounts";
import { fullAmountOf, propagateCart } from "./rollUp";
import { calculateTaxes, hasInclusiveTaxRate, recalculateInclusiveTaxes } from "./taxes";

interface Cart {
  items: LineItem[];
  discounts: TicketDiscount[];
}

interface CartChange {
  items: LineItem[];
  discounts?: TicketDiscount[] | null;
  /** Lines to add; one with a known `ID` takes that line's place. */
  cartItem?: LineItem | LineItem[] | null;
  /** Takes the given lines out instead. */
  removeItem?: boolean;
  /** The location's: with `GIFT_CARD_DISCOUNTS` "1", ticket discounts reach gift cards too. */
  settings?: LocationSettings | null;
}

/**
 * Changes lines of a cart or ticket and prices it anew, from the full prices of its selections: taxes, the lines' own
 * discounts, the ticket's discounts. What it is given stays as it is; its result can be given to it again.
 *
 * Paid lines and paid discounts come back first and untouched, then products, fees, gift cards and the rest.
 */
export function updateCartItem({ items, discounts, cartItem, removeItem = false, settings }: CartChange): Cart {
  const pricesGiftCards = reachGiftCards(settings);
  const ticketDiscounts = copyRecord(discounts ?? []);
  const paidDiscounts = ticketDiscounts.filter((discount) => discount.DATE_PAYED);
  const openDiscounts = ticketDiscounts.filter((discount) => !discount.DATE_PAYED);
  const isDone = (line: LineItem) => openDiscounts.length === 0 && pricedAlone.has(line);

  const groups: Groups = { paid: [], product: [], fee: [], giftCard: [], other: [] };
  const prepare = (line: LineItem) => {
    if (isDone(line)) return line;
    const copy = copyRecord(line);
    const group = groupOf(copy);
    if (group === "product" || (group === "giftCard" && pricesGiftCards)) backfillItem(copy);
    return copy;
  };
  for (const line of items) groups[groupOf(line)].push(prepare(line));
  for (const line of [cartItem ?? []].flat()) handleCartItem(groups, prepare(line), removeItem);
  const lines = pricesGiftCards ? [...groups.product, ...groups.giftCard] : groups.product;
  if (openDiscounts.length > 0) priceLines(lines, openDiscounts);
  else {
    priceLines(lines.filter((line) => !isDone(line)));
    for (const line of lines) pricedAlone.add(process.env.NODE_ENV === "production" ? line : freeze(line));
  }

  return {
    items: [...groups.paid, ...lines, ...groups.fee, ...(pricesGiftCards ? [] : groups.giftCard), ...groups.other],
    discounts: [...paidDiscounts, ...openDiscounts],
  };
}

const reachGiftCards = (settings: CartChange["settings"]) => settings?.GIFT_CARD_DISCOUNTS === "1";

/** Those of the lines that discounts of the whole ticket are taken off. */
export const getDiscounted = (lines: LineItem[], settings: CartChange["settings"]): LineItem[] =>
  lines.filter((line) => groupOf(line) === "product" || (groupOf(line) === "giftCard" && reachGiftCards(settings)));

/**
 * Lines as they were priced without a ticket discount. Such a line depends on nothing but itself: to price it again, at
 * every tap and with a hundred others, would change nothing. So it is given back as it is, and nobody may
 * change it in place: outside a shipped build, that throws.
 */
const pricedAlone = new WeakSet<LineItem>();

function freeze<Value>(value: Value): Value {
  if (typeof value !== "object" || value === null || Object.isFrozen(value)) return value;
  for (const [key, part] of Object.entries(value)) if (key !== "product") freeze(part);
  return Object.freeze(value);
}

/** The ticket's discounts may reorder the lines and split some, in this list. */
function priceLines(lines: LineItem[], ticketDiscounts: TicketDiscount[] = []): void {
  calculateTaxes(lines.filter(hasInclusiveTaxRate));
  calculateDiscounts(lines, ticketDiscounts);
  recalculateInclusiveTaxes(lines.filter(hasInclusiveTaxRate));
  calculateTaxes(lines.filter((line) => !hasInclusiveTaxRate(line)));
  propagateCart(lines);
}

type Groups = Record<"paid" | "product" | "fee" | "giftCard" | "other", LineItem[]>;

function groupOf(line: LineItem): keyof Groups {
  if (line.DATE_PAYED) return "paid";
  switch (line.TYPE) {
    case "PRODUCT":
    case CUSTOM_PRODUCT_TYPE:
      return "product";
    case DELIVERY_FEE_TYPE:
    case FEE_TYPE:
      return "fee";
    case "GIFT_CARD":
      return "giftCard";
    default:
      return "other";
  }
}

/** Adds, replaces or removes a line. One that has been paid meanwhile stays as it was paid. */
function handleCartItem(groups: Groups, line: LineItem, removeItem: boolean): void {
  if (groups.paid.some(({ ID }) => ID === line.ID)) return;
  const group = groups[groupOf(line)];
  const index = group.findIndex(({ ID }) => ID === line.ID);
  if (index < 0) {
    if (!removeItem) group.push(line);
  } else if (removeItem) group.splice(index, 1);
  else group[index] = line;
}

/** Undoes what the last pricing wrote into a line: its selections have their full prices again. */
function backfillItem(line: LineItem): void {
  line.SELECTIONS ??= [];
  for (const selection of line.SELECTIONS) {
    selection.AMOUNT = fullAmountOf(selection);
    selection.AMOUNT_DISCOUNT = 0;
    selection.AMOUNT_TAX = 0;
    selection.TOTAL = selection.AMOUNT;
    selection.DISCOUNTS = [];
  }
  line.DISCOUNTS = line.DISCOUNTS?.filter((discount) => !discount.IS_TICKET_DISCOUNT) ?? [];
}
