// The legacy printers and the label printers. No event tells of them: the replies change the store.
import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import type { Method } from "@/backoffice/transport";
import type { Labeler, LegacyPrinter } from "@/records/printers";
import type { Thunk } from "@/store/reducer";
import { addPrinter, removePrinter, savePrinter } from "@/store/slices/hardware";
import { addLabeler, dropLabeler, updateLabelDevices, updateLabeler } from "@/store/slices/label";
import { storeReply } from "@/store/whileBound";
import { writeUntold } from "./writeUntold";

/** Says who has changed it. */
const writePrinter =
  (path: string, method: Method, fields: Partial<LegacyPrinter>, store: typeof savePrinter): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const { auth, shop } = getState();
    const body = { ...fields, ALTER_ACCOUNT_ID: auth.account?.ID ?? null, ALTER_DEVICE_ID: shop.device?.ID };
    return dispatch(writeUntold(request<LegacyPrinter>(path, method, body), store));
  };

export const createLegacyPrinter = (fields: Partial<LegacyPrinter>) =>
  writePrinter("partner/printers", "POST", fields, addPrinter);

export const changeLegacyPrinter = (id: number, fields: Partial<LegacyPrinter>) =>
  writePrinter(`partner/printers/${id}`, "PATCH", fields, savePrinter);

export const deleteLegacyPrinter = (ID: number) =>
  writeUntold(request(`partner/printers/${ID}`, "DELETE", {}), () => removePrinter({ ID }));

export const loadLabelers = () => storeReply(listOf(request<Labeler[]>("labels/devices/active")), updateLabelDevices);

/** Without an id it is a new one. */
export const saveLabeler = (id: number | undefined, fields: Omit<Labeler, "ID">) =>
  id === undefined
    ? writeUntold(request<Labeler>("labels/devices", "POST", fields), addLabeler)
    : writeUntold(request<Labeler>(`labels/devices/${id}`, "PATCH", fields), updateLabeler);

export const removeLabeler = (ID: number) =>
  writeUntold(request(`labels/devices/${ID}`, "DELETE", {}), () => dropLabeler({ ID }));
