/*
 * Checks what updateCartItem makes of lines, taxes and discounts, with amounts in cents. Small
 * builders make the records through the same fetch functions for each test, and a table pairs
 * carts with the amounts they must come to. Further tests feed a priced cart back in, which must
 * not take a discount twice, and change, add or remove lines beside paid ones.
 */
import type { TaxRate } from "@/records/menu";
import type { LineItem, LineItemDiscount, TicketDiscount } from "@/records/tickets";
import { updateCartItem } from "./cart";
import {
  fetchCustomLineItem,
  fetchGiftCardLineItem,
  fetchLineItem,
  fetchLineItemDiscount,
  fetchLineItemSelection,
  fetchTicketDiscount,
  fetchTipLineItem,
} from "./lines";

/**
 * The rate doubles as the ID. Two taxes of the same rate on one line need IDs of their own, as in
 * included(10, 1) and included(10, 2).
 */
const added = (RATE: number, ID = RATE): TaxRate => ({ ID, NAME: "Tax", RATE, IS_INCLUSIVE: 0, IS_DEFAULT: 0 });
const included = (RATE: number, ID = RATE): TaxRate => ({ ...added(RATE, ID), IS_INCLUSIVE: 1 });

/** A line of a product with this price, and options with the further ones. */
function line([price, ...options]: number[], quantity = 1, rates: TaxRate[] = [], discounts: LineItemDiscount[] = []) {
  // The position becomes the option's ID, which keeps options of one line apart. A negative price
  // is a deduction.
  const selections = options.map((PRICE, ID) =>
    fetchLineItemSelection({
      modifier: { ID: 1, NAME: "Extras", TYPE: 2, SEQ: 1 },
      option: { ID, NAME: "Extra", PRICE },
      rates,
    }),
  );
  return fetchLineItem({ product: { ID: 7, NAME: "Bun", PRICE: price! }, selections, quantity, rates, discounts });
}

/**
 * CONTENT is cents with TYPE 0 and a percentage with TYPE 1.
 */
const typed = (TYPE: 0 | 1, CONTENT: number) => ({ discount: { ID: null, TYPE, CONTENT } });
const lineOff = (cents: number) => fetchLineItemDiscount(typed(0, cents));
/**
 * The cap is laid over the finished record. null means no cap, while 0 is a cap that lets nothing
 * be taken off.
 */
const linePercent = (percent: number, MAX_VALUE: number | null = null) => ({
  ...fetchLineItemDiscount(typed(1, percent)),
  MAX_VALUE,
});
const ticketOff = (cents: number) => fetchTicketDiscount(typed(0, cents));
const ticketPercent = (percent: number, MAX_VALUE: number | null = null) => ({
  ...fetchTicketDiscount(typed(1, percent)),
  MAX_VALUE,
});

interface Case {
  items: LineItem[];
  discounts?: TicketDiscount[];
  /**
   * Turns on GIFT_CARD_DISCOUNTS; without it a gift card keeps its full price.
   */
  giftCards?: boolean;
  /** The lines that come back: [AMOUNT, AMOUNT_TAX]. */
  lines: [number, number][];
  /** What each ticket discount took off. */
  taken?: number[];
}

/**
 * Taxes are rounded per unit: 5% of 110 is 5.5, so 6, and three units make 18, where the whole
 * line would give 17. 7.25% of 3000 is 217.5 on paper, yet 217 is right here. An included tax is
 * taken out of the full price: 1200 holds 109 for each of two taxes of 10%, which leaves 982 and
 * 218. Beside an included 10%, an added 5% counts on all of 1100: 100 and 55 make 155.
 */
const cases: Record<string, Case> = {
  "an added tax rounds half a cent up": { items: [line([1000], 1, [added(8.25)])], lines: [[1000, 83]] },
  "a tax follows the doubles that the back office counts with": {
    items: [line([3000], 1, [added(7.25)])],
    lines: [[3000, 217]],
  },
  "a tax is rounded for one unit, then multiplied": { items: [line([110], 3, [added(5)])], lines: [[330, 18]] },
  "an included tax comes out of the price": { items: [line([1100], 1, [included(10)])], lines: [[1000, 100]] },
  "an added tax beside an included one counts on the whole price": {
    items: [line([1100], 1, [included(10), added(5)])],
    lines: [[1000, 155]],
  },
  "two included taxes each come out of the whole price": {
    items: [line([1200], 1, [included(10, 1), included(10, 2)])],
    lines: [[982, 218]],
  },
  "a discount comes off the net price, which is taxed anew": {
    items: [line([1100], 1, [included(10)])],
    discounts: [ticketPercent(10)],
    lines: [[900, 90]],
    taken: [100],
  },
  "a line's flat discount comes off every unit": { items: [line([500], 3, [], [lineOff(100)])], lines: [[1200, 0]] },
  "flat line discounts go before percentages": {
    items: [line([1000], 1, [], [linePercent(10), lineOff(100)])],
    lines: [[810, 0]],
  },
  "a capped percentage stops at its cap": {
    items: [line([500, 400], 1, [], [linePercent(50, 300)])],
    lines: [[600, 0]],
  },
  "a cap of 0 allows nothing": { items: [line([500, -50], 1, [], [linePercent(50, 0)])], lines: [[450, 0]] },
  "what a deduction gives back counts for the cap": {
    items: [line([1000, -50], 1, [], [linePercent(50, 300)])],
    lines: [[650, 0]],
  },
  "a percentage shrinks a deduction too": {
    items: [line([1000, -50], 1, [], [linePercent(10)])],
    lines: [[855, 0]],
  },
  "a flat discount never leaves less than nothing to pay": {
    items: [line([500, -50], 3)],
    discounts: [ticketOff(1400)],
    lines: [[0, 0]],
    taken: [1350],
  },
  "a flat discount takes whole units, and splits one off for the rest": {
    items: [line([500], 3)],
    discounts: [ticketOff(1200)],
    lines: [
      [0, 0],
      [0, 0],
      [300, 0],
    ],
    taken: [1200],
  },
  "a line that it covers stays one line": {
    items: [line([500], 3)],
    discounts: [ticketOff(1500)],
    lines: [[0, 0]],
    taken: [1500],
  },
  "units that a flat discount doesn't reach keep their price": {
    items: [line([500], 3)],
    discounts: [ticketOff(800)],
    lines: [
      [0, 0],
      [200, 0],
      [500, 0],
    ],
    taken: [800],
  },
  "the next flat discount looks for the dearest line of before": {
    items: [line([200]), line([500], 3)],
    discounts: [ticketOff(100), ticketOff(1500)],
    lines: [
      [0, 0],
      [0, 0],
      [0, 0],
      [100, 0],
    ],
    taken: [1500, 100],
  },
  "a percentage is rounded for each line": {
    items: [line([499]), line([250])],
    discounts: [ticketPercent(10)],
    lines: [
      [449, 0],
      [225, 0],
    ],
    taken: [75],
  },
  "nothing is left for a discount after one that paid for all": {
    items: [line([500])],
    discounts: [ticketPercent(10), ticketOff(800)],
    lines: [[0, 0]],
    taken: [500, 0],
  },
  "a cap holds over all lines of a ticket": {
    items: [line([500]), line([400])],
    discounts: [ticketPercent(50, 300)],
    lines: [
      [250, 0],
      [350, 0],
    ],
    taken: [300],
  },
  "gift cards take no discount": {
    items: [fetchGiftCardLineItem({ price: 2500 }), line([500])],
    discounts: [ticketOff(1000)],
    lines: [
      [0, 0],
      [2500, 0],
    ],
    taken: [500],
  },
  "unless the location says so": {
    items: [fetchGiftCardLineItem({ price: 2500 }), line([500])],
    discounts: [ticketOff(1000)],
    giftCards: true,
    lines: [
      [1500, 0],
      [500, 0],
    ],
    taken: [1000],
  },
};

const price = ({ items, discounts, giftCards }: Pick<Case, "items" | "discounts" | "giftCards">) =>
  updateCartItem({ items, discounts, settings: giftCards ? { GIFT_CARD_DISCOUNTS: "1" } : {} });

test.each(Object.entries(cases))("%s", (_, example) => {
  const cart = price(example);
  // The order is that of the priced cart, not of the input: where gift cards take no discount, the
  // card goes in first and comes out last.
  expect(cart.items.map((item) => [item.AMOUNT, item.AMOUNT_TAX])).toEqual(example.lines);
  // Discounts also come back in another order than given. With 10% and a flat 800 on a line of
  // 500, the flat one comes first and takes 500, and the percentage gets 0. Of two flat ones, 1500
  // comes before 100. A cap is used up from line to line: 50% up to 300 takes 250 off 500, then
  // only 50 off 400.
  expect(cart.discounts.map((discount) => discount.AMOUNT_ADJUSTED)).toEqual(example.taken ?? []);
  expect(cart.items.map((item) => item.TOTAL)).toEqual(example.lines.map(([amount, tax]) => amount + tax));
});

test("a priced cart can be priced again: what was taken out of the prices is put back first", () => {
  const items = [line([1100, 200], 2, [included(10)], [linePercent(50, 300), lineOff(100)])];
  // The second discount is paid already. It must not come off again, but it stays in the cart.
  const discounts = [ticketPercent(10, 5000), { ...ticketOff(400), DATE_PAYED: 1, AMOUNT_ADJUSTED: 400 }];
  const once = price({ items, discounts });
  // Pricing its own result must change nothing, although the prices in it have already lost their
  // included tax.
  expect(price(once)).toEqual(once);
  // The percentage was given first and stands second now, behind the paid discount.
  expect(once.discounts[1]).toMatchObject({ PERCENT_AMOUNT: 10, MAX_VALUE: 5000 });
  // For one unit: 1300 holds 118 of tax, which leaves 1182. The flat 100 makes it 1082, the
  // percentage, capped at 300, makes it 782, and the ticket's 10% makes it 704. The tax on that is
  // 70.
  expect(once.items[0]?.TAX_RATES).toEqual([{ TAX_ID: 10, AMOUNT_ADJUSTED: 118, AMOUNT_TAX: 10, AMOUNT: 70 }]);
});

test("a discount that has cut a unit off a line cuts off no other one at the next change", () => {
  // One unit costs 550. The discount of 300 splits one off at 250 and leaves six at full price,
  // 3300.
  let cart = price({ items: [line([500, 50], 7)], discounts: [ticketOff(300)] });
  // Each round prices the whole cart again, with the split line and the same discount in it. The
  // split must stay at one and six.
  for (let more = 0; more < 3; more++) cart = updateCartItem({ ...cart, cartItem: line([200]) });
  expect(cart.items.map(({ QUANTITY, AMOUNT }) => [QUANTITY, AMOUNT])).toEqual([
    [1, 250],
    [6, 3300],
    [1, 200],
    [1, 200],
    [1, 200],
  ]);
});

describe("changing lines", () => {
  const paid = { ...line([900]), ID: 1, DATE_PAYED: 1, TOTAL: 900 };
  const tea = { ...line([300]), ID: 2 };
  const cake = { ...line([400]), ID: 3 };
  const tip = fetchTipLineItem(100);
  const fee = fetchCustomLineItem(50, "Bag", "TICKET_FEE");
  // Deliberately out of order: the cart comes back with paid lines first, then products, the fee
  // and the tip.
  const items = [tip, fee, tea, cake, paid];
  // The calls run while the table below is built, not inside the tests. They share one items
  // array, so a change made in place could show in a later case.
  const change = (cartItem: LineItem | LineItem[], removeItem = false) =>
    updateCartItem({ items, cartItem, removeItem }).items.map((item) => [item.ID, item.TOTAL]);
  const rest = [
    [fee.ID, 50],
    [tip.ID, 100],
  ];

  // Lines are matched by ID alone: the tea under ID 8 is unknown, so removing it neither takes out
  // the tea with ID 2 nor adds a line. A line that the cart holds as paid wins over whatever comes
  // in under its ID.
  test.each([
    [
      "a known line is replaced where it stands",
      change({ ...line([350]), ID: 2 }),
      [
        [1, 900],
        [2, 350],
        [3, 400],
      ],
    ],
    [
      "a new one comes last of its kind",
      change({ ...line([1]), ID: 9 }),
      [
        [1, 900],
        [2, 300],
        [3, 400],
        [9, 1],
      ],
    ],
    ["a line is removed", change([tea, cake], true), [[1, 900]]],
    [
      "removing it twice doesn't sell it again",
      change({ ...tea, ID: 8 }, true),
      [
        [1, 900],
        [2, 300],
        [3, 400],
      ],
    ],
    [
      "a line paid meanwhile is neither changed",
      change({ ...tea, ID: 1 }),
      [
        [1, 900],
        [2, 300],
        [3, 400],
      ],
    ],
    [
      "nor removed",
      change({ ...tea, ID: 1 }, true),
      [
        [1, 900],
        [2, 300],
        [3, 400],
      ],
    ],
    [
      "a paid line joins the paid ones",
      change({ ...paid, ID: 7 }),
      [
        [1, 900],
        [7, 900],
        [2, 300],
        [3, 400],
      ],
    ],
  ])("%s", (_, lines, expected) => expect(lines).toEqual([...expected, ...rest]));

  test("a gift card that was priced before gets its discount once", () => {
    const settings = { GIFT_CARD_DISCOUNTS: "1" };
    const card = fetchGiftCardLineItem({ price: 2500 });
    const first = updateCartItem({ items: [], cartItem: card, discounts: [ticketOff(500)], settings });
    // The card that goes back in already stands at 2000. Taking the 500 off that amount again
    // would give 1500.
    const again = updateCartItem({ ...first, cartItem: first.items[0], settings });
    expect(again.items.map((item) => item.AMOUNT)).toEqual([2000]);
  });
});
