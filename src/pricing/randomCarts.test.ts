import type { TaxRate } from "@/records/menu";
import type { LineItem, TicketDiscount } from "@/records/tickets";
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
import { getItemTotalSum, getTicketTotalWithoutTax } from "./totals";

// What holds for every cart, tried with carts that nobody would think of. A failure names the seed of its cart.
const carts = Array.from({ length: 300 }, (_, seed) => {
  const { items, discounts, settings } = randomCart(seed);
  const isPriced = (line: LineItem) =>
    !line.DATE_PAYED &&
    (line.product !== undefined || (line.TYPE === "GIFT_CARD" && settings.GIFT_CARD_DISCOUNTS === "1"));
  const undiscounted = updateCartItem({ items, settings }).items;
  const priced = updateCartItem({ items: deepFreeze(items), discounts: deepFreeze(discounts), settings });
  return { seed, items, settings, isPriced, undiscounted, priced, lines: priced.items.filter(isPriced) };
});

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
const taken = (discounts: { AMOUNT_ADJUSTED: number }[]) => sum(discounts.map((discount) => discount.AMOUNT_ADJUSTED));

test("a line's total is its amount plus its tax, in whole cents, and its discounts are what was taken off", () => {
  for (const { seed, lines } of carts) {
    for (const { AMOUNT, AMOUNT_TAX, AMOUNT_DISCOUNT, TOTAL, DISCOUNTS } of lines) {
      expect({ seed, TOTAL, off: taken(DISCOUNTS!) }).toEqual({
        seed,
        TOTAL: AMOUNT + AMOUNT_TAX,
        off: AMOUNT_DISCOUNT,
      });
      const sound = [AMOUNT, AMOUNT_TAX, AMOUNT_DISCOUNT].every((cents) => Number.isInteger(cents) && cents >= 0);
      expect({ seed, sound }).toEqual({ seed, sound: true });
    }
  }
});

test("paid lines, fees and tips stay as they are, and products are shared", () => {
  for (const { seed, items, priced, isPriced } of carts) {
    const others = (lines: LineItem[]) => lines.filter((line) => !isPriced(line)).sort((a, b) => a.ID - b.ID);
    expect({ seed, others: others(priced.items) }).toEqual({ seed, others: others(items) });
    const products = new Set(items.map((line) => line.product));
    expect({ seed, shared: priced.items.every((line) => products.has(line.product)) }).toEqual({ seed, shared: true });
  }
});

test("a flat discount is spent to the cent, or until nothing is left to pay", () => {
  for (const { seed, undiscounted, priced, lines, isPriced } of carts) {
    const flat = priced.discounts.filter((discount) => discount.PERCENT_AMOUNT === null);
    const worth = getTicketTotalWithoutTax(undiscounted.filter(isPriced));
    const given = sum(flat.map((discount) => discount.AMOUNT));
    expect({ seed, flat: taken(flat), all: taken(priced.discounts) }).toEqual({
      seed,
      flat: Math.min(given, worth),
      all: worth - getTicketTotalWithoutTax(lines),
    });
  }
});

test("without its discounts a cart costs what it did before, however often it was split", () => {
  for (const { seed, settings, undiscounted, priced } of carts) {
    const { items } = updateCartItem({ items: deepFreeze(priced.items), settings });
    const figures = (lines: LineItem[]) => [
      getTicketTotalWithoutTax(lines),
      getItemTotalSum(lines),
      sum(lines.map((line) => line.QUANTITY)),
    ];
    expect({ seed, figures: figures(items) }).toEqual({ seed, figures: figures(undiscounted) });
  }
});

test("a line that was priced without a ticket discount costs the same when it is priced again", () => {
  for (const { seed, settings, undiscounted } of carts) {
    const { items } = updateCartItem({ items: structuredClone(undiscounted), settings });
    expect({ seed, items }).toEqual({ seed, items: undiscounted });
  }
});

function randomCart(seed: number) {
  const random = generator(seed);
  const upTo = (most: number) => Math.floor(random() * (most + 1));
  const oneOf = <Value>(...values: Value[]) => values[upTo(values.length - 1)]!;
  const several = <Value>(most: number, make: (index: number) => Value) =>
    Array.from({ length: upTo(most) }, (_, i) => make(i));

  const rates = (): TaxRate[] =>
    several(2, (ID) => ({
      ID,
      NAME: "Tax",
      RATE: oneOf(5, 7.25, 8.875, 10, 19),
      IS_INCLUSIVE: oneOf(0, 1),
      IS_DEFAULT: 0,
    }));
  const discount = () =>
    oneOf(
      { discount: { ID: null, TYPE: 0, CONTENT: upTo(oneOf(300, 9000)) } },
      { discount: { ID: null, TYPE: 1, CONTENT: 5 * upTo(20) } },
    );

  const product = () => {
    const taxes = rates();
    const modifier = { ID: 1, NAME: "Extras", TYPE: oneOf(2, 42), SEQ: 1 }; // 42: a weight
    const selections = several(3, (ID) =>
      fetchLineItemSelection({
        modifier,
        option: { ID, NAME: "Extra", PRICE: oneOf(upTo(400), -50) },
        rates: taxes,
        quantity: oneOf(1, 1, 3),
      }),
    );
    return fetchLineItem({
      product: { ID: upTo(9), NAME: "Bun", PRICE: 500 + upTo(2000) },
      selections,
      rates: taxes,
      quantity: oneOf(1, 1, 2, 7),
      discounts: several(2, () => ({ ...fetchLineItemDiscount(discount()), MAX_VALUE: oneOf(null, upTo(500)) })),
    });
  };
  const line = (): LineItem =>
    oneOf(
      product,
      product,
      product,
      product,
      () => ({ ...product(), DATE_PAYED: 1 }),
      () => fetchTipLineItem(upTo(500)),
      () => fetchCustomLineItem(upTo(500), "Service", "FEE"),
      () => fetchGiftCardLineItem({ price: upTo(5000) }),
    )();

  const items = several(8, line);
  const discounts: TicketDiscount[] = several(3, () => ({
    ...fetchTicketDiscount(discount()),
    MAX_VALUE: oneOf(null, upTo(2000)),
  }));
  return { items, discounts, settings: { GIFT_CARD_DISCOUNTS: oneOf("0", "1") } };
}

/** Numbers from 0 to 1 that are the same for the same seed. */
function generator(seed: number): () => number {
  let state = seed * 7919 + 1;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

function deepFreeze<Value>(value: Value): Value {
  if (typeof value === "object" && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value);
    Object.values(value).forEach(deepFreeze);
  }
  return value;
}
