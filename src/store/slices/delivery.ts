import { officeTime } from "@/backoffice/officeTime";
import type { Region } from "@/platform/map";
import type { DeliveryCard, DeliveryGroup, DeliveryOrder, DeliveryZone, DriverRun } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import { changeDeliveries } from "../changeDeliveries";
import { appendNew, change, changerOf, hasId, merge, replace, upsert, wholeNumber, without } from "../changeList";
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

const { changes, sets, merges, reducer } = defineSlice<DeliveryState>({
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
const select = changes("SELECT_ORDER", ({ selectedOrders }, { orderId }: { orderId: number }) => ({
  selectedOrders: [...new Set([...selectedOrders, orderId])],
}));
const deselect = changes("DESELECT_ORDER", ({ selectedOrders }, { orderId }: { orderId: number }) => ({
  selectedOrders: selectedOrders.filter((id) => String(id) !== String(orderId)),
}));
export const clearSelectedOrders = changes("CLEAR_SELECTED_ORDERS", () => ({ selectedOrders: [] }));

/** These take the delivery's own `ID`, not its ticket's. */
export const selectOrder = (orderId: number) => select({ orderId });
export const deselectOrder = (orderId: number) => deselect({ orderId });
export const toggleOrder =
  (orderId: number): Thunk =>
  (dispatch, getState) =>
    dispatch((getState().delivery.selectedOrders.includes(orderId) ? deselectOrder : selectOrder)(orderId));

const changeZones = changerOf((state) => state.delivery.zones, updateDeliveryZones);

export const addDeliveryZone = changeZones(upsert<DeliveryZone>);
export const saveDeliveryZone = changeZones(replace<DeliveryZone>);
export const mergeDeliveryZone = changeZones(merge<DeliveryZone>);

const changeGroups = changerOf((state) => state.delivery.groups, updateDeliveryGroups);

export const addGroup = changeGroups(appendNew<DeliveryGroup>, { isQuiet: true });
export const removeGroup = changeGroups((groups, { ID }: { ID: number | string }) =>
  without(groups, { ID: wholeNumber(ID) }),
);

const changeRuns = changerOf((state) => state.delivery.runs, updateDeliveryRuns);

export const addDeliveryRun = changeRuns(appendNew<DriverRun>, { isQuiet: true });

/** Changes fields of a run. Its orders can be marked delivered with it, once the driver is back. */
export const saveDeliveryRun = changeRuns(
  (runs, run: Partial<DriverRun> & Pick<DriverRun, "ID">, markDelivered: boolean = false) => {
    const saved = merge(runs, run);
    if (!markDelivered || run.DATE_ARRIVED === null) return saved;
    const isOnWay = ({ DELIVERY }: DeliveryOrder) => DELIVERY.DATE_DELIVERED === null;
    const deliver = (tickets: TicketRecord[]) => changeDeliveries(tickets, isOnWay, { DATE_DELIVERED: officeTime() });
    return change(saved, hasId(run.ID), (held) => ({ ...held, TICKETS: deliver(held.TICKETS) }));
  },
);

const changeDrivers = changerOf((state) => state.delivery.activeDrivers, setActiveDrivers);
export const removeActiveDriver = changeDrivers(without<Timesheet>);

export default reducer();
