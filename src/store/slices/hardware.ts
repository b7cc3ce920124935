import type { PatronScan } from "@/records/customers";

import type { Drawing, Labeler, LegacyPrinter, NetworkPrinter } from "@/records/printers";
import type { CardReader } from "@/records/readers";
import type { TicketRecord } from "@/records/tickets";
import { append, changerOf, hasId, remove, replace, upsert, without, withoutAt } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** A slip that didn't come out, or not yet. It is saved as JSON. */
export type FailedPrint = {
  ID: number;
  printer: NetworkPrinter;
  /** What the notice calls it: "#42". */
  what: string;
  /** The `ID` of its order: when that is cancelled, nobody wants it any more. */
  ticket?: number;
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
  /** The internet reader reports "online"; null while it hasn't been heard of since the start. */
  wifiReader: boolean | null;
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

const { changes, sets, reducer } = defineSlice<HardwareState>({
  readers: [],
  connected: false,
  isSignedOut: false,
  reader: false,
  readerBattery: null,
  isPairing: false,
  wifiReader: null,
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
});

export const updateCardReaders = sets("readers", "UPDATE_CARD_READERS");
export const updateSocketConnected = changes("UPDATE_CONNECTED", ({ isSignedOut }, connected: boolean) => ({
  connected: connected && !isSignedOut,
}));
export const updateSignedOut = changes("UPDATE_SIGNED_OUT", ({ connected }, isSignedOut: boolean) => ({
  isSignedOut,
  connected: connected && !isSignedOut,
}));
export const updateReader = sets("reader", "UPDATE_READER");
export const updateReaderBattery = sets("readerBattery", "UPDATE_READER_BATTERY");
export const updatePairing = sets("isPairing", "UPDATE_PAIRING");
export const updateWifiReader = sets("wifiReader", "UPDATE_WIFI_READER");
export const updateUpdatePercent = sets("updatePercent", "UPDATE_UPDATE_PERCENT");
export const updatePrinters = sets("printers", "UPDATE_PRINTERS");
export const updateFailedPrints = sets("failedPrints", "UPDATE_FAILED_PRINTS");
export const updateRunningPrints = sets("runningPrints", "UPDATE_RUNNING_PRINTS");

export const updateAnnouncedSends = changes(
  "UPDATE_ANNOUNCED_SENDS",
  ({ lateSends }, announcedSends: string[] | null) => ({ announcedSends, lateSends: announcedSends ? lateSends : [] }),
);
export const updateLateSends = sets("lateSends", "UPDATE_LATE_SENDS");
export const updatePrinter = sets("printer", "UPDATE_PRINTER");
export const updateGiftCardBarcode = sets("giftCardBarcode", "UPDATE_GIFT_CARD_BARCODE");
export const updateScanData = sets("scanData", "UPDATE_SCAN_DATA");
export const updateScanning = sets("scanning", "UPDATE_SCANNING");
export const updateReaderStep = sets("readerStep", "UPDATE_READER_STEP");
export const updateConnectedPrinters = sets("connectedPrinters", "UPDATE_CONNECTED_PRINTERS");
export const updateLabelers = sets("labelers", "UPDATE_LABELERS");
export const updateTempLabels = sets("tempLabels", "UPDATE_TEMP_LABELS");
export const updateScale = sets("scale", "UPDATE_SCALE");
export const updateScan = sets("scan", "UPDATE_SCAN");
export const updateBypassReader = sets("bypassReader", "UPDATE_BYPASS_READER");
export const updateLocationEnabled = sets("locationEnabled", "UPDATE_LOCATION_ENABLED");

export const upsertCardReader = changerOf((state) => state.hardware.readers, updateCardReaders)(upsert<CardReader>);

const changePrinters = changerOf((state) => state.hardware.printers, updatePrinters);

export const addPrinter = changePrinters(append<LegacyPrinter>);
export const savePrinter = changePrinters(replace<LegacyPrinter>);
export const removePrinter = changePrinters(without<LegacyPrinter>);

const changeConnectedPrinters = changerOf((state) => state.hardware.connectedPrinters, updateConnectedPrinters);

export const addConnectedPrinter = changeConnectedPrinters(append<unknown>);
/** One entry at most. */
export const removeConnectedPrinter = changeConnectedPrinters((printers, printer: unknown) =>
  withoutAt(printers, printers.indexOf(printer)),
);

/** Nobody is to make this ticket any more: whatever has not come out of it yet never does. */
export const dropSlips =
  ({ ID }: Pick<TicketRecord, "ID">): Thunk =>
  (dispatch, getState) => {
    const { failedPrints, runningPrints, lateSends } = getState().hardware;
    const isIts = ({ ticket }: FailedPrint) => ticket === ID;
    if (failedPrints.some(isIts)) dispatch(updateFailedPrints(remove(failedPrints, isIts)));
    if (runningPrints.some(isIts)) dispatch(updateRunningPrints(remove(runningPrints, isIts)));
    if (lateSends.some(hasId(ID))) dispatch(updateLateSends(remove(lateSends, hasId(ID))));
  };

export default reducer();
