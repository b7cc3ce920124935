import type { Cents } from "@/records/common";
import { CUSTOMIZATION_TYPES, type Customization, type CustomizationOption, type Product } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { fetchLineItemSelection, isBasePrice } from "./lines";
import { calculatePrice } from "./priceCalculator";
import { areOptionIngredientsAvailable } from "./stock";

const { VARIANT, MULTI_SELECT_FIXED, DISCOUNT } = CUSTOMIZATION_TYPES;

/** What a product starts with when its dialog opens, or when it is sold at one tap: its defaults that are in stock. */
export function fetchDefaultProductSelections(product: Product): LineItemSelection[] {
  const selections: LineItemSelection[] = [];
  // Variants first: they scale the prices of the other groups.
  for (const group of [...(product.CUSTOMIZATIONS ?? [])].sort((a, b) => b.TYPE - a.TYPE)) {
    const named = (product.DEFAULTS ?? []).filter((entry) => entry.CUSTOMIZATION_ID === group.ID);
    for (const id of named.length > 0 ? named.map((entry) => entry.OPTION_ID) : [group.DEFAULT_OPTION]) {
      const option = group.OPTIONS.find((known) => known.ID === id);
      if (!option || areOptionIngredientsAvailable(product, option, group, selections)) continue;
      selections.push(fetchLineItemSelection({ selections, rates: product.TAX_RATES, modifier: group, option }));
    }
  }
  return selections;
}

/**
 * The price before tax that a product is shown with. A variant scales its options twice here, so with one a cart may
 * charge less: take what is charged from a line that `updateCartItem` has priced.
 */
export function fetchProductAmount(product: Product, selections: LineItemSelection[], quantity?: number | null): Cents {
  const variant = selections.find(isBasePrice);
  const scale = variant?.MODIFIER || 1;
  const fixedGroups = new Set<number | undefined>();
  let amount = calculatePrice(product, variant?.AMOUNT ?? (cheapestVariant(product) || product.PRICE)).amount;
  for (const selection of selections) {
    if (isBasePrice(selection)) continue;
    if (selection.MODIFIER_TYPE === MULTI_SELECT_FIXED) {
      if (fixedGroups.has(selection.ID)) continue;
      fixedGroups.add(selection.ID);
    }
    const price = selection.AMOUNT_TAX === null ? calculatePrice(product, selection.AMOUNT).amount : selection.AMOUNT;
    amount += selection.MODIFIER_TYPE === DISCOUNT ? price : roundCents(price * scale);
  }
  return amount * (quantity ?? 1);
}

/** "From $4.50": the product with the cheapest options that it can be sold with. */
export function fetchMinimumProductPrice(product: Product): Cents {
  const picks: { group: Customization; selection: LineItemSelection }[] = [];
  for (const group of product.CUSTOMIZATIONS ?? []) {
    const options = cheapestFirst(group.OPTIONS);
    for (let pick = 0; pick < neededOptions(group); pick++) {
      const selection = fetchLineItemSelection({
        selections: picks.map((known) => known.selection),
        rates: product.TAX_RATES,
        modifier: group,
        option: options[pick],
      });
      picks.push({ group, selection });
    }
  }
  const chosen = new Set(picks.map(({ selection }) => selection.OPTION_ID));
  const counted = picks.filter(
    ({ group }) => !group.DEPENDENCIES?.length || group.DEPENDENCIES.some((entry) => chosen.has(entry.OPTION_ID)),
  );
  return fetchProductAmount(
    product,
    counted.map(({ selection }) => selection),
  );
}

/** Whether a size has to be chosen: it holds the price, and the product's own is never charged. */
export const hasSizes = ({ CUSTOMIZATIONS }: Pick<Product, "CUSTOMIZATIONS">): boolean =>
  (CUSTOMIZATIONS ?? []).some(({ TYPE, REQUIRED, OPTIONS }) => TYPE === VARIANT && REQUIRED && OPTIONS.length > 0);

/** The price of the cheapest variant; 0 without one. */
function cheapestVariant(product: Product): Cents {
  const group = product.CUSTOMIZATIONS?.find(({ TYPE }) => TYPE === VARIANT);
  return cheapestFirst(group?.OPTIONS ?? [])[0]?.PRICE ?? 0;
}

/** Of two options with one price, the later comes first. */
const cheapestFirst = (options: CustomizationOption[]) => [...options].reverse().sort((a, b) => a.PRICE - b.PRICE);

function neededOptions(group: Customization): number {
  if (group.TYPE === VARIANT) return 1;
  return group.MIN_SELECTIONS > 0 ? group.MIN_SELECTIONS : Number(Boolean(group.REQUIRED));
}
