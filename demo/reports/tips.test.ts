// What is paid out, what the time cards say and what the days' reports say are one sum.
import { fetchTipLineItem } from "@/pricing/lines";
import { DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { type Payroll, TIP_CALCULATION_METHODS } from "@/records/reports";
import type { Employee } from "@/records/shop";
import { fakeDate } from "../../tests/fakeDate";
import { byCard, byHeldCard, inCash, sell, type Tender } from "../../tests/pastSales";
import { payOutTips } from "../../tests/payOutTips";
import { findLocation } from "../call";
import { whenShown } from "../office/shopTime";
import { type Demo, startDemo } from "../server";

const { manager, barista, cook } = exampleEmployees;

/** The night on which the clocks go back: it shows one o'clock twice. */
const SATURDAY = Date.UTC(2026, 9, 31);
/**
 * Turns what the shop's clock shows into the moment itself. Hours from 24 on run into the next
 * day: "24:30" is half past midnight on Sunday.
 */
const at = (clock: string, day = SATURDAY): Time => {
  const [hours = 0, minutes = 0] = clock.split(":").map(Number);
  return whenShown(day + hours * HOUR + minutes * MINUTE, exampleLocation.ID);
};
/**
 * A day is added to the date as shown, not to a moment, so the extra hour of that night doesn't
 * shift it.
 */
const SUNDAY = SATURDAY + DAY;

let demo: Demo;
// The time zone is replaced first, because `at` depends on the location's clock, and the time is
// set before the server starts. The example time cards are removed, since their owners would
// otherwise take part in sharing the tips.
beforeEach(async () => {
  jest.replaceProperty(findLocation(exampleLocation.ID)!, "TIMEZONE", "America/New_York");
  fakeDate(at("7:00"));
  demo = await startDemo();
  for (const { ID } of demo.office.timesheets.list()) demo.office.timesheets.remove(ID);
});
afterEach(async () => {
  await demo.close();
  jest.useRealTimers();
});

/**
 * A refused request throws, so a test stops at the step that failed and not at a later sum.
 */
async function ask(path: string, body: object = {}, method = "POST") {
  const reply = await demo.ask(method, path, body);
  if (!reply.success) throw new Error(reply.message);
  return reply.data;
}
/**
 * Merges into the present settings, so that the others survive the `put`.
 */
const set = (settings: Record<string, string>) => {
  const { ID, SETTINGS } = demo.office.settings.get(exampleLocation.ID)!;
  demo.office.settings.put({ ID, SETTINGS: { ...SETTINGS, ...settings } });
};
/**
 * The same request clocks in and out: the first call for an employee opens a card and the next one
 * closes it.
 */
const punch = ({ PIN, EMPLOYEE_ROLES }: Employee) =>
  ask("team/clock", { PIN, EMPLOYEE_ROLE_ID: EMPLOYEE_ROLES[0]!.ID });

/** A latte and a tip. */
const tip = (amount: number, pay: Tender = inCash, more = {}) =>
  sell(demo, [(...sale) => ({ ...pay(...sale), AMOUNT_TIP: amount })], {
    ITEMS: [exampleLine(exampleProducts.latte), fetchTipLineItem(amount)],
    ...more,
  });

/**
 * Both ends belong to a report's range, so one is taken off the end. Otherwise a sale at midnight
 * would count on both days.
 */
const range = (START_EPOCH: Time, END_EPOCH: Time) => ({
  START_EPOCH,
  END_EPOCH: END_EPOCH - 1,
  LOCATION_ID_ARRAY: [exampleLocation.ID],
});
/**
 * Functions rather than constants, because the time zone is only replaced before each test.
 */
const saturday = () => range(at("0:00"), at("24:00"));
const sunday = () => range(at("0:00", SUNDAY), at("24:00", SUNDAY));

/** Each employee's tips, as "Time Cards" has them. */
async function earned(span: object, TIP_CALCULATION_METHOD: string): Promise<Record<string, number>> {
  const { EMPLOYEE_TIMESHEET_BREAKDOWN } = await ask("report/timesheets", {
    ...span,
    TIP_CALCULATION_METHOD,
    GROUP_BY: "EMPLOYEE",
  });
  return Object.fromEntries(
    EMPLOYEE_TIMESHEET_BREAKDOWN.map(({ FULL_NAME, PAY_TOTALS }: Payroll) => [FULL_NAME, PAY_TOTALS!.AMOUNT_TIPS]),
  );
}
/**
 * What the sales reports say of a range, by day and by way of paying, to be held against the time
 * cards.
 */
const figures = async (span: object) => ({
  days: (await ask("report/salessummary", { ...span, EXECUTE_REPORTS: ["DAY"] })).DAY,
  methods: await ask("report/paymentmethods", span),
});
const total = (amounts: Record<string, number>) => Object.values(amounts).reduce((all, amount) => all + amount, 0);

test.each(TIP_CALCULATION_METHODS)(
  "tips $label: over a midnight, a change of the clocks, late tips and refunds, each cent is earned and paid out once",
  async ({ id }) => {
    // The reports below are told the method, while the payouts go by the location's setting; both
    // must be the same for the sums to agree.
    set({ TIP_CALCULATION_METHOD: id });
    const paid: Record<string, number> = {};
    // Adds to what the employee has had before, as the manager and the barista are paid more than
    // once.
    const settle = async (employee: Employee, meanwhile?: () => void) => {
      paid[employee.FULL_NAME] = (paid[employee.FULL_NAME] ?? 0) + (await payOutTips(demo, employee, meanwhile));
    };
    const now = (clock: string, day?: Time) => void jest.setSystemTime(at(clock, day));

    now("8:00");
    await punch(manager);
    now("10:00");
    const breakfast = await tip(5_00, byCard);
    now("15:30");
    await punch(barista);
    now("16:00");
    await punch(manager);
    // The manager reads the sum, types a PIN, and the barista's share of the day has grown.
    await settle(manager, () => now("16:02"));
    now("18:00");
    await punch(cook);
    now("20:00");
    // Held on Saturday evening and captured on Sunday morning with a tip: the sales reports count
    // that tip on Sunday, but it was earned when the payment was made.
    const tab = await sell(demo, [byHeldCard], { TICKET_TYPE_ID: exampleOrderTypes.tab.ID });
    now("23:00");
    // An odd amount, so that two equal shares can't come out even and a lost or doubled cent would
    // show.
    await tip(2_01, byCard, { PLATFORM: "KIOSK" });

    now("0:30", SUNDAY);
    const night = await tip(3_00);
    jest.setSystemTime(at("0:30", SUNDAY) + 2 * HOUR); // half past one for the second time
    await tip(1_01, byCard);
    await punch(barista);
    await punch(cook);
    await settle(barista);
    // Taken after Saturday is over but before the late tip and the refunds, to be compared again
    // at the end.
    const closed = await figures(saturday());

    now("8:00", SUNDAY);
    await punch(manager);
    now("9:00", SUNDAY);
    await ask(`tickets/${tab.ID}/capture`, { TIP: 4_00, PAYMENT: tab.PAYMENT_INTENT.PAYMENTS[0] });
    // Refunds the tip lines along with the lattes: 5.00 and 3.00, the 8.00 that Sunday's expected
    // figure takes off.
    for (const { ID, ITEMS } of [breakfast, night]) {
      await ask(`tickets/${ID}/refund`, { ITEMS: ITEMS.map((line) => line.ID) });
    }
    now("12:00", SUNDAY);
    await tip(2_50);
    now("16:00", SUNDAY);
    await punch(barista);
    await tip(7_00, byCard);
    now("22:00", SUNDAY);
    for (const employee of [barista, manager]) await punch(employee);
    // The cook clocked out in the night and is paid only now; the barista gets what has been added
    // since the first payout.
    for (const employee of [barista, manager, cook]) await settle(employee);

    // What was paid out for the refunded breakfast came off the manager's next tips.
    const both = range(saturday().START_EPOCH, at("24:00", SUNDAY));
    // With TRANSACTION, the manager had 5.00 for the breakfast and then earns 2.50 alone and half
    // of 7.00. Less the refunded 5.00, that leaves 1.00 for the last payout and 6.00 in all.
    expect(await earned(both, id)).toEqual(paid);
    const [first, second] = [await earned(saturday(), id), await earned(sunday(), id)];
    const { days } = await figures(both);
    // The sales reports go by the day on which money moved: 5.00 + 2.01 on Saturday and 9.51 on
    // Sunday, together 16.52.
    expect(days.map(({ TIPS }: { TIPS: number }) => TIPS)).toEqual([7_01, 3_00 + 1_01 + 4_00 - 8_00 + 2_50 + 7_00]);
    expect(total(paid)).toBe(days[0].TIPS + days[1].TIPS);
    // Each card is listed on one of the two days only, so the days' tips add up to the whole even
    // though one shift ran past midnight.
    expect(total(first) + total(second)).toBe(total(paid));
    // With these two methods, Sunday's cards have 9.50 and Saturday's the other 7.02. The refunds
    // and the late tip fall to Saturday's cards, as they follow the time of the sale. Longer
    // periods mix the days, so the split isn't checked for them.
    if (id === "TRANSACTION" || id === "DAILY") expect(total(second)).toBe(2_50 + 7_00); // the night is Saturday's
    expect(await figures(saturday())).toEqual(closed); // a day that is over never changes
  },
);

test.each([
  ["from the kiosk", "12:00", { PLATFORM: "KIOSK" as const }],
  ["that somebody took who hasn't clocked in", "12:00", { EMPLOYEE_ID: manager.ID }],
  ["before anybody has clocked in", "7:30", {}],
  ["after all have left", "24:30", {}],
])("a tip %s belongs to those who are on shift, or were that day", async (_, clock, sale) => {
  set({ TIP_CALCULATION_METHOD: "TRANSACTION" });
  // Clocks both in at the first call and out at the second.
  const punchBoth = async () => {
    for (const employee of [barista, cook]) await punch(employee);
  };
  const day: [string, () => Promise<unknown>][] = [
    ["8:00", punchBoth],
    ["20:00", punchBoth],
    [clock, () => tip(1_00, inCash, sale)],
  ];
  // Sorted by moment, which puts the sale before, between or after the punches. As plain text,
  // "12:00" would come before "8:00".
  for (const [time, happens] of day.sort(([a], [b]) => at(a) - at(b))) {
    jest.setSystemTime(at(time));
    await happens();
  }
  // The manager must not appear at all, even as the one who made the sale. The tip at 24:30 lies
  // outside the range, yet it counts, because the range selects cards and not tips.
  expect(await earned(saturday(), "TRANSACTION")).toEqual({ [barista.FULL_NAME]: 50, [cook.FULL_NAME]: 50 });
});
