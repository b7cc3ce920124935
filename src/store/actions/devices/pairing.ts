import { request } from "@/backoffice/request";
import type { CardReader } from "@/records/readers";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { upsertCardReader } from "@/store/slices/hardware";
import { mergeDeviceSettings } from "@/store/slices/shop";
import { ignore } from "@/values/ignore";
import { catchUp } from "../session/catchUp";
import { writeUntold } from "./writeUntold";

/** Simple mode: binds the internet reader that shows this code straight to this device, without a record. */
export const pairSimpleReader =
  (CODE: string): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const body = { CODE, LABEL: getState().shop.location?.NAME };
    const store = (WIFI_READER: string) => mergeDeviceSettings({ WIFI_READER });
    return dispatch(writeUntold(request<string>("partner/reader", "POST", body), store));
  };

export const removeSimpleReader = () =>
  writeUntold(request("partner/reader", "DELETE", {}), () => mergeDeviceSettings({ WIFI_READER: null }));

/**
 * A reader was paired, changed or removed. Where it is or was the one that takes this device's payments, the back office
 * has changed `WIFI_READER` with it, and no event tells a device's settings.
 */
export const takeCardReader =
  (reader: CardReader): Thunk =>
  (dispatch, getState) => {
    const { hardware, shop } = getState();
    const isOwn = (one?: CardReader) => one?.MODE === "POS" && one.TARGET_DEVICE_ID === shop.device?.ID;
    dispatch(upsertCardReader(reader));
    if (isOwn(reader) || isOwn(hardware.readers.find(hasId(reader.ID)))) dispatch(catchUp()).catch(ignore);
  };
