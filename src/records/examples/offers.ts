/*
 * Holds what can be offered around a sale: rewards for points, a gratuity rule, a prompt and a
 * fundraiser. The rewards share one builder, which fills in empty lists and no maximum; the
 * fundraiser is a function because its dates depend on the present.
 */
import { HOUR } from "../common";
import { type AutoGratuityRule, type Fundraiser, type Prompt, REDEEM_RULE_TYPES, type RedeemRule } from "../menu";

/**
 * `IS_PERCENT` decides how the amount reads: 0 with 500 is five dollars, 1 with 100 is the whole
 * price. The last number is the cost in points.
 */
export const exampleRedeemRules = {
  fiveOff: reward(1, "$5 Off", REDEEM_RULE_TYPES.TICKET, 0, 500, 100),
  tenPercent: reward(2, "10% Off Everything", REDEEM_RULE_TYPES.TICKET, 1, 10, 75, { MAX_VALUE: 1000 }),
  freeCoffee: reward(3, "Free Coffee", REDEEM_RULE_TYPES.CATEGORY, 1, 100, 60, { CATEGORIES: [{ CATEGORY_ID: 1 }] }),
  freeCookie: reward(4, "Free Cookie", REDEEM_RULE_TYPES.PRODUCT, 1, 100, 40, { PRODUCTS: [{ PRODUCT_ID: 507 }] }),
};

function reward(
  ID: number,
  NAME: string,
  TYPE: number,
  IS_PERCENT: 0 | 1,
  AMOUNT: number,
  POINT_AMOUNT: number,
  more: Partial<RedeemRule> = {},
): RedeemRule {
  return { ID, NAME, TYPE, IS_PERCENT, AMOUNT, MAX_VALUE: null, POINT_AMOUNT, PRODUCTS: [], CATEGORIES: [], ...more };
}

/** Off: switch it on in a test that needs it. */
export const exampleAutoGratuityRule: AutoGratuityRule = {
  TYPE: "ALL",
  PRODUCTS: [],
  CATEGORIES: [],
  IS_COUNT: 1,
  THRESHOLD: 6,
  IS_PERCENT: 1,
  GRATUITY_AMOUNT: 18,
  ENABLED: 0,
};

/**
 * Order type 2 is "To Go" in `menu.ts`.
 */
export const examplePrompt: Prompt = {
  PROMPT: {
    ID: 1,
    FULL_NAME: "Name on the Cup",
    SHORT_NAME: "Cup Name",
    TYPE: "TEXT",
    REQUIRED: 0,
    DATE_ARCHIVED: null,
  },
  PROMPT_OPTIONS: [{ OPTION_TEXT: "Which name shall we call?" }],
  PLATFORM_TOGGLE: { POS_ENABLED: 1 },
  TICKET_TYPE_TOGGLES: [{ TICKET_TYPE_ID: 2 }],
};

/**
 * Runs from a day before `now` to thirty days after, so it is under way at `now`. Pass a fixed
 * time for repeatable dates.
 */
export const exampleFundraiser = (now = Date.now()): Fundraiser => ({
  UNIQUE_ID: "fund_example1",
  NAME: "Harbor Food Pantry",
  LOGO: null,
  DATE_START: now - 24 * HOUR,
  DATE_END: now + 30 * 24 * HOUR,
});
