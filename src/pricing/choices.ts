// What people have chosen, for a line or for the whole ticket, whatever pricing has made of it.
import { CUSTOM_PRODUCT_TYPE } from "@/records/lineTypes";
import type { LineItem, LineItemSelection, TicketDiscount } from "@/records/tickets";
import { fullAmountOf } from "./rollUp";

/**
 * Whether a cashier has chosen the same for both lines, whatever that costs in the end and whether it is paid. The tax is
 * a choice where it can be switched off: for a custom item.
 */
export const hasSameChoices = (a: LineItem, b: LineItem) => a === b || choicesOf(a) === choicesOf(b);

/** Whether the kitchen has nothing more to make for a line than for the one it was made from. */
export const isMadeWith = (line: LineItem, from: LineItem) =>
  line.QUANTITY <= from.QUANTITY && recipeOf(line) === recipeOf(from);

/** What a cashier has chosen for a line. Pricing changes none of it, but for the order of its parts. */
function choicesOf({ TYPE, NAME, QUANTITY, NOTES, AMOUNT, SELECTIONS, DISCOUNTS }: LineItem): string {
  const isUntaxed = TYPE === CUSTOM_PRODUCT_TYPE && !SELECTIONS?.some(({ TAX_RATES }) => TAX_RATES?.length);
  const options = (SELECTIONS ?? []).map((one) => `${optionOf(one)} ${fullAmountOf(one)}`);
  const discounts = (DISCOUNTS ?? [])
    .filter(({ IS_TICKET_DISCOUNT }) => !IS_TICKET_DISCOUNT)
    .map((one) => `${one.DISCOUNT_ID || ""} ${one.PERCENT_AMOUNT == null ? one.AMOUNT : `${one.PERCENT_AMOUNT}%`}`);
  const chosen = options.length ? options.sort() : AMOUNT;
  return JSON.stringify([NAME, QUANTITY, NOTES || "", chosen, discounts.sort(), isUntaxed]);
}

/** What the kitchen makes of one. */
const recipeOf = ({ NAME, NOTES, SELECTIONS }: LineItem) =>
  JSON.stringify([NAME, NOTES || "", (SELECTIONS ?? []).map(optionOf).sort()]);

/** Two groups can have an option of the same name: "No: Onion", "Light: Onion". */
const optionOf = ({ MODIFIER_NAME, OPTION_NAME, QUANTITY }: LineItemSelection) =>
  `${MODIFIER_NAME || ""}: ${OPTION_NAME} ${QUANTITY}`;

// --------------------------------------------------------------------------------------------------------- discounts

/** `there`, with what has been done from `before` to `after`. What has been paid stays paid. */
export function mergeDiscounts(before: TicketDiscount[], after: TicketDiscount[], there: TicketDiscount[]) {
  const paid = without(there.filter(isPaid), after.filter(isPaid));
  const kept = without(without(after, without(before, there)), paid);
  const given = without(without(without(there, before), without(after, before)), paid);
  const others = [...paid, ...given];
  return kept.length === after.length && others.length === 0 ? after : [...kept, ...others];
}

export const areSameDiscounts = (some: TicketDiscount[], others: TicketDiscount[]) =>
  some.length === others.length && without(some, others).length === 0;

const isPaid = ({ DATE_PAYED }: TicketDiscount) => !!DATE_PAYED;

/** Each discount of `others` takes away one that is the same. */
function without(discounts: TicketDiscount[], others: TicketDiscount[]): TicketDiscount[] {
  const left = others.map(giftOf);
  return discounts.filter((discount) => {
    const place = left.indexOf(giftOf(discount));
    if (place >= 0) left.splice(place, 1);
    return place < 0;
  });
}

/** What was given, whatever it takes off by now. An automatic discount or a reward is worth what the cart makes of it. */
function giftOf(discount: TicketDiscount): string {
  const { IS_TRIGGER, REDEEM_RULE_ID, DISCOUNT_ID, PROMOTION_ID, PERCENT_AMOUNT, AMOUNT } = discount;
  if (IS_TRIGGER) return "automatic";
  if (REDEEM_RULE_ID) return `reward ${REDEEM_RULE_ID}`;
  return [DISCOUNT_ID, PROMOTION_ID, PERCENT_AMOUNT == null ? AMOUNT : `${PERCENT_AMOUNT}%`].join();
}
