/*
 * Plays taps on a latte's options through `selectModifierOption` and compares what is chosen and
 * at what price. The product has one group of each type, so a case can mix their rules. `tap`
 * starts from an empty list and feeds each result into the next tap, which makes the order of its
 * arguments part of the case. The last test covers an edited line, whose records must not be
 * written to.
 */
import { CUSTOMIZATION_TYPES, type Customization } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { group, product } from "./fixtures";
import { selectModifierOption } from "./selections";

const { SINGLE_SELECT, QUANTITY, MULTI_SELECT, MULTI_SELECT_QUANTITY, MULTI_SELECT_FIXED, VARIANT } =
  CUSTOMIZATION_TYPES;

/**
 * Option 11 multiplies the prices of other groups by 1.5; option 10 leaves them as they are.
 */
const sizes = group(1, VARIANT, [400, { PRICE: 600, MODIFIER: 1.5 }]);
/**
 * The limit of 1 doesn't block a change of mind, because the old choice leaves the list before the
 * limit is checked.
 */
const milk = group(2, SINGLE_SELECT, [50, 100], { MAX_SELECTIONS: 1 });
const syrups = group(3, MULTI_SELECT_QUANTITY, [100, 100]);
/**
 * The prices differ on purpose: when option 40 goes, the next one must take over its 150 and not
 * charge its own 90.
 */
const toppings = group(4, MULTI_SELECT_FIXED, [150, 90, 90]);
const extras = group(5, MULTI_SELECT, [10, 20, 30], { MAX_SELECTIONS: 2 });
const shots = group(6, QUANTITY, [80, 80]);
const latte = product([sizes, milk, syrups, toppings, extras, shots]);

/** Taps options by their IDs, some with the counter's value, and tells what is chosen then: [option, amount]. */
function tap(...taps: (number | [id: number, quantity: number])[]) {
  const selections: LineItemSelection[] = [];
  for (const [id, quantity] of taps.map((entry) => [entry].flat())) {
    // An option's ID is its group's ID times ten plus its place in the group: 41 is the second
    // option of group 4.
    const tapped = latte.CUSTOMIZATIONS.find((known) => known.ID === Math.floor(id! / 10)) as Customization;
    // For a bare number `quantity` is undefined, so the default of 1 applies, as at a plain tap.
    const result = selectModifierOption(latte, tapped, selections, tapped.OPTIONS[id! % 10]!, quantity);
    expect(result).toBe(selections);
  }
  return selections.map((selection) => [selection.OPTION_ID, selection.AMOUNT]);
}

// In the long variant case option 11 comes after four choices and before the last. It turns 50
// into 75, two syrups at 100 into 300 and the 150 that option 40 bears into 225. Option 41 stays
// at 0, since scaling must not give a free topping a price of its own, and option 50, tapped
// later, starts at 10 * 1.5 = 15.
test.each([
  [
    "one choice replaces the other",
    tap(20, 50, 21),
    [
      [50, 10],
      [21, 100],
    ],
  ],
  ["a second tap takes it back", tap(20, 20), []],
  [
    "a full group takes no more",
    tap(50, 51, 52),
    [
      [50, 10],
      [51, 20],
    ],
  ],
  ["a full group lets go", tap(50, 51, 50), [[51, 20]]],
  ["a counter sets the quantity", tap([30, 1], [30, 3]), [[30, 300]]],
  ["a plain tap sets it back to one", tap([30, 3], 30), [[30, 100]]],
  ["and the next removes it", tap([30, 3], 30, 30), []],
  ["a counted choice replaces the other", tap([60, 2], 61), [[61, 80]]],
  [
    "a fixed group has one price",
    tap(40, 41),
    [
      [40, 150],
      [41, 0],
    ],
  ],
  [
    "the next one bears it when its bearer goes",
    tap(40, 41, 42, 40),
    [
      [41, 150],
      [42, 0],
    ],
  ],
  ["a free one leaves it where it is", tap(40, 41, 41), [[40, 150]]],
  [
    "a variant scales what is chosen, before and after",
    tap(20, [30, 2], 40, 41, 11, 50),
    [
      [20, 75],
      [30, 300],
      [40, 225],
      [41, 0],
      [11, 600],
      [50, 15],
    ],
  ],
  [
    "a variant can't be tapped off",
    tap(11, 20, 11),
    [
      [11, 600],
      [20, 75],
    ],
  ],
  [
    "another variant takes its place",
    tap(11, 20, 10),
    [
      [20, 50],
      [10, 400],
    ],
  ],
])("%s", (_, chosen, expected) => expect(chosen).toEqual(expected));

test("the records of an edited line stay as they are", () => {
  const held = selectModifierOption(latte, toppings, [], toppings.OPTIONS[0]!);
  // Adds to `held` in place, hence the ignored result: option 40 bears 150 and option 41 is free.
  selectModifierOption(latte, toppings, held, toppings.OPTIONS[1]!);
  // Wholly discounted in the cart: it carries the price all the same.
  const line = held.map((selection) => Object.freeze({ ...selection, AMOUNT: 0, AMOUNT_DISCOUNT: selection.AMOUNT }));
  // The list is copied because the tap changes it, while its records are shared and frozen, so a
  // write to one would throw. Option 40 counts as the bearer through 0 + 150, and option 41 gets
  // the price without the discount.
  const selections = selectModifierOption(latte, toppings, [...line], toppings.OPTIONS[0]!);
  expect(selections).toMatchObject([{ OPTION_ID: 41, AMOUNT: 150, AMOUNT_DISCOUNT: 0 }]);
});
