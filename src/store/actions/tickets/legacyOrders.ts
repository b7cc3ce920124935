import type { LegacyOrder, LegacyOrderItem } from "@/records/legacyOrders";
import { change, hasId, remove, wholeNumber } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import {
  addOrder,
  hasOrder,
  removeOrder,
  updateDailyTab,
  updateDailyTabs,
  updateOrder,
  updateOrders,
} from "@/store/slices/tickets";
import { ignore } from "@/values/ignore";

// What the back office tells of orders and daily tabs of the older model. Those that aren't held are passed over.

/** An order was placed, or changed since. */
export const putOrder =
  (order: LegacyOrder): Thunk =>
  (dispatch) => {
    if (dispatch(hasOrder(order.ID))) dispatch(changeOrder(order.ID, order));
    else dispatch(addOrder(order));
  };

export const changeOrder =
  (id: number | string, fields: Partial<LegacyOrder>): Thunk =>
  (dispatch) =>
    void dispatch(updateOrder(id, fields)).catch(ignore);

export const dropOrder =
  (id: number | string): Thunk =>
  (dispatch) =>
    void dispatch(removeOrder(id)).catch(ignore);

/** Everything is made that wasn't ordered for later. */
export const completeOrders = (): Thunk => (dispatch, getState) => {
  const isDue = (order: LegacyOrder) => order.DATE_COMPLETED == null && order.DATE_SCHEDULED == null;
  const complete = (order: LegacyOrder) => ({ ...order, DATE_COMPLETED: Date.now() });
  dispatch(updateOrders(change(getState().tickets.orders, isDue, complete)));
};

export const addDailyTab =
  (tab: LegacyOrder): Thunk =>
  (dispatch, getState) => {
    const { dailyTabs } = getState().tickets;
    if (!dailyTabs.some(hasId(tab.ID))) dispatch(updateDailyTabs([...dailyTabs, tab]));
  };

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
    dispatch(updateDailyTab(tab.ID, { ...tab, ITEMS: tab.ITEMS.map(takeLine) }));
  };

export const removeDailyTab =
  (id: number | string): Thunk =>
  (dispatch, getState) =>
    dispatch(updateDailyTabs(remove(getState().tickets.dailyTabs, hasId(wholeNumber(id)))));
