import { HOUR, MINUTE } from "@/records/common";
import type { DeliveryGroup, DeliveryOrder, DriverRun } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import type { Delivery } from "@/records/tickets";
import { lineUp } from "../drivers/driverStrip";
import { DELIVERY_FILTER_TYPES } from "./sections";

const at = (day: number, hour: number, minute = 0) => new Date(2026, 5, day, hour, minute).getTime();
const NOON = at(10, 12);

const order = (NAME: string, delivery: Partial<Delivery> = {}, DATE_SCHEDULED: number | null = null) =>
  ({
    NAME,
    DATE_SCHEDULED,
    DELIVERY: { DATE_ESTIMATE: DATE_SCHEDULED ?? NOON + MINUTE, ...delivery },
  }) as DeliveryOrder;
const groups = ["beta", "Zulu", "Alpha", "Alpha", "Empty"].map((NAME, ID) => ({ ID, NAME }) as DeliveryGroup);
const driver = (EMPLOYEE_ID: number, FULL_NAME: string) =>
  ({ EMPLOYEE_ID, FULL_NAME, DATE_START: at(10, 9) }) as Timesheet;
const activeDrivers = [driver(1, "Theo"), driver(2, "Ines")];

const view = (filter: string, orders: DeliveryOrder[], now = NOON) =>
  DELIVERY_FILTER_TYPES.find(({ id }) => id === filter)!
    .sections(orders, { groups, activeDrivers, now })
    .map(({ title, data }) => `${title}: ${data.map(({ NAME }) => NAME)}`);

test("unassigned orders are late, for now, or for later in this business day", () => {
  const orders = [
    order("six", {}, at(11, 6)),
    order("night", {}, at(11, 5, 59)),
    order("in an hour", {}, NOON + HOUR),
    order("now"),
    order("late", { DATE_ESTIMATE: NOON - 1 }),
    order("taken", { EMPLOYEE_ID: 1 }),
    order("done", { DATE_DELIVERED: NOON }),
  ];
  expect(view("unassigned", orders)).toEqual(["Past Due: late", "ASAP: now,in an hour", "Scheduled: night"]);
  expect(view("5", orders)).toEqual(["Next 5 Unassigned: late,now,in an hour,night,six"]);
  // After midnight those of the coming day show already.
  expect(view("unassigned", [order("noon", {}, at(11, 12))], at(11, 1))).toContain("Scheduled: noon");
});

test("groups stand apart also under one name, and an order whose group is gone is one for now", () => {
  const orders = [0, 1, 2, 3, 99].map((id) => order(`in ${id}`, { DELIVERY_GROUP_ID: id }, at(12, 12)));
  expect(view("groups", [...orders, order("next week", {}, at(17, 12))])).toEqual([
    ...["Alpha: in 2", "Alpha: in 3", "Zulu: in 1", "beta: in 0"],
    ...["Scheduled Orders: ", "ASAP Orders: in 99"],
  ]);
});

test("orders on the road stand under their drivers, those of former drivers last", () => {
  const orders = [7, 1, 2, 1].map((id) => order(`with ${id}`, { EMPLOYEE_ID: id }));
  expect(view("routed", orders)).toEqual(["Ines: with 2", "Theo: with 1,with 1", "Unassigned: with 7"]);
});

test.each([
  [at(10, 5, 30), "yesterday,early"],
  [at(10, 6), "early"],
])("today's deliveries begin at five, and change at six", (now, names) => {
  const orders = Object.entries({ old: at(9, 5), yesterday: at(9, 20), early: at(10, 5, 10) });
  const delivered = orders.map(([name, DATE_DELIVERED]) => order(name, { DATE_DELIVERED }));
  expect(view("delivered", delivered, now)).toEqual([`Orders Delivered: ${names}`]);
});

test("drivers in the store come before those on a run, and a run without an estimate last", () => {
  const run = (EMPLOYEE_ID: number, DATE_ESTIMATE: number | null, DATE_ARRIVED: number | null) =>
    ({ EMPLOYEE_ID, DATE_STARTED: at(10, 8), DATE_ESTIMATE, DATE_ARRIVED }) as DriverRun;
  const drivers = [1, 2, 3, 4].map((id) => driver(id, ""));
  const strip = lineUp(drivers, [run(1, null, null), run(2, at(10, 8, 30), null), run(3, null, at(10, 11))]);
  expect(strip.map(({ status }) => status)).toEqual([
    "In Store - Clocked in 09:00am",
    "In Store - Arrived at 11:00am",
    "On Run - ETA 08:30am",
    "On Run",
  ]);
});
