// The card readers of the location.
import type { BluetoothReader } from "@/platform/contracts";
import type { CardReader, ReaderLogEntry } from "@/records/readers";
import { listOf } from "./fillGaps";
import { request } from "./request";

export type ReaderFields = Pick<CardReader, "NAME" | "MODE" | "TYPE" | "TARGET_DEVICE_ID" | "SETTINGS"> & {
  /** What an internet reader shows while it waits to be paired. */
  CODE: string;
};

/** Archived ones, too. */
export const fetchReaders = () => listOf(request<CardReader[]>("readers"));

export const postReader = (fields: ReaderFields & { READER: BluetoothReader | null }) =>
  request<CardReader>("readers/", "POST", fields);

export const patchReader = (id: number, fields: ReaderFields) => request<CardReader>(`readers/${id}`, "PATCH", fields);

export const deleteReader = (id: number) => request(`readers/${id}`, "DELETE", {});

export const pairReaderAgain = (id: number, CODE: string) =>
  request<CardReader>(`readers/${id}/repair`, "POST", { CODE });

export const fetchReaderLog = (id: number) => listOf(request<ReaderLogEntry[]>(`readers/${id}/logs`));
