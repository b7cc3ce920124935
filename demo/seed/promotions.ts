/*
 * Builds the menu's promotions and the coupons that lead to them. One helper fills in the fields
 * that a promotion leaves out, and exampleCoupons turns a table of codes into coupons, with dates
 * counted from the time it is given. Several coupons share a promotion, so the promotion's ID
 * doesn't tell them apart; the code and the coupon's own ID do.
 */
import { DAY, HOUR, type Time } from "@/records/common";
import { examplePatrons } from "@/records/examples/customers";
import { PROMOTION_TYPES, type Promotion } from "@/records/menu";

/**
 * The first product and category are repeated in the single fields. What is in more comes last, so
 * it wins over these and over the defaults.
 */
const promotion = (ID: number, NAME: string, TYPE: number, more: Partial<Promotion>): Promotion => ({
  ID,
  NAME,
  TYPE,
  PRODUCTS: [],
  CATEGORIES: [],
  ONCE_PER_ORDER: 0,
  DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 0 },
  RECURRING_ENTRIES: [],
  PRODUCT_ID: more.PRODUCTS?.[0] ?? null,
  CATEGORY_ID: more.CATEGORIES?.[0] ?? null,
  ...more,
});

export const examplePromotions = {
  harborWeek: promotion(1, "Harbor Week 15%", PROMOTION_TYPES.TICKET, { DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 15 } }),
  smoothieHour: promotion(2, "Smoothie Hour", PROMOTION_TYPES.CATEGORY, {
    CATEGORIES: [8],
    DISCOUNT: { FLAT_FEE: 100, PERCENTAGE: 0 },
    RECURRING_ENTRIES: ["MON", "TUE", "WED", "THU", "FRI"].map((DAY_OF_WEEK) => {
      // One entry for each weekday, from 14:00 for three hours, so until 17:00.
      return { DAY_OF_WEEK, START_TIME: 14 * HOUR, DURATION_TIME: 3 * HOUR };
    }),
  }),
  secondSandwich: promotion(3, "Sandwich of the Day", PROMOTION_TYPES.PRODUCT, {
    PRODUCTS: [602],
    ONCE_PER_ORDER: 1,
    DISCOUNT: { FLAT_FEE: 200, PERCENTAGE: 0 },
  }),
};

export interface Coupon {
  ID: number;
  CODE: string;
  PROMOTION: Promotion;
  /** For whoever tries the demo. */
  NOTE: string;
  DATE_START?: Time;
  DATE_END?: Time;
  /** The one customer who may use it. */
  ACCOUNT_ID?: number | null;
  MAX_REDEMPTIONS?: number;
  MAX_PER_ACCOUNT?: number;
  /** The accounts that used it before the tickets that the demo holds. */
  REDEEMED_BEFORE?: (number | null)[];
}

/** Good ones, and one for each reason to refuse. Any of them is refused when it is on the ticket already. */
export function exampleCoupons(now = Date.now()): Coupon[] {
  const { TICKET, CATEGORY } = PROMOTION_TYPES;
  const tenPercent = promotion(11, "10% Off the Order", TICKET, { DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 10 } });
  const twoDollars = promotion(12, "$2 Off the Order", TICKET, { DISCOUNT: { FLAT_FEE: 200, PERCENTAGE: 0 } });
  const halfCoffee = promotion(13, "Half Off One Coffee", CATEGORY, {
    CATEGORIES: [1],
    ONCE_PER_ORDER: 1,
    DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 50 },
  });
  const { ACCOUNT_ID, FULL_NAME } = examplePatrons(1)[0]!;
  // FIRST2 is used up because two earlier uses, both without an account, meet its limit of 2;
  // ONCEEACH is used up for one patron alone.
  const coupons: [CODE: string, Promotion, NOTE: string, Partial<Coupon>?][] = [
    ["WELCOME10", tenPercent, "Always good."],
    ["HALFCUP", halfCoffee, "Good with a coffee on the ticket."],
    ["HARBOR", examplePromotions.harborWeek, "Good until the month is over.", { DATE_END: now + 30 * DAY }],
    ["LASTONE", twoDollars, "Good for one sale.", { MAX_REDEMPTIONS: 1 }],
    ["BIRTHDAY", twoDollars, `Only for ${FULL_NAME}.`, { ACCOUNT_ID }],
    [
      "ONCEEACH",
      twoDollars,
      `Once a patron; ${FULL_NAME} has used it.`,
      { MAX_PER_ACCOUNT: 1, REDEEMED_BEFORE: [ACCOUNT_ID] },
    ],
    ["FIRST2", twoDollars, "Used up.", { MAX_REDEMPTIONS: 2, REDEEMED_BEFORE: [null, null] }],
    ["NEXTMONTH", tenPercent, "Not good yet.", { DATE_START: now + 30 * DAY }],
    ["OPENING", tenPercent, "Has expired.", { DATE_END: now - 30 * DAY }],
  ];
  // IDs follow the place in the table, from 1, so a row put in between moves those after it. A row
  // without limits adds no fields, and its coupon simply lacks them.
  return coupons.map(([CODE, PROMOTION, NOTE, limits], at) => ({ ID: at + 1, CODE, PROMOTION, NOTE, ...limits }));
}
