import { createAction } from "@reduxjs/toolkit";
import { officeTime } from "@/backoffice/officeTime";
import type { Region } from "@/platform/map";
import type { DeliveryCard, DeliveryGroup, DeliveryZone, DriverRun } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import { change, hasId, merge, remove, replace, upsert, wholeNumber } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** The location's own deliveries, and how the delivery screen shows them. */
interface DeliveryState {
  /** The `ID`s of the deliveries picked. */
  selectedOrders: number[];
  /** The open time cards of the drivers on shift. */
  activeDrivers: Timesheet[];
  groups: DeliveryGroup[];
  zones: DeliveryZone[];
  runs: DriverRun[];
  /** What stands open on the screen. */
  card: DeliveryCard | null;
  /** The order shown in detail. */
  order: TicketRecord | null;
  /** The part of the map shown last. */
  region: Region | null;
  showDrivers: boolean;
  /** "unassigned", "groups", "routed", "delivered", "5", "10" or "20". */
  filter: string;
}

const { sets, merges, reducer } = defineSlice<DeliveryState>({
  selectedOrders: [],
  activeDrivers: [],
  groups: [],
  zones: [],
  runs: [],
  card: null,
  order: null,
  region: null,
  showDrivers: true,
  filter: "unassigned",
});

export const setDelivery = merges("SET_STATE");
export const updateDeliveryZones = sets("zones", "UPDATE_DELIVERY_ZONES");
export const updateDeliveryGroups = sets("groups", "UPDATE_DELIVERY_GROUPS");
export const setGroups = sets("groups", "SET_GROUPS");
export const updateDeliveryRuns = sets("runs", "UPDATE_DELIVERY_RUNS");
export const setActiveDrivers = sets("activeDrivers", "SET_ACTIVE_DRIVERS");
export const updateDeliveryFilter = sets("filter", "UPDATE_DELIVERY_FILTER");
export const updateDeliveryOrder = sets("order", "UPDATE_DELIVERY_ORDER");
export const updateDeliveryRegion = sets("region", "UPDATE_DELIVERY_REGION");
export const updateDeliveryShowDrivers = sets("showDrivers", "UPDATE_DELIVERY_SHOW_DRIVERS");
export const updateDeliveryCard = sets("card", "UPDATE_DELIVERY_CARD");
const byId = (orderId: number) => ({ payload: { orderId } });
export const selectOrder = createAction("SELECT_ORDER", byId);
export const deselectOrder = createAction("DESELECT_ORDER", byId);
export const clearSelectedOrders = createAction("CLEAR_SELECTED_ORDERS");

/** Takes the delivery's own `ID`, not its ticket's. */
export const toggleOrder =
  (orderId: number): Thunk =>
  (dispatch, getState) =>
    dispatch((getState().delivery.selectedOrders.includes(orderId) ? deselectOrder : selectOrder)(orderId));

export const addDeliveryZone =
  (zone: DeliveryZone): Thunk =>
  (dispatch, getState) =>
    dispatch(updateDeliveryZones(upsert(getState().delivery.zones, zone)));

export const saveDeliveryZone =
  (zone: DeliveryZone): Thunk =>
  (dispatch, getState) =>
    dispatch(updateDeliveryZones(replace(getState().delivery.zones, zone)));

export const addGroup =
  (group: DeliveryGroup): Thunk =>
  (dispatch, getState) => {
    const { groups } = getState().delivery;
    if (!groups.some(hasId(group.ID))) dispatch(setGroups([...groups, group]));
  };

export const removeGroup =
  ({ ID }: { ID: number | string }): Thunk =>
  (dispatch, getState) =>
    dispatch(updateDeliveryGroups(remove(getState().delivery.groups, hasId(wholeNumber(ID)))));

export const addDeliveryRun =
  (run: DriverRun): Thunk =>
  (dispatch, getState) => {
    const { runs } = getState().delivery;
    if (!runs.some(hasId(run.ID))) dispatch(updateDeliveryRuns([...runs, run]));
  };

/** Changes fields of a run. Its orders can be marked delivered with it, once the driver is back. */
export const saveDeliveryRun =
  (run: Partial<DriverRun> & Pick<DriverRun, "ID">, markDelivered = false): Thunk =>
  (dispatch, getState) => {
    const runs = merge(getState().delivery.runs, run);
    const isBack = markDelivered && run.DATE_ARRIVED !== null;
    dispatch(
      updateDeliveryRuns(
        isBack ? change(runs, hasId(run.ID), (held) => ({ ...held, TICKETS: deliver(held.TICKETS) })) : runs,
      ),
    );
  };

const deliver = (tickets: TicketRecord[]) =>
  change(
    tickets,
    ({ DELIVERY }) => DELIVERY?.DATE_DELIVERED === null,
    (ticket) => ({ ...ticket, DELIVERY: { ...ticket.DELIVERY!, DATE_DELIVERED: officeTime() } }),
  );

export const removeActiveDriver =
  ({ ID }: Pick<Timesheet, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(setActiveDrivers(remove(getState().delivery.activeDrivers, hasId(ID))));

export default reducer((on) => {
  on.addCase(selectOrder, (delivery, { payload: { orderId } }) =>
    delivery.selectedOrders.includes(orderId)
      ? delivery
      : { ...delivery, selectedOrders: [...delivery.selectedOrders, orderId] },
  );
  on.addCase(deselectOrder, (delivery, { payload: { orderId } }) => ({
    ...delivery,
    selectedOrders: delivery.selectedOrders.filter((id) => String(id) !== String(orderId)),
  }));
  on.addCase(clearSelectedOrders, (delivery) => ({ ...delivery, selectedOrders: [] }));
});
