import type { AutoGratuityRule, ServiceFee } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { product } from "./fixtures";
import { getAutoGratuity, getGratuityOfLines, getPaidAutoGratuity } from "./gratuity";
import { fetchCustomLineItem, fetchLineItem } from "./lines";
import { getPaidServiceFees, getServiceFees } from "./serviceFees";
import { getTicketTipAmounts } from "./tips";

const line = (AMOUNT: number, more: Partial<LineItem> = {}) => ({
  ...fetchLineItem({ product: product() }),
  AMOUNT,
  ...more,
});

describe("automatic gratuity", () => {
  const party: AutoGratuityRule = { TYPE: "ALL", IS_COUNT: 1, THRESHOLD: 6, IS_PERCENT: 1, GRATUITY_AMOUNT: 18 };
  const flat = { ...party, IS_COUNT: 0, THRESHOLD: 1800, IS_PERCENT: 0, GRATUITY_AMOUNT: 500 } as const;
  const ofCategory = { ...party, TYPE: "CATEGORY", CATEGORIES: [{ CATEGORY_ID: 1 }] };
  const coffees = line(1800, { QUANTITY: 6 });
  const fee = fetchCustomLineItem(200, "Bag", "TICKET_FEE");
  const custom = { ...coffees, TYPE: "CUSTOM_PRODUCT" };

  test.each([
    ["a fee counts for the amount, not for the number", [party], [coffees, fee], 360],
    ["one item too few", [party], [line(1500, { QUANTITY: 5 }), fee], 0],
    ["rules add up", [party, flat], [coffees, fee], 860],
    ["a rule that is off", [{ ...party, ENABLED: 0 as const }], [coffees], 0],
    ["paid lines count no more", [party, flat], [{ ...coffees, DATE_PAYED: 1 }, line(300)], 0],
    ["a category of the menu", [ofCategory], [coffees], 324],
    ["a custom item has no category", [ofCategory], [custom], 0],
  ])("%s", (_, rules, items, gratuity) => expect(getAutoGratuity(rules, items, [product()])).toBe(gratuity));

  test("by itself it takes enabled rules and goods alone", () => {
    const rule = { ...party, THRESHOLD: 0 };
    const amount = (ENABLED?: 0 | 1) => getGratuityOfLines([{ ...rule, ENABLED }], [line(1000), line(550), fee]);
    expect([amount(1), amount(0), amount()]).toEqual([279, 0, 0]);
  });
});

describe("service fees", () => {
  const fee = (more: Partial<ServiceFee> = {}): ServiceFee => ({
    ID: 1,
    UNIQUE_ID: "fee_1",
    NAME: "Service",
    TYPE: "PERCENT",
    AMOUNT: 10,
    RATE: 8,
    IS_PRE_TAX: 1,
    MIN_AMOUNT: 0,
    MAX_AMOUNT: 0,
    DATE_ARCHIVED: null,
    TICKET_TYPES: [{ TICKET_TYPE_ID: 3, ENABLED: 1, DATE_ARCHIVED: null }],
    ...more,
  });
  const type = { TICKET_TYPE_ID: 3, ENABLED: 1, DATE_ARCHIVED: null } as const;
  const ticket = { type: 3, isTaxed: true, total: 2700, amount: 2500, reward: 0 };

  test.each([
    ["taxed", fee(), ticket, [[250, 20]]],
    ["of the total with tax", fee({ IS_PRE_TAX: 0 }), ticket, [[270, 22]]],
    ["under a tax-free order type", fee(), { ...ticket, isTaxed: false }, [[250, 0]]],
    ["below its range", fee({ MIN_AMOUNT: 2501 }), ticket, []],
    ["at the start of its range", fee({ MIN_AMOUNT: 2500, MAX_AMOUNT: 2500 }), ticket, [[250, 20]]],
    ["above its range", fee({ MAX_AMOUNT: 2499 }), ticket, []],
    ["for another order type", fee(), { ...ticket, type: 4 }, []],
    [
      "off for the order type",
      fee({
        TICKET_TYPES: [
          { ...type, ENABLED: 0 },
          { ...type, DATE_ARCHIVED: 1 },
        ],
      }),
      ticket,
      [],
    ],
    ["a reward pays for all", fee(), { ...ticket, reward: 9000 }, []],
    ["a flat one all the same", fee({ TYPE: "FLAT", AMOUNT: 300 }), { ...ticket, reward: 9000 }, [[300, 24]]],
  ])("%s", (_, serviceFee, base, expected) => {
    const lines = getServiceFees([serviceFee], base).map((entry) => entry.line);
    expect(lines.map((added) => [added.AMOUNT, added.AMOUNT_TAX])).toEqual(expected);
    expect(lines.every((added) => added.TOTAL === added.AMOUNT + added.AMOUNT_TAX)).toBe(true);
  });
});

test("what earlier payments have carried", () => {
  const fee = fetchCustomLineItem(125, "Service", "FEE", { NOTES: "Service Fee", TOTAL: 135 });
  const gratuity = fetchCustomLineItem(150, "Auto-Gratuity", "TIP");
  const sources = [{ ITEMS: [fee, gratuity] }, { ITEMS: [] }, { ITEMS: [gratuity, fee] }];
  expect([getPaidServiceFees(sources), getPaidAutoGratuity(sources)]).toEqual([270, 300]);
});

test("suggested tips", () => {
  const settings = {
    TIP_OPTIONS: '["15%", "20%", "2"]',
    SMALL_TICKET_TIPS: "1",
    MAXIMUM_SMALL_TICKET_AMOUNT: "1000",
    SMALL_TICKET_TIP_OPTIONS: "[1]",
  };
  expect(getTicketTipAmounts(settings, 1234)).toEqual([
    { label: "15%", amount: 185, str: "$1.85", total: 1419 },
    { label: "20%", amount: 247, str: "$2.47", total: 1481 },
    { label: "2", amount: 200, str: "$2", total: 1434 },
  ]);
  expect(getTicketTipAmounts(settings, 1000)).toHaveLength(3);
  expect(getTicketTipAmounts(settings, 999)).toEqual([{ label: "1", amount: 100, str: "$1", total: 1099 }]);
  expect(getTicketTipAmounts({ TIP_OPTIONS: "15%" }, 1000)).toEqual([]);
});
