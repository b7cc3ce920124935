// How each view of the dispatch screen splits the delivery orders into sections.
import { HOUR, type Time } from "@/records/common";
import type { DeliveryGroup, DeliveryOrder } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import type { Section } from "@/store/listSlice";
import { startOfBusinessDay, startOfNextBusinessDay } from "@/values/businessDay";

export interface DeliverySection extends Section<DeliveryOrder> {
  /** Of a group's section. */
  groupId?: number;
}

/** What the views go by, beside the orders. */
interface Dispatching {
  groups: DeliveryGroup[];
  activeDrivers: Timesheet[];
  now: Time;
}

interface View {
  id: string;
  label: string;
  sections: (orders: DeliveryOrder[], dispatching: Dispatching) => DeliverySection[];
}

export const DELIVERY_FILTER_TYPES: View[] = [
  { id: "unassigned", label: "All Unassigned", sections: (orders, { now }) => groupUnclaimedOrders(orders, now) },
  { id: "groups", label: "Un-assigned Group", sections: groupOrdersByGroup },
  {
    id: "routed",
    label: "On-Route",
    sections: (orders, { activeDrivers }) => groupOrdersByDriver(orders.filter(isOnRoute), activeDrivers),
  },
  { id: "delivered", label: "Delivered Today", sections: (orders, { now }) => groupOrdersByDelivered(orders, now) },
  ...[5, 10, 20].map((count) => ({
    id: String(count),
    label: `Next Unassigned - ${count}`,
    sections: (orders: DeliveryOrder[]) => groupOrdersByGreatestOutstanding(orders, count),
  })),
];

function groupUnclaimedOrders(orders: DeliveryOrder[], now: Time): DeliverySection[] {
  const waiting = sortBy(orders.filter(isUnclaimed), (order) => order.DATE_SCHEDULED ?? order.DATE_COMPLETED);
  const isLate = ({ DELIVERY }: DeliveryOrder) => (DELIVERY.DATE_ESTIMATE ?? 0) < now;
  const closing = startOfNextBusinessDay(now) + GRACE;
  const inTime = waiting.filter((order) => !isLate(order) && (order.DATE_SCHEDULED ?? 0) < closing);
  const isSoon = ({ DATE_SCHEDULED }: DeliveryOrder) => (DATE_SCHEDULED ?? 0) <= now + HOUR;
  return [
    { title: "Past Due", data: waiting.filter(isLate) },
    { title: "ASAP", data: inTime.filter(isSoon) },
    { title: "Scheduled", data: inTime.filter((order) => !isSoon(order)) },
  ];
}

/** An order whose group is gone counts as one for now. */
function groupOrdersByGroup(orders: DeliveryOrder[], { groups, now }: Dispatching): DeliverySection[] {
  const scheduled: DeliverySection = { title: "Scheduled Orders", data: [] };
  const asap: DeliverySection = { title: "ASAP Orders", data: [] };
  const ofGroups = new Map<number | null, DeliverySection>(
    groups.map(({ ID, NAME }) => [ID, { key: `group ${ID}`, title: NAME, groupId: ID, data: [] }]),
  );
  const closing = startOfNextBusinessDay(now) + GRACE;
  for (const order of orders.filter(isUnclaimed)) {
    const group = order.DELIVERY.DELIVERY_GROUP_ID;
    if (group != null || order.DATE_SCHEDULED == null) (ofGroups.get(group) ?? asap).data.push(order);
    else if (order.DATE_SCHEDULED < closing) scheduled.data.push(order);
  }
  return [...[...ofGroups.values()].sort(byTitle), scheduled, asap].filter(
    (section) => section.data.length > 0 || section === scheduled,
  );
}

/** Who has orders but is no driver any more comes last. */
function groupOrdersByDriver(orders: DeliveryOrder[], drivers: Timesheet[]): DeliverySection[] {
  const names = new Map<number | null, string>(drivers.map((driver) => [driver.EMPLOYEE_ID, driver.FULL_NAME]));
  const ids = [...new Set(orders.map(({ DELIVERY }) => DELIVERY.EMPLOYEE_ID))];
  const toSection = (id: number | null): DeliverySection => ({
    key: `driver ${id}`,
    title: names.get(id) ?? "Unassigned",
    data: orders.filter(({ DELIVERY }) => DELIVERY.EMPLOYEE_ID === id),
  });
  const named = ids.filter((id) => names.has(id)).map(toSection);
  return [...named.sort(byTitle), ...ids.filter((id) => !names.has(id)).map(toSection)];
}

function groupOrdersByDelivered(orders: DeliveryOrder[], now: Time): DeliverySection[] {
  const opening = startOfBusinessDay(now - GRACE);
  const delivered = orders.filter(({ DELIVERY }) => (DELIVERY.DATE_DELIVERED ?? 0) > opening);
  return [{ title: "Orders Delivered", data: sortBy(delivered, (order) => order.DATE_SCHEDULED ?? order.DATE_SENT) }];
}

const groupOrdersByGreatestOutstanding = (orders: DeliveryOrder[], count: number): DeliverySection[] => [
  { title: `Next ${count} Unassigned`, data: sortBy(orders.filter(isUnclaimed), dueAt).slice(0, count) },
];

export const dueAt = (order: DeliveryOrder) => order.DATE_SCHEDULED ?? order.DELIVERY.DATE_ESTIMATE;

const isUnclaimed = ({ DELIVERY }: DeliveryOrder) => DELIVERY.EMPLOYEE_ID == null && DELIVERY.DATE_DELIVERED == null;
const isOnRoute = ({ DELIVERY }: DeliveryOrder) => DELIVERY.EMPLOYEE_ID != null && DELIVERY.DATE_DELIVERED == null;

/** The night's orders show for an hour of the next business day. */
const GRACE = HOUR;

const sortBy = (orders: DeliveryOrder[], time: (order: DeliveryOrder) => Time | null | undefined) =>
  [...orders].sort((a, b) => (time(a) ?? 0) - (time(b) ?? 0));

const byTitle = (a: DeliverySection, b: DeliverySection) => Number(a.title > b.title) - Number(a.title < b.title);
