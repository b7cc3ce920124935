// The café's own deliveries. Who drives an order, in which group and on which run stands on its ticket.
import { getPreciseDistance, isPointInPolygon } from "geolib";
import { HOUR, MINUTE, type Time } from "@/records/common";
import {
  type DeliveryGroup,
  type DeliveryOrder,
  type DeliveryZone,
  type DriverRun,
  isDeliveryOrder,
} from "@/records/delivery";
import { exampleLocation } from "@/records/examples";
import type { Location } from "@/records/shop";
import type { Delivery, TicketRecord } from "@/records/tickets";
import { type Call, Refusal } from "../call";
import { exampleZones } from "../seed/zones";
import type { Database } from "./database";
import { type Located, listOwn } from "./located";
import type { Office } from "./office";
import { settingsOf } from "./settings";
import { businessDay } from "./shopTime";

/** `TICKETS`: by their `ID`. */
export type OfficeRun = Located<Omit<DriverRun, "TICKETS">> & { TICKETS: number[] };

export const deliveryTables = (db: Database) => ({
  deliveryZones: db.table<Located<DeliveryZone>>(
    "deliveryZones",
    exampleZones.map((zone) => ({ ...zone, LOCATION_ID: exampleLocation.ID })),
  ),
  deliveryGroups: db.table<Located<DeliveryGroup>>("deliveryGroups", []),
  deliveryRuns: db.table<OfficeRun>("deliveryRuns", []),
  /** Tickets that were paid with the cash that their driver brought back. */
  doorPayments: db.table<{ ID: number; AMOUNT: number }>("doorPayments", []),
});

export const deliveryCache = (call: Call) => ({
  deliveryZones: listOwn(call, call.office.deliveryZones),
  deliveryGroups: listOwn(call, call.office.deliveryGroups),
  deliveryRuns: listOwn(call, call.office.deliveryRuns)
    .filter(({ DATE_ARRIVED, LOCATION_ID }) => isOpenOrOfToday(DATE_ARRIVED, LOCATION_ID))
    .map((run) => showRun(call.office, run)),
});

export const showRun = ({ tickets }: Office, run: OfficeRun): DriverRun => ({
  ...run,
  TICKETS: run.TICKETS.flatMap((id) => tickets.get(id) ?? []),
});

/** A register sends the address and who pays at the door; the rest is dispatch's, and stays when the ticket is edited. */
export function toDelivery(
  office: Office,
  ticket: Pick<TicketRecord, "LOCATION_ID" | "DATE_SCHEDULED" | "DELIVERY">,
  { ADDRESS, PAY_AT_DOOR }: Pick<Delivery, "ADDRESS" | "PAY_AT_DOOR">,
): Delivery {
  const minutes = Number(settingsOf(office, ticket.LOCATION_ID!).DELIVERY_ESTIMATE) || 0;
  const held = ticket.DELIVERY;
  return {
    ID: held?.ID ?? office.db.next("delivery", 700_001),
    DATE_STARTED: null,
    DATE_ARRIVED: null,
    DATE_DELIVERED: null,
    EMPLOYEE_ID: null,
    EMPLOYEE_NAME: null,
    DELIVERY_GROUP_ID: null,
    DELIVERY_GROUP_NAME: null,
    DELIVERY_RUN_ID: null,
    DRIVE: null,
    ...held,
    DATE_ESTIMATE: ticket.DATE_SCHEDULED ?? held?.DATE_ESTIMATE ?? Date.now() + minutes * MINUTE,
    ADDRESS,
    PAY_AT_DOOR: PAY_AT_DOOR ? 1 : 0,
  };
}

/** Dispatch lists an order until the end of the business day on which it was delivered. */
export const isDispatched = ({ DELIVERY, DATE_VOIDED, LOCATION_ID }: TicketRecord): boolean =>
  !!DELIVERY && !DATE_VOIDED && isOpenOrOfToday(DELIVERY.DATE_DELIVERED, LOCATION_ID!);

/** The night's deliveries show for an hour of the next business day. */
const isOpenOrOfToday = (end: Time | null, location: number) =>
  end == null || businessDay(end, location) >= businessDay(Date.now() - HOUR, location);

/** Those for the café's own drivers. */
export const listOrders = ({ office, location }: Call): DeliveryOrder[] =>
  office.tickets
    .filter(({ LOCATION_ID, DATE_VOIDED }) => LOCATION_ID === location.ID && !DATE_VOIDED)
    .filter(isDeliveryOrder)
    .filter(({ DELIVERY }) => !DELIVERY.DRIVE);

export const listUndelivered = (call: Call) => listOrders(call).filter(({ DELIVERY }) => !DELIVERY.DATE_DELIVERED);

/** The orders that the request names under this key, by their deliveries' ids. */
export function findOrders(call: Call, key: string): DeliveryOrder[] {
  const open = listUndelivered(call);
  const orders = call.list<number>(key).map((id) => open.find(({ DELIVERY }) => DELIVERY.ID === id));
  if (!orders.length || orders.includes(undefined)) {
    throw new Refusal("DELIVERY_INVALID", "One of these orders has been delivered or cancelled meanwhile.");
  }
  return orders as DeliveryOrder[];
}

export function changeDelivery({ tickets }: Office, { ID }: TicketRecord, fields: Partial<Delivery>): Delivery {
  const ticket = tickets.get(ID)!;
  return tickets.put({ ...ticket, DELIVERY: { ...ticket.DELIVERY!, ...fields } }).DELIVERY!;
}

/** Null: they are in no group from now on. */
export function putInGroup({ office, tell }: Call, orders: TicketRecord[], GROUP: DeliveryGroup | null): void {
  const fields = { DELIVERY_GROUP_ID: GROUP?.ID ?? null, DELIVERY_GROUP_NAME: GROUP?.NAME ?? null };
  const ORDERS = orders.map((order) => changeDelivery(office, order, fields));
  if (ORDERS.length) tell("DELIVERIES_ATTACHED", { GROUP, ORDERS });
}

type Place = Pick<Location, "LATITUDE" | "LONGITUDE">;
const toPoint = ({ LATITUDE, LONGITUDE }: Partial<Place>) => ({
  latitude: Number(LATITUDE) || 0,
  longitude: Number(LONGITUDE) || 0,
});

export const milesBetween = (from: Partial<Place>, to: Partial<Place>) =>
  getPreciseDistance(toPoint(from), toPoint(to)) / 1609.344;

export const zoneOf = (call: Call, place: Partial<Place>) =>
  listOwn(call, call.office.deliveryZones).find(
    ({ ENABLED, POINTS }) => ENABLED && POINTS.length >= 3 && isPointInPolygon(toPoint(place), POINTS.map(toPoint)),
  );
