import type { Cents, Flag, Time } from "./common";
import type { CashDrawer, DriverBankOrder } from "./staff";
import type { Delivery, TicketRecord } from "./tickets";

export type DeliveryOrder = TicketRecord & { DELIVERY: Delivery };

export const isDeliveryOrder = (ticket: TicketRecord): ticket is DeliveryOrder => !!ticket.DELIVERY;

/** What the dispatch screen can show in the place of its map, beside a ticket. */
export const DELIVERY_CARD_TYPES = { SETTINGS: "teehee-settings-teehee" } as const;
export type DeliveryCard = (typeof DELIVERY_CARD_TYPES)["SETTINGS"];

/** The cash that a driver carries, with what they have delivered since they got it. */
export interface DriverBank extends CashDrawer {
  ORDERS: DriverBankOrder[];
}

export interface DeliveryZone {
  ID: number;
  NAME: string;
  /** Six hexadecimal digits without "#". */
  COLOR: string;
  ENABLED: Flag;
  /** The corners; with fewer than three it covers nothing. */
  POINTS: { LATITUDE: number; LONGITUDE: number }[];
  MIN_ORDER: Cents;
  DELIVERY_FEE: Cents;
  DELIVERY_FEE_MILE: Cents;
  DELIVERY_COMPENSATION: Cents;
  MILE_COMPENSATION: Cents;
}

/** Orders that wait for a driver together. */
export interface DeliveryGroup {
  ID: number;
  NAME: string;
  COLOR: string;
  DATE_CREATED: Time;
}

/** One trip of a driver. */
export interface DriverRun {
  ID: number;
  EMPLOYEE_ID: number;
  TIMESHEET_ID: number;
  TICKETS: TicketRecord[];
  DATE_STARTED: Time;
  DATE_ESTIMATE: Time | null;
  /** Null while the driver is out. */
  DATE_ARRIVED: Time | null;
}
