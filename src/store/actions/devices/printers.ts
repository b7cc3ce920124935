// The legacy printers and the label printers. No event tells of them: the replies change the store.
import { request } from "@/backoffice/request";
import type { Method } from "@/backoffice/transport";
import type { Labeler, LegacyPrinter } from "@/records/printers";
import { without } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { addPrinter, removePrinter, savePrinter } from "@/store/slices/hardware";
import { addLabeler, updateLabelDevices, updateLabeler } from "@/store/slices/label";
import { whileBound } from "@/store/whileBound";
import { writeUntold } from "./writeUntold";

/** Says who has changed it. */
const writePrinter =
  (path: string, method: Method, fields: Partial<LegacyPrinter>): Thunk<Promise<LegacyPrinter>> =>
  (dispatch, getState) => {
    const { auth, shop } = getState();
    const body = { ...fields, ALTER_ACCOUNT_ID: auth.account?.ID ?? null, ALTER_DEVICE_ID: shop.device?.ID };
    return dispatch(writeUntold(path, method, body));
  };

export const createLegacyPrinter =
  (fields: Partial<LegacyPrinter>): Thunk<Promise<void>> =>
  async (dispatch) =>
    dispatch(addPrinter(await dispatch(writePrinter("partner/printers", "POST", fields))));

export const changeLegacyPrinter =
  (id: number, fields: Partial<LegacyPrinter>): Thunk<Promise<void>> =>
  async (dispatch) =>
    dispatch(savePrinter(await dispatch(writePrinter(`partner/printers/${id}`, "PATCH", fields))));

export const deleteLegacyPrinter =
  (ID: number): Thunk<Promise<void>> =>
  async (dispatch) => {
    await dispatch(writeUntold(`partner/printers/${ID}`, "DELETE", {}));
    dispatch(removePrinter({ ID }));
  };

export const loadLabelers = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const labelers = await whileBound(getState, request<Labeler[] | null>("labels/devices/active"));
  dispatch(updateLabelDevices(labelers ?? []));
};

/** Without an id it is a new one. */
export const saveLabeler =
  (id: number | undefined, fields: Omit<Labeler, "ID">): Thunk<Promise<void>> =>
  async (dispatch) => {
    const send = (path: string, method: Method) => dispatch(writeUntold<Labeler>(path, method, fields));
    if (id === undefined) dispatch(addLabeler(await send("labels/devices", "POST")));
    else dispatch(updateLabeler(await send(`labels/devices/${id}`, "PATCH")));
  };

export const removeLabeler =
  (id: number): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(writeUntold(`labels/devices/${id}`, "DELETE", {}));
    dispatch(updateLabelDevices(without(getState().label.devices, { ID: id })));
  };
