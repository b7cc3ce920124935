import { systemAlert } from "@/platform/alert";
import { updateCartItem } from "@/pricing/cart";
import { fetchLineItem, isBasePrice } from "@/pricing/lines";
import { fetchDefaultProductSelections, hasSizes } from "@/pricing/products";
import { fullAmountOf } from "@/pricing/rollUp";
import { selectModifierOption } from "@/pricing/selections";
import type { Cents } from "@/records/common";
import { CUSTOMIZATION_TYPES, ITEM_WEIGHT_MODIFIER_TYPE, type Product, type TaxRate } from "@/records/menu";
import type { LineItem, LineItemDiscount, LineItemSelection } from "@/records/tickets";
import { decimalToDollars, roundCents, toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { removeNoneDependencies } from "./groupChecks";

/** A line in the making, as the product dialogs hold it. */
export interface LineDraft {
  product: Product;
  /** The line of the cart that is being changed; null for a new one. */
  payload: LineItem | null;
  /** In dollars, as typed. Only a product with a variable price is sold at it. */
  price: string;
  notes: string;
  quantity: number;
  customizations: LineItemSelection[];
  /** The line's own discounts. */
  productDiscounts: LineItemDiscount[];
}

/** One of a product, as it comes. */
export const draftProduct = (product: Product): LineDraft => ({
  product,
  payload: null,
  price: toDollars(product.PRICE, true),
  notes: "",
  quantity: 1,
  customizations: fetchDefaultProductSelections(product),
  productDiscounts: [],
});

/** Chooses what a selection of an earlier sale names, unless that is chosen already or gone. */
export function autoSelect(draft: LineDraft, { MODIFIER_ID, OPTION_ID, QUANTITY }: LineItemSelection): LineDraft {
  const { product, customizations } = draft;
  const group = product.CUSTOMIZATIONS.find(({ ID }) => ID === MODIFIER_ID);
  const option = group?.OPTIONS.find(({ ID }) => ID === OPTION_ID);
  const quantity = QUANTITY || 1;
  const isChosen = customizations.some(
    (held) => held.MODIFIER_ID === MODIFIER_ID && held.OPTION_ID === OPTION_ID && held.QUANTITY === quantity,
  );
  if (!group || !option || isChosen) return draft;
  const chosen = selectModifierOption(product, group, [...customizations], option, quantity, systemAlert);
  return { ...draft, customizations: chosen };
}

/** Stands for a product that isn't on the menu. */
export type Missing = Pick<Product, "NAME" | "CUSTOMIZATIONS"> & { ID?: undefined };

/** A line of the cart, to change it. */
export function draftLine(product: Product | Missing, line: LineItem): LineDraft {
  const basePrice = roundCents(
    line.SELECTIONS.filter(isBasePrice).reduce((sum, selection) => sum + fullAmountOf(selection), 0),
  );
  return {
    product: product.ID === undefined ? rebuildProduct(product, line, basePrice) : product,
    payload: line,
    price: toDollars(basePrice, true),
    notes: line.NOTES ?? "",
    quantity: line.QUANTITY,
    customizations: line.SELECTIONS,
    productDiscounts: line.DISCOUNTS?.filter((discount) => !discount.IS_TICKET_DISCOUNT) ?? [],
  };
}

const isGone = ({ ID }: Product) => ID === 0;

/** What can be sold on of a product that has left the menu: its line still knows the price and the taxes. */
const rebuildProduct = ({ NAME }: Missing, line: LineItem, PRICE: Cents): Product => ({
  ID: 0,
  NAME,
  PRICE,
  CATEGORY_ID: 0,
  SEQ: 0,
  POS_ENABLED: 0,
  CUSTOMIZATIONS: [],
  TAX_RATES: line.product?.TAX_RATES ?? rebuildTaxRates(line),
});

const rebuildTaxRates = ({ SELECTIONS }: LineItem): TaxRate[] =>
  (SELECTIONS.find(isBasePrice)?.TAX_RATES ?? []).map((rate) => ({
    ID: rate.TAX_ID ?? 0,
    NAME: "",
    RATE: rate.AMOUNT_TAX,
    IS_INCLUSIVE: rate.AMOUNT_ADJUSTED == null ? 0 : 1,
    IS_DEFAULT: 0,
  }));

/** The line for the cart, in the place of the one that is being changed. */
export function buildLine(draft: LineDraft): LineItem {
  const { product, payload, notes, customizations } = draft;
  const line = makeLine(draft, removeNoneDependencies(product, customizations), priceOf(draft));
  if (!payload) return { ...line, NOTES: notes };
  const { ID, NAME, OBJECT_ID, LOGO } = payload;
  return { ...line, NOTES: notes, ID, ...(isGone(product) && { NAME, OBJECT_ID, LOGO, product: payload.product }) };
}

export const isWeight = ({ MODIFIER_TYPE }: LineItemSelection): boolean => MODIFIER_TYPE === ITEM_WEIGHT_MODIFIER_TYPE;

/** What the price depends on. */
type Priced = Pick<LineDraft, "product" | "price" | "quantity" | "customizations" | "productDiscounts">;

/**
 * What the line will cost, before tax and the ticket's discounts. While a size has still to be chosen, it counts only
 * what comes on top of it.
 */
export function fetchPrice(draft: Priced): Cents {
  const { product, customizations } = draft;
  const lacksVariant = !product.VARIABLE && !customizations.some(isVariant) && hasSizes(product);
  const cartItem = makeLine(draft, customizations, lacksVariant ? 0 : priceOf(draft));
  const { AMOUNT, AMOUNT_DISCOUNT, DISCOUNTS = [] } = updateCartItem({ items: [], cartItem }).items[0]!;
  return AMOUNT + AMOUNT_DISCOUNT - sumOf(DISCOUNTS, (discount) => discount.AMOUNT_ADJUSTED);
}

const priceOf = ({ product, price }: Priced): Cents => (product.VARIABLE ? decimalToDollars(price) : product.PRICE);

const makeLine = ({ product, quantity, productDiscounts }: Priced, held: LineItemSelection[], PRICE: Cents) =>
  fetchLineItem({
    product: PRICE === product.PRICE ? product : { ...product, PRICE },
    discounts: productDiscounts,
    rates: product.TAX_RATES,
    selections: held.filter(({ MODIFIER_TYPE }) => MODIFIER_TYPE !== CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT),
    quantity,
  });

const isVariant = ({ MODIFIER_TYPE }: LineItemSelection) => MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT;
