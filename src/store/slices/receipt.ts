import { createAction, createReducer } from "@reduxjs/toolkit";
import type { DrawerRoute, ReceiptAssignment, ReceiptPrinter, ReceiptTemplate } from "@/records/printers";
import { upsert } from "../changeList";
import type { Thunk } from "../reducer";

/** What prints receipt templates where. Archived records stay, with their `DATE_ARCHIVED`. */
export interface ReceiptState {
  receipts: ReceiptTemplate[];
  printers: ReceiptPrinter[];
  /** Which template prints on which printer. */
  devices: ReceiptAssignment[];
  /** Which printer's cash drawer opens for which device. */
  drawers: DrawerRoute[];
}

const initialState: ReceiptState = { receipts: [], printers: [], devices: [], drawers: [] };

export const updateReceipt = createAction<Partial<ReceiptState>>("UPDATE_RECEIPT");
export const updateReceipts = createAction<ReceiptTemplate[]>("UPDATE_RECEIPTS");
export const updateReceiptPrinters = createAction<ReceiptPrinter[]>("UPDATE_RECEIPT_PRINTERS");
export const updateReceiptDevices = createAction<ReceiptAssignment[]>("UPDATE_RECEIPT_DEVICES");
export const updateReceiptDrawers = createAction<DrawerRoute[]>("UPDATE_RECEIPT_DRAWERS");

export const upsertReceipt =
  (template: ReceiptTemplate): Thunk =>
  (dispatch, getState) =>
    dispatch(updateReceipts(upsert(getState().receipt.receipts, template)));

export const upsertReceiptPrinter =
  (printer: ReceiptPrinter): Thunk =>
  (dispatch, getState) =>
    dispatch(updateReceiptPrinters(upsert(getState().receipt.printers, printer)));

export const upsertReceiptDevice =
  (assignment: ReceiptAssignment): Thunk =>
  (dispatch, getState) =>
    dispatch(updateReceiptDevices(upsert(getState().receipt.devices, assignment)));

export const upsertReceiptDrawer =
  (route: DrawerRoute): Thunk =>
  (dispatch, getState) =>
    dispatch(updateReceiptDrawers(upsert(getState().receipt.drawers ?? [], route)));

export default createReducer(initialState, (on) => {
  on.addCase(updateReceipt, (receipt, { payload }) => ({ ...receipt, ...payload }));
  on.addCase(updateReceipts, (receipt, { payload }) => ({ ...receipt, receipts: payload }));
  on.addCase(updateReceiptPrinters, (receipt, { payload }) => ({ ...receipt, printers: payload }));
  on.addCase(updateReceiptDevices, (receipt, { payload }) => ({ ...receipt, devices: payload }));
  on.addCase(updateReceiptDrawers, (receipt, { payload }) => ({ ...receipt, drawers: payload }));
});
