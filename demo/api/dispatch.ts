// Orders go into groups and to drivers; drivers go on runs.
import { MINUTE } from "@/records/common";
import type { DeliveryOrder } from "@/records/delivery";
import { type Call, Refusal, type Routes } from "../call";
import { changeDelivery, findOrders, listUndelivered, milesBetween, putInGroup, showRun } from "../office/delivery";
import { findDriver, openRunOf } from "../office/drivers";
import { FIRST_ID, findOwn } from "../office/located";
import type { OfficeCard } from "../office/staff";

/**
 * Moves undelivered orders between groups, drivers and runs. The changes go through changeDelivery
 * and putInGroup, and call.tell announces them as events. Group and driver are independent fields
 * of an order's DELIVERY: hand sets only the driver, putInGroup deals with the group. A run takes
 * the orders its driver holds at the start, and closing it settles those that the driver still
 * has.
 */
export const dispatchRoutes: Routes = {
  "POST delivery/claim": (call) => hand(call, findOrders(call, "ORDERS"), findDriver(call, call.body.EMPLOYEE_ID)),
  "POST delivery/reset": (call) => {
    const orders = findOrders(call, "ORDERS");
    hand(call, orders, null);
    // Assigning a group deletes it but leaves its ID on the orders. Once they are taken back from
    // the driver, that ID would point to nothing, so such orders leave the group as well. Orders
    // whose group still exists stay in it.
    const hasLostGroup = ({ DELIVERY: { DELIVERY_GROUP_ID: group } }: DeliveryOrder) =>
      group != null && !call.office.deliveryGroups.get(group);
    putInGroup(call, orders.filter(hasLostGroup), null);
  },

  "POST delivery/groups": (call) => {
    const { office, location, body, tell } = call;
    if (typeof body.NAME !== "string") throw new Refusal("REQUEST_INVALID", "NAME has to be a text");
    const ID = office.db.next("delivery group", FIRST_ID);
    const group = { ID, NAME: body.NAME, COLOR: colorOf(call), DATE_CREATED: Date.now(), LOCATION_ID: location.ID };
    tell("DELIVERY_GROUP_INSERT", office.deliveryGroups.put(group));
    return group;
  },
  "POST delivery/group/:id/attach": (call) => putInGroup(call, findOrders(call, "ORDERS"), groupOf(call)),
  "POST orders/ungroup": (call) => putInGroup(call, findOrders(call, "ORDER_IDS"), null),
  "POST delivery/group/:id/assign/:employee": (call) => {
    // Members that already have a driver keep theirs; only the rest are handed over.
    const waiting = membersOf(call).filter(({ DELIVERY }) => DELIVERY.EMPLOYEE_ID == null);
    hand(call, waiting, findDriver(call, call.param("employee")));
    call.tell("DELIVERIES_ASSIGNED", { GROUP: groupOf(call).ID });
    // Has to come last, since groupOf looks the group up each time and the steps above still need
    // it.
    call.office.deliveryGroups.remove(groupOf(call).ID);
  },
  "DELETE delivery/group/:id": (call) => {
    // The members are released while the group can still be found; membersOf depends on it too.
    putInGroup(call, membersOf(call), null);
    call.tell("DELIVERY_GROUP_REMOVE", groupOf(call).ID);
    call.office.deliveryGroups.remove(groupOf(call).ID);
  },

  "POST delivery/run/:employee": startRun,
  "DELETE delivery/run/:employee": endRun,
};

/**
 * Accepts either case and no leading sign: "1E90ff" passes, "#1e90ff" doesn't. The text is
 * returned as it was sent.
 */
export function colorOf({ text }: Call): string {
  if (!/^[\da-f]{6}$/i.test(text("COLOR"))) throw new Refusal("REQUEST_INVALID", "COLOR has to be six hex digits");
  return text("COLOR");
}

const groupOf = (call: Call) => findOwn(call, call.office.deliveryGroups, undefined, "This group has been deleted.");

/**
 * Delivered orders aren't listed, so assigning or deleting a group leaves them untouched.
 */
function membersOf(call: Call) {
  const { ID } = groupOf(call);
  return listUndelivered(call).filter(({ DELIVERY }) => DELIVERY.DELIVERY_GROUP_ID === ID);
}

/** To a driver, or back to nobody. */
function hand({ office, tell }: Call, orders: DeliveryOrder[], driver: OfficeCard | null): void {
  // A driver is a timesheet card, so the employee is its EMPLOYEE_ID; its ID is that of the
  // timesheet. For no driver, EMPLOYEE and both fields become null.
  const EMPLOYEE = driver && { ID: driver.EMPLOYEE_ID, FULL_NAME: driver.FULL_NAME };
  const fields = { EMPLOYEE_ID: EMPLOYEE?.ID ?? null, EMPLOYEE_NAME: EMPLOYEE?.FULL_NAME ?? null };
  for (const order of orders) tell("DELIVERY_CLAIM", { ORDER: changeDelivery(office, order, fields), EMPLOYEE });
}

const ordersOf = (call: Call, driver: OfficeCard) =>
  listUndelivered(call).filter(({ DELIVERY }) => DELIVERY.EMPLOYEE_ID === driver.EMPLOYEE_ID);

/** Through town, and at a door. */
const TIME_A_MILE = 4 * MINUTE;
const TIME_A_STOP = 3 * MINUTE;

function startRun(call: Call): void {
  const { office, location, tell } = call;
  const driver = findDriver(call, call.param("employee"));
  if (openRunOf(office, driver)) throw new Refusal("RUN_ACTIVE", `${driver.FULL_NAME} is already on a run.`);
  const orders = ordersOf(call, driver);
  if (!orders.length) throw new Refusal("RUN_EMPTY", `${driver.FULL_NAME} has no orders to deliver.`);
  // One moment serves the run, its orders and the estimate.
  const now = Date.now();
  const run = {
    ID: office.db.next("delivery run", FIRST_ID),
    LOCATION_ID: location.ID,
    EMPLOYEE_ID: driver.EMPLOYEE_ID,
    TIMESHEET_ID: driver.ID,
    TICKETS: orders.map(({ ID }) => ID),
    DATE_STARTED: now,
    DATE_ESTIMATE: null,
    DATE_ARRIVED: null,
  };
  for (const order of orders) changeDelivery(office, order, { DELIVERY_RUN_ID: run.ID, DATE_STARTED: now });
  // The run is announced first, still without an estimate, then its orders. The estimate follows
  // in an event of its own.
  tell("RUN_INSERT", showRun(office, run));
  for (const { ID } of orders) tell("ORDER_DELIVERY_STARTED", ID);

  // A round trip from the location past each address, in the order of the list, and back.
  const way = [location, ...orders.map(({ DELIVERY }) => DELIVERY.ADDRESS), location];
  // slice(1) shifts the index by one, so way[at] is the place before. Two orders make four places
  // and three legs.
  const miles = way.slice(1).reduce((total, place, at) => total + milesBetween(way[at]!, place), 0);
  // With 5 miles and 2 orders: 5 * 4 + 2 * 3 = 26 minutes from now. Miles can be fractions, hence
  // the rounding.
  const DATE_ESTIMATE = Math.round(now + miles * TIME_A_MILE + orders.length * TIME_A_STOP);
  office.deliveryRuns.put({ ...run, DATE_ESTIMATE });
  tell("RUN_ESTIMATE", { ID: run.ID, DATE_ESTIMATE });
}

/** What the driver still has of this run counts as delivered. What was taken from them meanwhile leaves the run. */
function endRun(call: Call): void {
  const { office, tell } = call;
  const driver = findDriver(call, call.param("employee"));
  const run = openRunOf(office, driver);
  if (!run) throw new Refusal("RUN_INVALID", `${driver.FULL_NAME} is not on a run.`);
  const now = Date.now();
  // Orders that the driver claimed after the start aren't in TICKETS and stay undelivered.
  for (const order of ordersOf(call, driver).filter(({ ID }) => run.TICKETS.includes(ID))) {
    changeDelivery(office, order, { DATE_DELIVERED: now });
    tell("ORDER_DELIVERED", order.ID);
  }
  // Reads the tickets themselves, not ordersOf, which would leave out those just delivered. If 12
  // of the run 11, 12, 13 went to another driver, 11 and 13 remain.
  const TICKETS = run.TICKETS.filter((id) => office.tickets.get(id)?.DELIVERY?.EMPLOYEE_ID === driver.EMPLOYEE_ID);
  const ended = office.deliveryRuns.put({ ...run, TICKETS, DATE_ARRIVED: now });
  // Sent only if the run has shrunk, and before the close.
  if (TICKETS.length < run.TICKETS.length) tell("RUN_ESTIMATE", showRun(office, ended));
  tell("RUN_CLOSE", run.ID);
}
