// Dispatch at the back office. Orders go by their `DELIVERY.ID`; what a call changes comes back as events.
import type { Cents } from "@/records/common";
import type { DeliveryGroup, DeliveryZone, DriverBank } from "@/records/delivery";
import { request } from "./request";

/**
 * Both the employee and the orders go in the body, so one call claims several orders for one
 * person. `assignGroup` does the same for a whole group, by path.
 */
export const claimOrders = (EMPLOYEE_ID: number, ORDERS: number[]) =>
  request("delivery/claim", "POST", { EMPLOYEE_ID, ORDERS });
export const resetOrders = (ORDERS: number[]) => request("delivery/reset", "POST", { ORDERS });

/**
 * The group starts with a name and a colour alone; orders join it through `attachOrders`, by the
 * `ID` of this answer.
 */
export const createGroup = (NAME: string, COLOR: string) =>
  request<DeliveryGroup>("delivery/groups", "POST", { NAME, COLOR });
export const attachOrders = (group: number, ORDERS: number[]) =>
  request(`delivery/group/${group}/attach`, "POST", { ORDERS });
/**
 * Names no group, so the orders may come from several. The field is `ORDER_IDS` here, where the
 * calls above send `ORDERS`.
 */
export const ungroupOrders = (ORDER_IDS: number[]) => request("orders/ungroup", "POST", { ORDER_IDS });
export const assignGroup = (group: number, employee: number) =>
  request(`delivery/group/${group}/assign/${employee}`, "POST", {});
export const deleteGroup = (group: number) => request(`delivery/group/${group}`, "DELETE", {});

/**
 * A run has no ID of its own here: the employee names it, and the same path starts it with POST
 * and ends it with DELETE.
 */
export const startRun = (employee: number) => request(`delivery/run/${employee}`, "POST", {});
export const endRun = (employee: number) => request(`delivery/run/${employee}`, "DELETE", {});

/**
 * Goes by PIN, unlike the runs and groups, which take the employee's number.
 */
export const addDriver = (driver: { PIN: string; COLOR: string; DRAWER_ID?: number }) =>
  request("delivery/driver", "POST", driver);
/** A driver who holds a bank stays one until a second call brings its `AMOUNT`. */
export const removeDriver = (driver: { PIN: string; AMOUNT?: Cents; DRAWER_ID?: number }) =>
  request<{ NEEDS_CASH?: boolean; DRAWER?: DriverBank } | null>("delivery/driver", "DELETE", driver);

/**
 * Without colour and outline, so that saving the fields can't overwrite either: the colour is
 * given at creation, the outline through `saveZonePoints`.
 */
export type ZoneFields = Omit<DeliveryZone, "ID" | "COLOR" | "POINTS">;

export const createZone = (zone: ZoneFields & Pick<DeliveryZone, "COLOR">) =>
  request<DeliveryZone>("delivery/zones", "POST", zone);
/** Answers with the whole zone. */
export const saveZone = (id: number, zone: ZoneFields) => request<DeliveryZone>(`delivery/zones/${id}`, "PATCH", zone);
/**
 * A whole zone can be passed, but only its points are sent.
 */
export const saveZonePoints = ({ ID, POINTS }: Pick<DeliveryZone, "ID" | "POINTS">) =>
  request(`delivery/zones/${ID}/points`, "POST", { POINTS });

/**
 * The field says "disabled": "1" pauses the orders and "0" takes them again.
 */
export const pauseMobileOrders = (MOBILE_ORDERS_TEMP_DISABLED: "0" | "1") =>
  request("hours/mobile-ordering", "PATCH", { MOBILE_ORDERS_TEMP_DISABLED });
