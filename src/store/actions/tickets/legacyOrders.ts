import { officeTime } from "@/backoffice/officeTime";
import type { LegacyOrder, LegacyOrderItem } from "@/records/legacyOrders";
import { appendNew, change, changerOf, hasId, remove, upsert, wholeNumber } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { updateDailyTab, updateDailyTabs, updateOrders, updateTabs } from "@/store/slices/tickets";

// What the back office tells of orders and daily tabs of the older model. Those that aren't held are passed over.

const changeOrders = changerOf((state) => state.tickets.orders, updateOrders);
const changeDailyTabs = changerOf((state) => state.tickets.dailyTabs, updateDailyTabs);

/** Everything is made that wasn't ordered for later. */
export const completeOrders = changeOrders((orders) => {
  const isDue = (order: LegacyOrder) => order.DATE_COMPLETED == null && order.DATE_SCHEDULED == null;
  return change(orders, isDue, { DATE_COMPLETED: officeTime() });
});

/** One line of an order or, with the `TYPE` "TAB", of a daily tab. */
export interface LegacyLine {
  ID: number | string;
  ORDER: number | string;
  TYPE?: string;
}

export const changeLine = ({ ID, ORDER, TYPE }: LegacyLine, fields: Partial<LegacyOrderItem>): Thunk => {
  const isTab = TYPE === "TAB";
  const isLine = (line: LegacyOrderItem) => line[isTab ? "ITEM_ID" : "ID"] === wholeNumber(ID);
  const holdsIt = (order: LegacyOrder) => order.ID === wholeNumber(ORDER) && order.ITEMS?.some(isLine);
  const changed = (order: LegacyOrder) => ({ ...order, ITEMS: change(order.ITEMS, isLine, fields) });
  const changeList = isTab ? changeDailyTabs : changeOrders;
  return changeList((list) => change(list, holdsIt, changed), { isQuiet: true })();
};

/** A payment on a tab. It counts once, also when it is told twice. */
export const addTally = changerOf(
  (state) => state.tickets.tabs,
  updateTabs,
)((tabs, payment: LegacyOrder) => {
  const add = (tab: LegacyOrder) => ({ ...tab, TALLIES: upsert(tab.TALLIES ?? [], { ...payment, PAYOFF_ID: null }) });
  return change(tabs, hasId(payment.TAB_ID), add);
});

export const addDailyTab = changeDailyTabs(appendNew<LegacyOrder>);
export const removeDailyTab = changeDailyTabs((tabs, id: number | string) => remove(tabs, hasId(wholeNumber(id))));

/** All that an update changes of a daily tab, beside its lines and its delivery's group. */
const UPDATED =
  `DATE_SENT DATE_COMPLETED DATE_STARTED DELIVERY_ID DELIVERY_GROUP_NAME LINE_ONE LINE_TWO CITY STATE ZIPCODE
  DELIVERY_NOTES LATITUDE LONGITUDE EMPLOYEE_ID EMPLOYEE_NAME DATE_DELIVERED DATE_ESTIMATE TICKET_NUMBER`.split(/\s+/);

/** A line that came after the tab was first sent is marked from then on, and keeps when it was sent and started. */
export const changeDailyTab =
  (tab: LegacyOrder): Thunk =>
  (dispatch, getState) => {
    const held = getState().tickets.dailyTabs.find(hasId(tab.ID));
    if (!held) return;
    const takeLine = (line: LegacyOrderItem): LegacyOrderItem => {
      const known = held.ITEMS.find(({ DAILY_ITEM_ID }) => DAILY_ITEM_ID === line.DAILY_ITEM_ID);
      if (!known) return tab.DATE_SENT == null ? line : { ...line, NEW_ITEM: true };
      const { NEW_ITEM, DATE_SENT, DATE_STARTED } = known;
      return NEW_ITEM ? { ...line, NEW_ITEM, DATE_SENT, DATE_STARTED } : line;
    };
    const fields = Object.fromEntries(UPDATED.map((name) => [name, tab[name]]));
    const DELIVERY = held.DELIVERY &&
      tab.DELIVERY && { ...held.DELIVERY, DELIVERY_GROUP_ID: tab.DELIVERY.DELIVERY_GROUP_ID };
    dispatch(updateDailyTab(tab.ID, { ...fields, ...(DELIVERY && { DELIVERY }), ITEMS: tab.ITEMS.map(takeLine) }));
  };
