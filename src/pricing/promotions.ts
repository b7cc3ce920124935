import type { AppliedPromotion } from "@/records/checkout";
import { type Cents, HOUR, MINUTE } from "@/records/common";
import { PROMOTION_TYPES, type Product, type Promotion } from "@/records/menu";
import type { LineItem, TicketDiscount, TicketRecord } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { fetchLineItemDiscount, fetchTicketDiscount } from "./lines";
import { findCategories, productIdOf } from "./menuProducts";
import { removeOpenDiscounts } from "./removeOpenDiscounts";
import { getTicketTotalWithoutTax } from "./totals";

const DAYS = ["SUN", "MON", "TUE", "WED", "THU", "FRI", "SAT"];

/** Whether it is on offer by the device's clock. A window leaves out its first minute, and ends at midnight. */
export function isPromotionScheduled({ RECURRING_ENTRIES }: Promotion, moment: Date): boolean {
  if (!RECURRING_ENTRIES?.length) return true;
  const time = moment.getHours() * HOUR + moment.getMinutes() * MINUTE;
  return RECURRING_ENTRIES.some(
    ({ DAY_OF_WEEK, START_TIME, DURATION_TIME }) =>
      DAY_OF_WEEK === DAYS[moment.getDay()] && START_TIME < time && time <= START_TIME + DURATION_TIME,
  );
}

// ----------------------------- putting it on a ticket: these change both lists in place; `updateCartItem` prices them

/** Lines are covered by either list of the promotion, and by their category only when they carry their `product`. */
export function attachPromotionDiscount(promotion: Promotion, lines: LineItem[], discounts: TicketDiscount[]): void {
  const { TICKET, PRODUCT, CATEGORY } = PROMOTION_TYPES;
  if (promotion.TYPE === TICKET) discounts.push(fetchTicketDiscount({ promotion }));
  if (promotion.TYPE !== PRODUCT && promotion.TYPE !== CATEGORY) return;

  const isCovered = (line: LineItem) =>
    promotion.PRODUCTS?.includes(productIdOf(line)) ||
    (line.product && promotion.CATEGORIES?.includes(line.product.CATEGORY_ID));
  const covered = lines.filter((line) => line.TYPE === "PRODUCT" && !line.DATE_PAYED && isCovered(line));
  for (const line of promotion.ONCE_PER_ORDER ? findBest(promotion, covered) : covered) {
    const DISCOUNTS = [...(line.DISCOUNTS ?? []), fetchLineItemDiscount({ promotion })];
    lines[lines.indexOf(line)] = { ...line, DISCOUNTS };
  }
}

/** The first line where it takes off most; none where it takes off nothing. */
function findBest({ DISCOUNT }: Promotion, lines: LineItem[]): LineItem[] {
  const cuts = lines.map(({ AMOUNT }) => fetchDiscount(DISCOUNT, AMOUNT).amount);
  const most = Math.max(0, ...cuts);
  return most > 0 ? [lines[cuts.indexOf(most)]!] : [];
}

/** Wherever its records lie: a ticket that was opened again knows its promotions by their ids alone. Paid ones stay. */
export function removePromotionDiscount({ ID }: { ID: number }, lines: LineItem[], discounts: TicketDiscount[]): void {
  const isIts = ({ PROMOTION_ID }: { PROMOTION_ID?: number | null }) => PROMOTION_ID === ID;
  removeOpenDiscounts(discounts, isIts);
  for (const [place, line] of lines.entries()) {
    if (line.DATE_PAYED || !line.DISCOUNTS?.some(isIts)) continue;
    lines[place] = { ...line, DISCOUNTS: line.DISCOUNTS.filter((discount) => !isIts(discount)) };
  }
}

/** How many records of this promotion lie on a ticket and its lines. */
export const countPromotionDiscounts = (id: number, lines: LineItem[], discounts: TicketDiscount[]): number =>
  [...discounts, ...lines.flatMap((line) => line.DISCOUNTS ?? [])].filter(({ PROMOTION_ID }) => PROMOTION_ID === id)
    .length;

/** An entry and its discounts come and go together. */
export const keepDiscounted = (entries: AppliedPromotion[], lines: LineItem[], discounts: TicketDiscount[]) =>
  entries.filter(({ ID }) => countPromotionDiscounts(ID, lines, discounts) > 0);

/** The entries of a ticket that the back office holds. */
export const toPromotionEntries = (usages: TicketRecord["PROMOTION_USAGES"]): AppliedPromotion[] =>
  (usages ?? []).map(({ PROMOTION_ID, COUPON_ID, CODE }) => ({ ID: PROMOTION_ID, COUPON_ID, CODE }));

// ----------------------------------------------------------------- what it would take off, for the list to choose from

interface DiscountEstimate {
  amount: Cents;
  /** The share of the tax that goes with it. */
  tax: Cents;
  total: Cents;
}

const NOTHING: DiscountEstimate = { amount: 0, tax: 0, total: 0 };

export function fetchPromotionDiscount(products: Product[], lines: LineItem[], promotion: Promotion): DiscountEstimate {
  if (promotion.PRODUCT_ID === null && promotion.CATEGORY_ID === null) {
    return fetchDiscount(promotion.DISCOUNT, fetchTicketAmount(lines));
  }
  return lines.reduce(
    (sum, line) => addDiscounts(sum, fetchItemDiscount(products, promotion, line) ?? NOTHING),
    NOTHING,
  );
}

/** Unit by unit; null for a line that the promotion doesn't count. */
function fetchItemDiscount(products: Product[], promotion: Promotion, line: LineItem): DiscountEstimate | null {
  if (!isValidItemPromotion(products, promotion, line)) return null;
  const { QUANTITY: units, AMOUNT, AMOUNT_TAX } = line;
  if (!units) return NOTHING;
  const unit = fetchDiscount(promotion.DISCOUNT, AMOUNT / units, AMOUNT_TAX / units);
  const amount = roundCents(unit.amount * units);
  return { amount, tax: unit.tax * units, total: amount + unit.tax * units };
}

/** Unlike attaching, this asks only the list that belongs to the promotion's type. */
function isValidItemPromotion(products: Product[], { TYPE, PRODUCTS, CATEGORIES }: Promotion, line: LineItem): boolean {
  if (TYPE === PROMOTION_TYPES.PRODUCT) return Boolean(PRODUCTS?.includes(productIdOf(line)));
  if (TYPE !== PROMOTION_TYPES.CATEGORY) return TYPE === PROMOTION_TYPES.TICKET;
  const category = findCategories(products)(line);
  return category !== undefined && Boolean(CATEGORIES?.includes(category));
}

function fetchDiscount({ FLAT_FEE, PERCENTAGE }: Promotion["DISCOUNT"], base: Cents, baseTax = 0): DiscountEstimate {
  const amount = Math.min(FLAT_FEE || roundCents((base * (PERCENTAGE || 0)) / 100), base);
  const tax = baseTax > 0 && base !== 0 ? roundCents((baseTax * amount) / base) : 0;
  return { amount, tax, total: amount + tax };
}

const addDiscounts = (a: DiscountEstimate, b: DiscountEstimate): DiscountEstimate => ({
  amount: a.amount + b.amount,
  tax: a.tax + b.tax,
  total: a.total + b.total,
});

const fetchTicketAmount = (lines: LineItem[]): Cents =>
  getTicketTotalWithoutTax(lines.filter(({ TYPE }) => TYPE !== "TIP"));
