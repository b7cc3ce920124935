// What else happens here when an order or a daily tab of the older model comes.
import { logConsole } from "@/backoffice/log";
import { printNetworkReceipt } from "@/devices/printing/print";
import { getItems, LEGACY_PLATFORMS, type LegacyOrder } from "@/records/legacyOrders";
import { deviceSetting } from "@/records/settings";
import { SOUND_TYPE } from "@/records/sounds";
import { getContentContainer } from "@/running";
import { playSound } from "@/store/actions/devices/playSound";
import { addTally, changeDailyTab } from "@/store/actions/tickets/legacyOrders";
import { hasId } from "@/store/changeList";
import type { RootState, Thunk } from "@/store/reducer";
import { addOrder, hasOrder, updateOrder } from "@/store/slices/tickets";
import { parseFilter, whileNamed } from "@/values/filter";
import { parseIdDict } from "@/values/lists";
import { sendWebhook } from "./webhook";

/** An order was placed, or changed since. One that pays on a tab belongs to that alone. */
export const putOrder =
  (record: LegacyOrder): Thunk =>
  (dispatch, getState) => {
    if (dispatch(hasOrder(record.ID))) return void dispatch(updateOrder(record.ID, record));
    const order: LegacyOrder = { ...record, NAME: record.NAME || null };
    dispatch(sendWebhook("CHECKOUT", order));
    if (order.TAB_ID) return dispatch(addTally(order));
    const { MOBILE, REGISTER, KIOSK, WEB } = LEGACY_PLATFORMS;
    const isFromOutside = [MOBILE, KIOSK, WEB].includes(order.PLATFORM);
    if (isFromOutside || (order.PLATFORM === REGISTER && isForThisKitchen(order, getState()))) dispatch(ring());
    dispatch(addOrder(order));
    if (!order.FROM_TAB || order.NEEDS_PRINT) dispatch(printOrder(order));
  };

export const dailyTabUpdated =
  (tab: LegacyOrder): Thunk =>
  (dispatch, getState) => {
    const isJustSent = tab.DATE_SENT != null && getState().tickets.dailyTabs.find(hasId(tab.ID))?.DATE_SENT == null;
    if (isJustSent && isForThisKitchen(tab, getState())) dispatch(ring());
    dispatch(changeDailyTab(tab));
  };

/** Prints the ticket of the same id, if there is one. */
export const printOrder =
  ({ ID }: LegacyOrder): Thunk =>
  () =>
    void printNetworkReceipt(ID).catch((error) => logConsole("Error printing network receipt", error));

function isForThisKitchen(order: LegacyOrder, { shop, menu }: RootState): boolean {
  if (deviceSetting(shop.deviceSettings, "CHECKOUT_SOUND") !== "1") return false;
  const categories = whileNamed(parseFilter(deviceSetting(shop.deviceSettings, "TICKET_CATEGORIES")), menu.categories);
  return getItems(order, parseIdDict(menu.products), categories).length > 0;
}

/** Only where the kitchen's screen is in front. */
const ring = (): Thunk => (dispatch) => {
  if (getContentContainer()?.getCurrentRoute()?.name === "Tickets") dispatch(playSound(SOUND_TYPE.ORDER_INCOMING));
};
