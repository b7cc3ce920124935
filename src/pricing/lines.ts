import type { Cents } from "@/records/common";
import {
  CUSTOMIZATION_TYPES,
  type Customization,
  type CustomizationOption,
  DISCOUNT_TYPES,
  type Product,
  type Promotion,
  type RedeemRule,
  type TaxRate,
} from "@/records/menu";
import type { LineItem, LineItemDiscount, LineItemSelection, TicketDiscount } from "@/records/tickets";
import { randomId } from "@/values/ids";
import { roundCents } from "@/values/money";

// The builders only fill in fields. What a line costs is worked out by `updateCartItem`.

/** A product of the menu, or anything else with a name and a price. */
type Sold = Partial<Omit<Product, "ID">> & Pick<Product, "NAME" | "PRICE"> & { ID: number | null };

interface LineParts extends Partial<Omit<LineItem, "product">> {
  product?: Sold | null;
  /** The line's own discounts. */
  discounts?: LineItemDiscount[];
  /** Tax the product's own price; the selections carry their taxes already. */
  rates?: TaxRate[] | null;
  /** What the customer chose, without the "Price" selection. */
  selections?: LineItemSelection[];
  quantity?: number;
  notes?: string | null;
  excludeProduct?: boolean;
}

/** A new line of a product. Further fields are laid over it. */
export function fetchLineItem({
  product,
  discounts = [],
  rates,
  selections = [],
  quantity = 1,
  notes = null,
  excludeProduct = false,
  ...fields
}: LineParts): LineItem {
  const line: LineItem = {
    ID: randomId(),
    NAME: "Unnamed Project",
    TYPE: "UNKNOWN",
    OBJECT_ID: null,
    LOGO: null,
    QUANTITY: quantity,
    NOTES: notes,
    AMOUNT: 0,
    AMOUNT_TAX: 0,
    AMOUNT_DISCOUNT: 0,
    AMOUNT_REFUNDED: 0,
    TOTAL: 0,
    TAX_RATES: [],
    DISCOUNTS: [],
    SELECTIONS: selections,
  };
  if (product) {
    line.NAME = product.NAME;
    line.TYPE = "PRODUCT";
    line.OBJECT_ID = product.ID;
    line.LOGO = product.LOGO_LOW || product.LOGO || null;
    line.DISCOUNTS = discounts;
    if (!hasVariantPricing(line)) addAutomaticVariantSelection(line, product.PRICE, rates);
    if (!excludeProduct) line.product = product as Product;
  }
  return { ...line, ...fields };
}

interface GiftCardParts extends Partial<LineItem> {
  price: Cents;
  /** What is known of the card: its number, who gets it, when. */
  selections?: LineItemSelection[];
  discounts?: LineItemDiscount[];
  quantity?: number;
  notes?: string;
  logo?: string | null;
}

/** A gift card sold or reloaded. It is never taxed. */
export function fetchGiftCardLineItem({
  price,
  selections,
  discounts = [],
  quantity,
  notes = "",
  logo = null,
  ...fields
}: GiftCardParts): LineItem {
  const line = fetchLineItem({ selections, quantity, notes });
  if (!hasVariantPricing(line)) addAutomaticVariantSelection(line, price, []);
  return {
    ...line,
    NAME: "Gift Card",
    TYPE: "GIFT_CARD",
    LOGO: logo || "appicon.png",
    DISCOUNTS: discounts,
    AMOUNT: price,
    TOTAL: price,
    ...fields,
  };
}

/** A line that is no product: a tip, a fee, a donation. Further fields are laid over it. */
export const fetchCustomLineItem = (
  amount: Cents,
  name: string,
  type: string,
  fields: Partial<LineItem> = {},
): LineItem => ({
  ID: randomId(),
  OBJECT_ID: null,
  SELECTIONS: [],
  LOGO: null,
  NAME: name,
  TYPE: type,
  AMOUNT_DISCOUNT: 0,
  AMOUNT_REFUNDED: 0,
  AMOUNT_TAX: 0,
  AMOUNT: amount,
  TOTAL: amount,
  NOTES: "",
  QUANTITY: 1,
  ...fields,
});

export const fetchTipLineItem = (amount: Cents, name = "Tip"): LineItem => fetchCustomLineItem(amount, name, "TIP");

interface SelectionParts extends Partial<LineItemSelection> {
  /** What has been chosen so far: a variant among it scales the price. */
  selections?: LineItemSelection[];
  modifier?: (Pick<Customization, "NAME" | "TYPE" | "SEQ"> & { ID: number | null }) | null;
  option?: (Pick<CustomizationOption, "NAME" | "PRICE" | "MODIFIER"> & { ID: number | null }) | null;
  quantity?: number;
  rates?: TaxRate[] | null;
}

/** One chosen option. Further fields are laid over it. */
export function fetchLineItemSelection({
  selections = [],
  modifier = null,
  option = null,
  quantity,
  rates,
  ...fields
}: SelectionParts): LineItemSelection {
  const QUANTITY = quantity || 1;
  const scale = modifier && isScaledByVariant(modifier.TYPE) ? fetchModifierMultiplier(selections, modifier) : 1;
  const AMOUNT = option ? roundCents(option.PRICE * scale) * Math.max(QUANTITY, 1) : 0;
  return {
    MODIFIER_ID: modifier?.ID ?? null,
    MODIFIER_NAME: modifier?.NAME ?? null,
    MODIFIER_TYPE: modifier?.TYPE ?? null,
    OPTION_ID: option?.ID ?? null,
    OPTION_NAME: option?.NAME ?? null,
    MODIFIER: option ? option.MODIFIER : 1,
    QUANTITY,
    SEQ: modifier?.SEQ ?? 1,
    AMOUNT,
    AMOUNT_TAX: 0,
    AMOUNT_DISCOUNT: 0,
    TOTAL: AMOUNT,
    TAX_RATES: (rates ?? []).map((rate) => ({
      TAX_ID: rate.ID,
      LINE_ITEM_SELECTION_ID: null,
      AMOUNT_ADJUSTED: rate.IS_INCLUSIVE ? 0 : null,
      AMOUNT_TAX: rate.RATE,
      AMOUNT: 0,
    })),
    DISCOUNTS: [],
    ...fields,
  };
}

/** A variant multiplies the options of the groups that a customer chooses from, and not its own. */
export const isScaledByVariant = (groupType: number | null) =>
  groupType !== null &&
  groupType >= CUSTOMIZATION_TYPES.SINGLE_SELECT &&
  groupType <= CUSTOMIZATION_TYPES.MULTI_SELECT_FIXED;

/** What the chosen variant multiplies a group's prices by. */
export function fetchModifierMultiplier(selections: LineItemSelection[], group: Pick<Customization, "TYPE">): number {
  if (group.TYPE === CUSTOMIZATION_TYPES.VARIANT) return 1;
  return selections.find((selection) => selection.MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT)?.MODIFIER || 1;
}

/** Whether a selection carries the line's base price. */
export const isBasePrice = ({ MODIFIER_TYPE: type }: LineItemSelection): boolean =>
  type === CUSTOMIZATION_TYPES.VARIANT || type === CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT;

const hasVariantPricing = (line: Pick<LineItem, "SELECTIONS">): boolean => line.SELECTIONS?.some(isBasePrice) ?? false;

/** Adds the "Price" selection: the product's own price, on a line without a variant. */
function addAutomaticVariantSelection(line: LineItem, price: Cents, rates?: TaxRate[] | null): void {
  const selection = fetchLineItemSelection({
    modifier: { ID: null, NAME: "Price", TYPE: CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT, SEQ: 127 },
    option: { ID: null, NAME: "Price", PRICE: price },
    rates,
  });
  line.SELECTIONS = [...(line.SELECTIONS ?? []), selection]; // the caller's own list stays as it is
}

interface DiscountSource {
  /** A discount of the menu or of a product, or a typed one without `ID`. */
  discount?: { ID: number | null; TYPE: number | string; CONTENT: number } | null;
  promotion?: Pick<Promotion, "ID" | "DISCOUNT"> | null;
  redeemRule?: Pick<RedeemRule, "ID" | "NAME" | "IS_PERCENT" | "AMOUNT" | "MAX_VALUE"> | null;
}

/** A discount of one line, from the first source given. */
export function fetchLineItemDiscount({ discount, promotion, redeemRule }: DiscountSource): LineItemDiscount {
  const fields = { ...NEW_DISCOUNT, IS_TICKET_DISCOUNT: false };
  if (discount) return { ...fields, ...fromMenu(discount) };
  if (promotion) return { ...fields, ...fromPromotion(promotion) };
  if (!redeemRule) return fields;
  const { AMOUNT, IS_PERCENT } = redeemRule;
  return { ...fields, ...fromReward(redeemRule), ...(IS_PERCENT ? percent(AMOUNT) : flat(AMOUNT)) };
}

interface TicketDiscountSource extends DiscountSource {
  /** What an automatic discount is worth on this cart. */
  ruleDiscount?: { DISCOUNT_ID: number; NAME: string; AMOUNT: Cents } | null;
}

/** A discount on the whole ticket, from the first source given. A reward's `AMOUNT` is what it is worth, in cents. */
export function fetchTicketDiscount({
  discount,
  promotion,
  redeemRule,
  ruleDiscount,
}: TicketDiscountSource): TicketDiscount {
  const fields = { ...NEW_DISCOUNT, IS_TICKET_DISCOUNT: true, DATE_PAYED: null };
  if (discount && !isForOrders(discount.TYPE)) return { ...fields, DISCOUNT_ID: discount.ID };
  if (discount) return { ...fields, ...fromMenu(discount) };
  if (promotion) return { ...fields, ...fromPromotion(promotion) };
  if (redeemRule) return { ...fields, ...fromReward(redeemRule), ...flat(redeemRule.AMOUNT) };
  if (!ruleDiscount) return fields;
  const { DISCOUNT_ID, NAME, AMOUNT } = ruleDiscount;
  return { ...fields, DISCOUNT_ID, NAME, ...flat(AMOUNT), IS_TRIGGER: true };
}

const NEW_DISCOUNT = {
  DISCOUNT_ID: null,
  PROMOTION_ID: null,
  REDEEM_RULE_ID: null,
  PERCENT_AMOUNT: null,
  AMOUNT_ADJUSTED: 0,
  AMOUNT: 0,
  MAX_VALUE: null,
};

const flat = (AMOUNT: Cents) => ({ AMOUNT, PERCENT_AMOUNT: null });
const percent = (AMOUNT: number) => ({ AMOUNT, PERCENT_AMOUNT: AMOUNT });

/** What a discount's `CONTENT` is: cents with the `TYPE` 0 or 2, percent with 1 or 3. Presets may hold it as text. */
export const isPercentage = (TYPE: number | string): boolean => Number(TYPE) % 2 === 1;

/** Types 2 and 3 are for products: they take nothing off a whole ticket. */
const isForOrders = (TYPE: number | string): boolean => Number(TYPE) <= DISCOUNT_TYPES.ORDER_PERCENT;

const fromMenu = ({ ID, TYPE, CONTENT }: NonNullable<DiscountSource["discount"]>) => ({
  DISCOUNT_ID: ID,
  ...(isPercentage(TYPE) ? percent(CONTENT) : flat(CONTENT)),
});

function fromPromotion({ ID, DISCOUNT }: NonNullable<DiscountSource["promotion"]>) {
  const { FLAT_FEE, PERCENTAGE } = DISCOUNT;
  return { PROMOTION_ID: ID, ...(FLAT_FEE || !PERCENTAGE ? flat(FLAT_FEE || 0) : percent(PERCENTAGE)) };
}

const fromReward = ({ ID, NAME, MAX_VALUE }: NonNullable<DiscountSource["redeemRule"]>) => ({
  REDEEM_RULE_ID: ID,
  NAME,
  MAX_VALUE,
});
