// A Tuesday of the café and the morning after it, in a town eight hours behind the server. Every figure was worked out
// by hand. A latte is $4.75 and 39 cents of tax, a cookie $3.25 and 27, a croissant $3.95 and 33.
import { fetchGiftCardLineItem, fetchLineItemSelection, fetchTipLineItem } from "@/pricing/lines";
import { HOUR, type Time } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { askReport } from "../../tests/askReport";
import { fakeDate } from "../../tests/fakeDate";
import { byCard, byHeldCard, byKeyedCard, inCash, sell, type Tender } from "../../tests/pastSales";
import { findLocation } from "../call";
import { exampleBreakOptions, newCard } from "../seed/staff";
import { type Demo, startDemo } from "../server";

const MIDNIGHT = Date.UTC(2026, 0, 13, 8);
/** The clock on the café's wall; from "24:00" on it is Wednesday. */
function at(clock: string): Time {
  const [hours = 0, minutes = 0] = clock.split(":").map(Number);
  return MIDNIGHT + (hours + minutes / 60) * HOUR;
}

const [LATTE, COOKIE, CROISSANT] = [exampleProducts.latte, exampleProducts.cookie, exampleProducts.croissant];
const GIFT_CARD = "6006490012345671";

const onAccount: Tender = () => ({ TYPE: "BILLING", CONTENT: 1 });
const byVoucher: Tender = () => ({ TYPE: "CUSTOM_TYPE", CONTENT: 1 });
const byGiftCard: Tender = () => ({ TYPE: "E_GIFT_CARD", CONTENT: `${GIFT_CARD}-1` }); // as a register names any card
const tipping =
  (pay: Tender, AMOUNT_TIP: number): Tender =>
  (...sale) => ({ ...pay(...sale), AMOUNT_TIP });

let demo: Demo;
beforeAll(async () => {
  fakeDate(at("7:00"));
  jest.replaceProperty(findLocation(exampleLocation.ID)!, "TIMEZONE", "America/Los_Angeles");
  demo = await startDemo();
  await liveThrough();
});
afterAll(async () => {
  await demo.close();
  jest.useRealTimers();
});

async function liveThrough() {
  const lines = (...products: (typeof LATTE)[]) => products.map((product) => exampleLine(product));
  const sellAt = (clock: string, ITEMS: LineItem[], tenders: Tender[], more = {}) => {
    jest.setSystemTime(at(clock));
    return sell(demo, tenders, { ITEMS, ...more });
  };
  const ask = async (clock: string, path: string, body: object) => {
    jest.setSystemTime(at(clock));
    expect(await demo.ask("POST", path, body)).toMatchObject({ success: true });
  };
  const refund = (clock: string, { ID }: TicketRecord, body: object) =>
    ask(clock, `tickets/${ID}/refund${"AMOUNT" in body ? "/custom" : ""}`, body);
  const all = ({ ITEMS }: TicketRecord) => ({ ITEMS: ITEMS.map(({ ID }) => ID) });
  const toTab = { TICKET_TYPE_ID: exampleOrderTypes.tab.ID };
  const offline = (clock: string) => ({ FROM_OFFLINE: 1 as const, DATE_CREATED: at(clock), DATE_SENT: at(clock) });

  const returned = await sellAt("7:30", lines(LATTE, COOKIE), [inCash]);
  const tipped = await sellAt("8:10", [...lines(LATTE), fetchTipLineItem(100)], [tipping(byCard, 100)]);
  await refund("9:00", returned, all(returned));
  await sellAt("11:00", lines(LATTE, LATTE), [inCash, onAccount]); // half of it each
  for (const clock of ["11:05", "11:10"]) await ask(clock, "billing/1/receipt", { EMAIL: "ada@example.com" });
  const keyed = await sellAt("12:20", lines(CROISSANT), [byKeyedCard]);
  await sellAt("12:45", [...lines(LATTE), fetchTipLineItem(50)], [tipping(byVoucher, 50)]);
  await sellAt("14:00", lines(COOKIE), [byGiftCard]);
  const number = fetchLineItemSelection({ MODIFIER_NAME: "PAN", MODIFIER_TYPE: -1, OPTION_NAME: "6006490099999" });
  await sellAt("16:30", [fetchGiftCardLineItem({ price: 2500, selections: [number] })], [inCash]);
  const twice = await sellAt("19:00", lines(CROISSANT), [byCard]);
  await ask("19:01", `tickets/${twice.ID}/void`, {});
  await refund("19:01", twice, all(twice));
  const tab = await sellAt("20:00", lines(LATTE), [byHeldCard], toTab);
  await ask("21:00", `tickets/${tab.ID}/capture`, { TIP: 200, PAYMENT: tab.PAYMENT_INTENT.PAYMENTS[0] });
  const late = await sellAt("22:30", lines(COOKIE), [byHeldCard], toTab);

  // The line is down from 23:45 until 24:20.
  await sellAt("24:20", [...lines(LATTE), fetchTipLineItem(100)], [tipping(inCash, 100)], offline("23:50"));
  await sellAt("24:21", lines(CROISSANT), [byKeyedCard], offline("24:05"));

  await ask("32:00", `tickets/${late.ID}/capture`, { TIP: 0, PAYMENT: late.PAYMENT_INTENT.PAYMENTS[0] });
  await refund("33:00", keyed, all(keyed));
  await refund("33:10", tipped, { AMOUNT: 200 }); // $1.67 of the latte, and 33 cents of the tip

  // Theirs is the only card: from six to two, with half an hour's unpaid lunch at eight.
  for (const { ID } of demo.office.timesheets.list()) demo.office.timesheets.remove(ID);
  const card = newCard(1, exampleEmployees.cook, at("18:00"));
  const lunch = { ID: 1, EMPLOYEE_ID: card.EMPLOYEE_ID, TIMESHEET_ID: 1, BREAK_OPTION_ID: 2, IS_PAID: 0 as const };
  const BREAKS = [{ ...lunch, BREAK_OPTION: exampleBreakOptions[1]!, DATE_START: at("20:00"), DATE_END: at("20:30") }];
  const times = { DATE_END: at("26:00"), AMOUNT_MINUTES: 450 };
  demo.office.timesheets.put({ ...card, ...times, BREAKS, LOCATION_ID: exampleLocation.ID });
}

const tuesday = { START_EPOCH: at("0:00"), END_EPOCH: at("24:00") - 1, LOCATION_ID_ARRAY: [exampleLocation.ID] };
const wednesday = { ...tuesday, START_EPOCH: at("24:00"), END_EPOCH: at("48:00") - 1 };
const both = { ...tuesday, END_EPOCH: wednesday.END_EPOCH };

const report = (name: string, asked: object) => askReport(demo, name, asked);

/** As the screen asks for it, and as the printed summary does. */
const onScreen = { EXECUTE_REPORTS: ["DAY"], EXCLUDE_THIRD_PARTY: false, POPULATE_MISSING_DATES: false };
const onPaper = { EXECUTE_REPORTS: ["TIMESPAN"], POPULATE_MISSING_DATES: true };

test("the sales of each day, as the screen lists them", async () => {
  const { DAY } = await report("salessummary", { ...both, ...onScreen });
  // biome-ignore format: a table
  const figures: [string, number, number][] = [
    ["GROSS_SALES",                50_90,  3_95],
    ["REFUNDS",                    11_95,  5_49],
    ["DISCOUNTS",                      0,     0],
    ["NET_SALES",                  38_95, -1_54],
    ["TIPS",                        4_50,   -33],
    ["CARD_TIPS",                   3_00,   -33],
    ["CASH_TIPS",                   1_00,     0],
    ["GIFT_CARDS",                 25_00,     0],
    ["TAXES",                       3_21,   -13],
    ["NET_PAYMENT",                71_66, -2_00],
    ["PROCESSING_FEES",             1_08,    57],
    ["NET_TOTAL",                  70_58, -2_57],
  ];
  expect(DAY.map(({ DAY }: { DAY: string }) => DAY)).toEqual(["2026-01-13", "2026-01-14"]);
  expect(figures.map(([key]) => [key, DAY[0][key], DAY[1][key]])).toEqual(figures);
});

test("the printed summary says the same, and below it what was taken and given back", async () => {
  const { TIMESPAN } = await report("salessummary", { ...tuesday, ...onPaper });
  expect(TIMESPAN).toMatchObject([
    {
      ...{ GROSS_SALES: 50_90, DISCOUNTS: 0, NET_SALES: 38_95, TAXES: 3_21, TIPS: 4_50, FEES_COLLECTED: 0 },
      ...{ TOTAL_COLLECTED: 84_60, REFUNDS: 12_94, PROCESSING_FEES: 1_08, NET_TOTAL: 70_58 },
    },
  ]);
});

test("what each way of paying brought, and gave back", async () => {
  const [first, second] = await Promise.all([tuesday, wednesday].map((day) => report("paymentmethods", day)));
  // biome-ignore format: a table
  const taken: [string, number, number, number, number][] = [
    // Tuesday: collected, refunded, the processor's share; Wednesday: what is left of all three
    ["CASH",             44_94,  8_66,     0,     0],
    ["CARD_PRESENT",     17_56,  4_28,    66,  1_37],
    ["CARD_NOT_PRESENT",  4_28,     0,    42,   -42],
    ["GIFT_CARD",         3_52,     0,     0,     0],
    ["E_GIFT_CARD",          0,     0,     0,     0],
    ["BILLING",           5_14,     0,     0,     0],
    ["NET_AR",            8_66,     0,     0, -3_52], // also the card that was held overnight
  ];
  const rows = taken.map(([type]) => {
    const { TOTAL_COLLECTED, REFUND_AMOUNT, PROCESSING_FEES } = first.PAYMENT_METHOD_RECORDS[type];
    return [type, TOTAL_COLLECTED, REFUND_AMOUNT, PROCESSING_FEES, second.PAYMENT_METHOD_RECORDS[type].NET_TOTAL];
  });
  expect(rows).toEqual(taken);
  expect(first.CUSTOM_TYPE_BREAKDOWN).toMatchObject({ 1: { TOTAL_COLLECTED: 5_64 } });
  expect([first.TOTALS.NET_TOTAL, second.TOTALS.NET_TOTAL]).toEqual([70_58, -2_57]);
  expect(await report("custom", tuesday)).toContainEqual({ NAME: "Meal Voucher", AMOUNT_TIPS: 50 });
  expect((await report("cashdrawers", tuesday)).TOTALS).toMatchObject({ TOTAL_COLLECTED: 36_28 });
});

test("products, categories, platforms and taxes", async () => {
  const products = (await report("productsales", tuesday)).LINE_ITEM_RECORDS;
  const rows = ["Latte", "Chocolate Chip Cookie", "Butter Croissant"].map((name) => {
    const row = products.find(({ LINE_ITEM_NAME }: { LINE_ITEM_NAME: string }) => LINE_ITEM_NAME === name);
    return [
      row.ORDER_COUNT,
      row.GROSS_SALES,
      row.NET_SALES,
      row.TAXES,
      row.TOTAL_COLLECTED,
      row.REFUNDS,
      row.NET_TOTAL,
    ];
  });
  expect(rows).toEqual([
    [7, 33_25, 28_50, 2_34, 35_98, 5_14, 30_84],
    [3, 9_75, 6_50, 54, 10_56, 3_52, 7_04],
    [2, 7_90, 3_95, 33, 8_56, 4_28, 4_28],
  ]);
  const whole = { GROSS_SALES: 50_90, NET_SALES: 38_95, TAXES: 3_21 };
  expect((await report("categorysales", tuesday)).TOTALS).toMatchObject({ ...whole, REFUNDS: 11_95 });
  const { PLATFORM_SALES_RECORDS, TOTALS } = await report("platformsales", tuesday);
  const money = { TOTAL_COLLECTED: 84_60, REFUNDS: 12_94, NET_TOTAL: 70_58 };
  expect([PLATFORM_SALES_RECORDS.POS, TOTALS]).toMatchObject([
    { ...whole, ...money },
    { ...whole, ...money },
  ]);
  expect(await report("taxable", tuesday)).toEqual({ NET_SALES: 38_95, TAXABLE: 38_95, NON_TAXABLE: 0, TAXES: 3_21 });
});

test("each hour's work and sales, also after midnight", async () => {
  const hours = async (day: object) =>
    (await report("laborvssales", day)).breakdown.map(({ label, laborCost, grossSales }: Record<string, unknown>) =>
      [label, laborCost, grossSales].join(" "),
    );
  expect(await hours(tuesday)).toEqual([
    ...["7 AM 0 800", "8 AM 0 475", "11 AM 0 950", "12 PM 0 870", "2 PM 0 325"],
    ...["6 PM 2000 0", "7 PM 2000 395", "8 PM 1000 475", "9 PM 2000 0", "10 PM 2000 325", "11 PM 2000 475"],
  ]);
  expect(await hours(wednesday)).toEqual(["12 AM 2000 395", "1 AM 2000 0"]);
});

test("an invoice that was sent twice stands once, with the account's share of the ticket", async () => {
  const { invoices, totals } = await report("invoicing", both);
  const share = { TAXABLE_SALES: 4_75, NET_SALES: 4_75, AMOUNT_TAX: 39, TOTAL: 5_14 };
  expect([invoices, totals]).toMatchObject([[{ FIRST_NAME: "Harbor Books", ...share }], share]);
});
