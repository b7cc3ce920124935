import { CUSTOMIZATION_TYPES, type Customization, type CustomizationOption, type Product } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { fetchLineItemSelection, fetchModifierMultiplier, isScaledByVariant } from "./lines";
import { areOptionIngredientsAvailable } from "./stock";

const { SINGLE_SELECT, QUANTITY, MULTI_SELECT_QUANTITY, MULTI_SELECT_FIXED, VARIANT } = CUSTOMIZATION_TYPES;

/**
 * A tap on an option, or a move of its counter to `quantity`: changes the list in place, by the rules of the group's
 * type, and returns it. The list's records stay as they are; they may belong to the cart.
 *
 * `warn` is told when the option is short of stock (a system alert on a register). The tap goes on all the same.
 */
export function selectModifierOption(
  product: Product | null | undefined,
  group: Customization,
  selections: LineItemSelection[],
  option: CustomizationOption,
  quantity = 1,
  warn?: (title: string) => void,
): LineItemSelection[] {
  const shortage = areOptionIngredientsAvailable(product, option, group, selections, quantity);
  if (shortage) warn?.(`${shortage} Are you sure you want to select it?`);

  const candidate = fetchLineItemSelection({
    selections,
    rates: product?.TAX_RATES,
    modifier: group,
    quantity,
    option,
  });
  const inGroup = (selection: LineItemSelection) => selection.MODIFIER_ID === group.ID;
  const first = selections.findIndex(inGroup);
  if (first >= 0 && group.TYPE === MULTI_SELECT_FIXED) Object.assign(candidate, { AMOUNT: 0, TOTAL: 0 });

  const held = selections.findIndex((selection) => inGroup(selection) && selection.OPTION_ID === option.ID);
  if (held < 0) {
    const holdsOne = group.TYPE === SINGLE_SELECT || group.TYPE === QUANTITY || group.TYPE === VARIANT;
    if (holdsOne && first >= 0) selections.splice(first, 1);
    if (group.MAX_SELECTIONS > 0 && selections.filter(inGroup).length === group.MAX_SELECTIONS) return selections;
    selections.push(candidate);
  } else if (group.TYPE !== VARIANT) {
    const [removed] = selections.splice(held, 1);
    const isCounted = group.TYPE === QUANTITY || group.TYPE === MULTI_SELECT_QUANTITY;
    if (isCounted && removed!.QUANTITY !== quantity) selections.push(candidate);
    if (group.TYPE === MULTI_SELECT_FIXED && carriesPrice(removed!)) passPriceOn(selections, group, option);
  }

  if (group.TYPE === VARIANT && product) repriceForVariant(product, selections, option);
  return selections;
}

/** A new variant scales the options of the other groups; those that it leaves short of stock go. */
function repriceForVariant(product: Product, selections: LineItemSelection[], variant: CustomizationOption): void {
  const groups = product.CUSTOMIZATIONS ?? [];
  const options = groups.flatMap((group) => group.OPTIONS);
  const bearersGone: [Customization, CustomizationOption][] = [];
  for (let index = 0; index < selections.length; index++) {
    const selection = selections[index]!;
    const option = options.find(({ ID }) => ID === selection.OPTION_ID);
    const group = groups.find(({ ID }) => ID === selection.MODIFIER_ID);
    if (!option || !group) continue;
    const isFree = group.TYPE === MULTI_SELECT_FIXED && !carriesPrice(selection);
    if (option.ID !== variant.ID && areOptionIngredientsAvailable(product, option, group, selections)) {
      selections.splice(index--, 1);
      if (group.TYPE === MULTI_SELECT_FIXED && !isFree) bearersGone.push([group, option]);
    } else if (isScaledByVariant(selection.MODIFIER_TYPE) && !isFree) {
      const { QUANTITY: quantity } = selection;
      selections[index] = fetchLineItemSelection({
        selections,
        rates: product.TAX_RATES,
        modifier: group,
        option,
        quantity,
      });
    }
  }
  for (const [group, option] of bearersGone) passPriceOn(selections, group, option);
}

/** In a group with one price for all, one selection bears it. On an edited line a discount may have taken it to 0. */
const carriesPrice = (selection: LineItemSelection) => selection.AMOUNT + (selection.AMOUNT_DISCOUNT ?? 0) !== 0;

/** The bearer is gone: the next one of its group bears the price. */
function passPriceOn(selections: LineItemSelection[], group: Customization, option: CustomizationOption): void {
  const next = selections.findIndex((selection) => selection.MODIFIER_ID === group.ID);
  if (next < 0) return;
  const AMOUNT = roundCents(option.PRICE * fetchModifierMultiplier(selections, group));
  selections[next] = { ...selections[next]!, AMOUNT, TOTAL: AMOUNT, AMOUNT_DISCOUNT: 0 };
}
