import type { Cents, Flag, Time } from "./common";
import type { TicketRecord } from "./tickets";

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
