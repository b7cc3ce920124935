// What the café's guests order, priced by the app's own engine.
import { updateCartItem } from "@/pricing/cart";
import { fetchLineItem, fetchTicketDiscount } from "@/pricing/lines";
import { fetchDefaultProductSelections } from "@/pricing/products";
import { selectModifierOption } from "@/pricing/selections";
import type { Time } from "@/records/common";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import type { Product } from "@/records/menu";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import type { Dice } from "./dice";

/** A drink for everybody, and for some of them something to eat. `time`: of the shop. `isLarge`: for a group. */
export function rollOrder(dice: Dice, time: Time, isLarge: boolean) {
  const guests = isLarge ? dice.between(2, 3) : dice.weighted(PARTIES);
  // The time is shifted so that its UTC hours read as the shop's clock: 10:59 still gets
  // breakfast, 11:00 gets lunch.
  const food = new Date(time).getUTCHours() < 11 ? BREAKFAST : LUNCH;
  // In a large group everybody eats; otherwise it is rolled guest by guest, at 55 in 100.
  const products = Array.from({ length: guests }, () => [
    dice.percent(45) ? dice.oneOf(FAVORITES) : ofCategory(dice, dice.weighted(DRINKS)),
    ...(isLarge || dice.percent(55) ? [ofCategory(dice, dice.weighted(food))] : []),
  ]).flat();
  if (dice.percent(4)) products.push(ofCategory(dice, RETAIL));
  // The ID comes after the spread, so that the place in the order replaces the line's own.
  const items = products.map((product, at) => ({ ...rollLine(dice, product), ID: at + 1 }));
  return updateCartItem({ items, discounts: dice.percent(9) ? [rollDiscount(dice)] : [] });
}

const { latte, drip, cappuccino, coldBrew, americano } = exampleProducts;
/**
 * Repeats are the weights: a latte comes up in 2 of 7 rolls, a cappuccino in 1.
 */
const FAVORITES: Product[] = [latte, latte, drip, drip, cappuccino, coldBrew, americano];

// Sizes and categories, each with how often it comes.
type Odds = [number, number][];
// biome-ignore format: a table
const [PARTIES, DRINKS, BREAKFAST, LUNCH]: [Odds, Odds, Odds, Odds] = [
  [[1, 70], [2, 24], [3, 6]],
  [[1, 40], [2, 25], [3, 20], [8, 15]],
  [[4, 35], [5, 60], [9, 5]],
  [[5, 20], [6, 50], [7, 25], [9, 5]],
];
const RETAIL = 10;

/** What is weighed, or priced by hand, needs somebody to ask. */
const ofCategory = (dice: Dice, id: number): Product =>
  dice.oneOf(exampleMenu.products.filter(({ CATEGORY_ID, PRICE }) => CATEGORY_ID === id && PRICE > 0));

/**
 * Groups, by name, that a guest changes in a quarter of the cases although nothing asks for it.
 */
const CHOSEN_FREELY = ["Size", "Milk", "Syrups", "Add", "Bread"];

function rollLine(dice: Dice, product: Product): LineItem {
  // Defaults of groups that depend on another choice are dropped, as nothing here checks whether
  // that choice was made.
  const selections = fetchDefaultProductSelections(product).filter(
    ({ MODIFIER_ID }) => !product.CUSTOMIZATIONS.find(({ ID }) => ID === MODIFIER_ID)?.DEPENDENCIES?.length,
  );
  for (const group of product.CUSTOMIZATIONS) {
    // A required group with no default has to be rolled, or the line would go without a choice it
    // needs.
    const isOpen = group.REQUIRED && !group.DEPENDENCIES?.length && !group.DEFAULT_OPTION;
    if (!isOpen && !(CHOSEN_FREELY.includes(group.NAME) && dice.percent(25))) continue;
    const option = dice.oneOf(group.OPTIONS);
    const isChosen = selections.some(({ OPTION_ID }) => OPTION_ID === option.ID);
    if (!isChosen) selectModifierOption(product, group, selections, option);
  }
  return fetchLineItem({ product, selections, rates: product.TAX_RATES, quantity: dice.percent(6) ? 2 : 1 });
}

function rollDiscount(dice: Dice): TicketDiscount {
  // Places in the menu's discounts, repeated for weight: the first comes in 3 of 7 rolls. The menu
  // needs at least four.
  const discount = exampleMenu.discounts[dice.oneOf([0, 0, 0, 1, 2, 2, 3])]!;
  return { ...fetchTicketDiscount({ discount }), NAME: discount.NAME };
}
