import type { DrawerRoute, ReceiptAssignment, ReceiptPrinter, ReceiptTemplate } from "@/records/printers";
import { changerOf, upsert } from "../changeList";
import { defineSlice } from "../defineSlice";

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

export const upsertReceipt = changerOf((state) => state.receipt.receipts, updateReceipts)(upsert<ReceiptTemplate>);

const changePrinters = changerOf((state) => state.receipt.printers, updateReceiptPrinters);
export const upsertReceiptPrinter = changePrinters(upsert<ReceiptPrinter>);

const changeDevices = changerOf((state) => state.receipt.devices, updateReceiptDevices);
export const upsertReceiptDevice = changeDevices(upsert<ReceiptAssignment>);

const changeDrawers = changerOf((state) => state.receipt.drawers ?? [], updateReceiptDrawers);
export const upsertReceiptDrawer = changeDrawers(upsert<DrawerRoute>);

export default reducer();
