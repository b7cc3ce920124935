import type { DrawerRoute, ReceiptAssignment, ReceiptPrinter, ReceiptTemplate } from "@/records/printers";
import { upsert } from "../changeList";
import { defineSlice } from "../defineSlice";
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

const { sets, merges, reducer } = defineSlice<ReceiptState>({ receipts: [], printers: [], devices: [], drawers: [] });

export const updateReceipt = merges("UPDATE_RECEIPT");
export const updateReceipts = sets("receipts", "UPDATE_RECEIPTS");
export const updateReceiptPrinters = sets("printers", "UPDATE_RECEIPT_PRINTERS");
export const updateReceiptDevices = sets("devices", "UPDATE_RECEIPT_DEVICES");
export const updateReceiptDrawers = sets("drawers", "UPDATE_RECEIPT_DRAWERS");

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

export default reducer();
