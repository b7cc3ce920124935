import { createAction, createReducer } from "@reduxjs/toolkit";
import type { PatronScan } from "@/records/customers";

import type { Drawing, Labeler, LegacyPrinter, NetworkPrinter } from "@/records/printers";
import type { CardReader } from "@/records/readers";
import type { TicketRecord } from "@/records/tickets";
import { hasId, remove, replace, upsert } from "../changeList";
import type { Thunk } from "../reducer";

/** A slip that didn't come out, or not yet. It is saved as JSON. */
export type FailedPrint = {
  ID: number;
  printer: NetworkPrinter;
  /** What the notice calls it: "#42". */
  what: string;
  /** Why not, where that wasn't the printer's fault. While it prints: what is said after a restart. */
  problem?: string;
} & ({ bytes: number[] } | { drawing: Drawing });

/** The devices around this one, and its own connection. */
export interface HardwareState {
  /** The location's card readers. */
  readers: CardReader[];
  /** Online: the back office's real-time connection stands, and it answers this device. */
  connected: boolean;
  /** The back office has ended the sign-in, and refuses whatever it is asked: the device works as without a connection. */
  isSignedOut: boolean;
  /** The Bluetooth reader is connected. */
  reader: boolean;
  /** Its battery, 0 to 1; null while it hasn't told. */
  readerBattery: number | null;
  /** Somebody looks for a new Bluetooth reader: nothing else may use their SDK. */
  isPairing: boolean;
  /** The internet reader reports "online". */
  wifiReader: boolean;
  /** How much of a reader's software update is installed, 0 to 1; null: none under way. */
  updatePercent: number | null;
  /** The location's network printers. */
  printers: LegacyPrinter[];
  /** What they didn't print, the oldest first, until it is printed or dismissed. */
  failedPrints: FailedPrint[];
  /** What they are printing. After a restart it counts as failed. */
  runningPrints: FailedPrint[];
  /** The latest sends to the kitchen that need no slip any more; null until the device has seen its location's tickets. */
  announcedSends: string[] | null;
  /** Sends to the kitchen that this device has missed, and that are too old to print unasked. A restart finds them again. */
  lateSends: TicketRecord[];
  /** The address of a Bluetooth receipt printer. */
  printer: string | null;
  /** A gift card's code, scanned on the customer's side. */
  giftCardBarcode: string | null;
  /** The customer who scanned this register's code. */
  scanData: PatronScan | null;
  /** The gift card dialog waits for the barcode screen. */
  scanning: boolean;
  readerStep: number;
  connectedPrinters: unknown[];
  labelers: Labeler[];
  tempLabels: unknown[];
  scale: unknown;
  scan: unknown;
  bypassReader: boolean;
  locationEnabled: boolean;
}

const initialState: HardwareState = {
  readers: [],
  connected: false,
  isSignedOut: false,
  reader: false,
  readerBattery: null,
  isPairing: false,
  wifiReader: false,
  updatePercent: null,
  printers: [],
  failedPrints: [],
  runningPrints: [],
  announcedSends: null,
  lateSends: [],
  printer: null,
  giftCardBarcode: null,
  scanData: null,
  scanning: false,
  readerStep: 0,
  connectedPrinters: [],
  labelers: [],
  tempLabels: [],
  scale: null,
  scan: null,
  bypassReader: false,
  locationEnabled: false,
};

export const updateCardReaders = createAction<CardReader[]>("UPDATE_CARD_READERS");
export const updateSocketConnected = createAction<boolean>("UPDATE_CONNECTED");
export const updateSignedOut = createAction<boolean>("UPDATE_SIGNED_OUT");
export const updateReader = createAction<boolean>("UPDATE_READER");
export const updateReaderBattery = createAction<number | null>("UPDATE_READER_BATTERY");
export const updatePairing = createAction<boolean>("UPDATE_PAIRING");
export const updateWifiReader = createAction<boolean>("UPDATE_WIFI_READER");
export const updateUpdatePercent = createAction<number | null>("UPDATE_UPDATE_PERCENT");
export const updatePrinters = createAction<LegacyPrinter[]>("UPDATE_PRINTERS");
export const updateFailedPrints = createAction<FailedPrint[]>("UPDATE_FAILED_PRINTS");
export const updateRunningPrints = createAction<FailedPrint[]>("UPDATE_RUNNING_PRINTS");

export const updateAnnouncedSends = createAction<string[] | null>("UPDATE_ANNOUNCED_SENDS");
export const updateLateSends = createAction<TicketRecord[]>("UPDATE_LATE_SENDS");
export const updatePrinter = createAction<string | null>("UPDATE_PRINTER");
export const updateGiftCardBarcode = createAction<string | null>("UPDATE_GIFT_CARD_BARCODE");
export const updateScanData = createAction<PatronScan | null>("UPDATE_SCAN_DATA");
export const updateScanning = createAction<boolean>("UPDATE_SCANNING");
export const updateReaderStep = createAction<number>("UPDATE_READER_STEP");
export const updateConnectedPrinters = createAction<unknown[]>("UPDATE_CONNECTED_PRINTERS");
export const updateLabelers = createAction<Labeler[]>("UPDATE_LABELERS");
export const updateTempLabels = createAction<unknown[]>("UPDATE_TEMP_LABELS");
export const updateScale = createAction<unknown>("UPDATE_SCALE");
export const updateScan = createAction<unknown>("UPDATE_SCAN");
export const updateBypassReader = createAction<boolean>("UPDATE_BYPASS_READER");
export const updateLocationEnabled = createAction<boolean>("UPDATE_LOCATION_ENABLED");

export const upsertCardReader =
  (reader: CardReader): Thunk =>
  (dispatch, getState) =>
    dispatch(updateCardReaders(upsert(getState().hardware.readers, reader)));

export const addPrinter =
  (printer: LegacyPrinter): Thunk =>
  (dispatch, getState) =>
    dispatch(updatePrinters([...getState().hardware.printers, printer]));

export const savePrinter =
  (printer: LegacyPrinter): Thunk =>
  (dispatch, getState) =>
    dispatch(updatePrinters(replace(getState().hardware.printers, printer)));

export const removePrinter =
  ({ ID }: Pick<LegacyPrinter, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updatePrinters(remove(getState().hardware.printers, hasId(ID))));

export const addConnectedPrinter =
  (printer: unknown): Thunk =>
  (dispatch, getState) =>
    dispatch(updateConnectedPrinters([...getState().hardware.connectedPrinters, printer]));

/** Nobody is to make this ticket any more: whatever has not come out of it yet never does. */
export const dropSlips =
  ({ ID, TICKET_NUMBER }: TicketRecord): Thunk =>
  (dispatch, getState) => {
    const { failedPrints, runningPrints, lateSends } = getState().hardware;
    const isIts = ({ what }: FailedPrint) => what.endsWith(`#${TICKET_NUMBER}`);
    if (failedPrints.some(isIts)) dispatch(updateFailedPrints(remove(failedPrints, isIts)));
    if (runningPrints.some(isIts)) dispatch(updateRunningPrints(remove(runningPrints, isIts)));
    if (lateSends.some(hasId(ID))) dispatch(updateLateSends(remove(lateSends, hasId(ID))));
  };

/** One entry at most. */
export const removeConnectedPrinter =
  (printer: unknown): Thunk =>
  (dispatch, getState) => {
    const { connectedPrinters } = getState().hardware;
    const index = connectedPrinters.indexOf(printer);
    dispatch(updateConnectedPrinters(connectedPrinters.filter((_, position) => position !== index)));
  };

export default createReducer(initialState, (on) => {
  on.addCase(updateCardReaders, (hardware, { payload }) => ({ ...hardware, readers: payload }));
  on.addCase(updateSocketConnected, (hardware, { payload }) => ({
    ...hardware,
    connected: payload && !hardware.isSignedOut,
  }));
  on.addCase(updateSignedOut, (hardware, { payload }) => ({
    ...hardware,
    isSignedOut: payload,
    connected: hardware.connected && !payload,
  }));
  on.addCase(updateReader, (hardware, { payload }) => ({ ...hardware, reader: payload }));
  on.addCase(updateReaderBattery, (hardware, { payload }) => ({ ...hardware, readerBattery: payload }));
  on.addCase(updatePairing, (hardware, { payload }) => ({ ...hardware, isPairing: payload }));
  on.addCase(updateWifiReader, (hardware, { payload }) => ({ ...hardware, wifiReader: payload }));
  on.addCase(updateUpdatePercent, (hardware, { payload }) => ({ ...hardware, updatePercent: payload }));
  on.addCase(updatePrinters, (hardware, { payload }) => ({ ...hardware, printers: payload }));
  on.addCase(updateFailedPrints, (hardware, { payload }) => ({ ...hardware, failedPrints: payload }));
  on.addCase(updateRunningPrints, (hardware, { payload }) => ({ ...hardware, runningPrints: payload }));
  on.addCase(updateAnnouncedSends, (hardware, { payload }) => ({
    ...hardware,
    announcedSends: payload,
    lateSends: payload ? hardware.lateSends : [],
  }));
  on.addCase(updateLateSends, (hardware, { payload }) => ({ ...hardware, lateSends: payload }));
  on.addCase(updatePrinter, (hardware, { payload }) => ({ ...hardware, printer: payload }));
  on.addCase(updateGiftCardBarcode, (hardware, { payload }) => ({ ...hardware, giftCardBarcode: payload }));
  on.addCase(updateScanData, (hardware, { payload }) => ({ ...hardware, scanData: payload }));
  on.addCase(updateScanning, (hardware, { payload }) => ({ ...hardware, scanning: payload }));
  on.addCase(updateReaderStep, (hardware, { payload }) => ({ ...hardware, readerStep: payload }));
  on.addCase(updateConnectedPrinters, (hardware, { payload }) => ({ ...hardware, connectedPrinters: payload }));
  on.addCase(updateLabelers, (hardware, { payload }) => ({ ...hardware, labelers: payload }));
  on.addCase(updateTempLabels, (hardware, { payload }) => ({ ...hardware, tempLabels: payload }));
  on.addCase(updateScale, (hardware, { payload }) => ({ ...hardware, scale: payload }));
  on.addCase(updateScan, (hardware, { payload }) => ({ ...hardware, scan: payload }));
  on.addCase(updateBypassReader, (hardware, { payload }) => ({ ...hardware, bypassReader: payload }));
  on.addCase(updateLocationEnabled, (hardware, { payload }) => ({ ...hardware, locationEnabled: payload }));
});
