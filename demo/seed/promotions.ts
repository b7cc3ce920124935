import { HOUR } from "@/records/common";
import { PROMOTION_TYPES, type Promotion } from "@/records/menu";

const promotion = (ID: number, NAME: string, TYPE: number, more: Partial<Promotion>): Promotion => ({
  ID,
  NAME,
  TYPE,
  PRODUCTS: [],
  CATEGORIES: [],
  ONCE_PER_ORDER: 0,
  DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 0 },
  RECURRING_ENTRIES: [],
  ...more,
});

export const examplePromotions = {
  harborWeek: promotion(1, "Harbor Week 15%", PROMOTION_TYPES.TICKET, { DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 15 } }),
  smoothieHour: promotion(2, "Smoothie Hour", PROMOTION_TYPES.CATEGORY, {
    CATEGORIES: [8],
    DISCOUNT: { FLAT_FEE: 100, PERCENTAGE: 0 },
    RECURRING_ENTRIES: ["MON", "TUE", "WED", "THU", "FRI"].map((DAY_OF_WEEK) => {
      return { DAY_OF_WEEK, START_TIME: 14 * HOUR, DURATION_TIME: 3 * HOUR };
    }),
  }),
  secondSandwich: promotion(3, "Sandwich of the Day", PROMOTION_TYPES.PRODUCT, {
    PRODUCTS: [602],
    ONCE_PER_ORDER: 1,
    DISCOUNT: { FLAT_FEE: 200, PERCENTAGE: 0 },
  }),
};
