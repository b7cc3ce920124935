import { HOUR } from "@/records/common";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { PROMOTION_TYPES, type Promotion } from "@/records/menu";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { attachPromotionDiscount, fetchPromotionDiscount, isPromotionScheduled } from "./promotions";

const { latte, cookie } = exampleProducts;
const { TICKET, PRODUCT, CATEGORY } = PROMOTION_TYPES;

const promotion = (more: Partial<Promotion>): Promotion => ({
  ID: 7,
  NAME: "Offer",
  TYPE: PRODUCT,
  PRODUCTS: [latte.ID],
  CATEGORIES: [],
  ONCE_PER_ORDER: 0,
  DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 10 },
  RECURRING_ENTRIES: [],
  PRODUCT_ID: latte.ID,
  CATEGORY_ID: null,
  ...more,
});
const line = (AMOUNT: number, more: Partial<LineItem> = {}) => ({
  ...exampleLine(latte),
  product: latte,
  AMOUNT,
  ...more,
});
const flat = (FLAT_FEE: number) => ({ DISCOUNT: { FLAT_FEE, PERCENTAGE: 0 } });

test.each([
  [9, 1, "2026-06-01T09:00:59", false],
  [9, 1, "2026-06-01T09:01", true],
  [9, 1, "2026-06-01T10:00:30", true],
  [9, 1, "2026-06-01T10:01", false],
  [9, 1, "2026-06-02T09:30", false],
  [23, 2, "2026-06-01T23:59", true],
  [23, 2, "2026-06-02T00:30", false],
])("on Mondays from %i for %i hours: at %s, %s", (start, hours, moment, isOffered) => {
  const RECURRING_ENTRIES = [{ DAY_OF_WEEK: "MON", START_TIME: start * HOUR, DURATION_TIME: hours * HOUR }];
  expect(isPromotionScheduled(promotion({ RECURRING_ENTRIES }), new Date(moment))).toBe(isOffered);
});

test.each<[string, Partial<Promotion>, LineItem[], number[]]>([
  ["every covered line", {}, [line(100), exampleLine(cookie), line(0)], [1, 0, 1]],
  ["neither custom nor paid lines", {}, [line(100, { TYPE: "CUSTOM_PRODUCT" }), line(100, { DATE_PAYED: 1 })], [0, 0]],
  ["the lines of its other list", { PRODUCTS: [], CATEGORIES: [latte.CATEGORY_ID] }, [line(100)], [1]],
  ["once, the first where it takes off most", { ONCE_PER_ORDER: 1 }, [line(100), line(300), line(300)], [0, 1, 0]],
  ["once, by what a flat amount can take", { ONCE_PER_ORDER: 1, ...flat(200) }, [line(300), line(400)], [1, 0]],
  ["once, no line that is free", { ONCE_PER_ORDER: 1 }, [line(0)], [0]],
])("a promotion goes on %s", (_, more, given, counts) => {
  const lines = [...given];
  const discounts: TicketDiscount[] = [];
  attachPromotionDiscount(promotion(more), lines, discounts);
  expect(lines.map(({ DISCOUNTS = [] }) => DISCOUNTS.length)).toEqual(counts);
  expect([...discounts, ...given.flatMap(({ DISCOUNTS = [] }) => DISCOUNTS)]).toEqual([]);
});

const whole = { TYPE: TICKET, PRODUCT_ID: null };

test.each<[string, Partial<Promotion>, LineItem[], number, number]>([
  ["the ticket without its tips", whole, [line(1005), line(550), line(200, { TYPE: "TIP" })], 156, 0],
  ["no more than the ticket", { ...whole, ...flat(500) }, [line(300)], 300, 0],
  ["each unit, with its tax", {}, [line(1000, { QUANTITY: 2, AMOUNT_TAX: 80 })], 100, 8],
  ["a category", { TYPE: CATEGORY, CATEGORIES: [latte.CATEGORY_ID] }, [line(500, { AMOUNT_TAX: 0 })], 50, 0],
  ["only the list of its type", { PRODUCTS: [], CATEGORIES: [latte.CATEGORY_ID] }, [line(500)], 0, 0],
])("the estimate counts %s", (_, more, lines, amount, tax) => {
  expect(fetchPromotionDiscount([latte], lines, promotion(more))).toEqual({ amount, tax, total: amount + tax });
});
