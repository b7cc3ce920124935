import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Time } from "@/records/common";
import type { ReaderLink } from "@/records/readers";

/** A question to the customer-facing reader that waits for its answer. */
export interface ReaderPing {
  UNIQUE_ID: string;
  DATE_CREATED: Time;
}

/** How well the link to the customer-facing reader works. */
interface ConnectionState {
  /** The running ping loop. */
  readerPingID: number | null;
  /** Null: not graded yet. */
  readerStatus: ReaderLink | null;
  readerPingUnique: string | null;
  /** Those unanswered, by `UNIQUE_ID`. */
  readerPings: Record<string, ReaderPing>;
  /** The companion display's answer times, as text. */
  ping: string;
}

const initialState: ConnectionState = {
  readerPingID: null,
  readerStatus: null,
  readerPingUnique: null,
  readerPings: {},
  ping: "",
};

export const updateConnection = createAction<Partial<ConnectionState>>("UPDATE_CONNECTION");
export const updateReaderPingID = createAction<number | null>("UPDATE_READER_PING_ID");
export const updateReaderPingUnique = createAction<string | null>("UPDATE_READER_PING_UNIQUE");
export const updateReaderStatus = createAction<ReaderLink | null>("UPDATE_READER_STATUS");
export const updateReaderPings = createAction<Record<string, ReaderPing>>("UPDATE_READER_PINGS");
export const updateReaderPing = createAction<string>("UPDATE_READER_PING");

export default createReducer(initialState, (on) => {
  on.addCase(updateConnection, (connection, { payload }) => ({ ...connection, ...payload }));
  on.addCase(updateReaderPingID, (connection, { payload }) => ({ ...connection, readerPingID: payload }));
  on.addCase(updateReaderPingUnique, (connection, { payload }) => ({ ...connection, readerPingUnique: payload }));
  on.addCase(updateReaderStatus, (connection, { payload }) => ({ ...connection, readerStatus: payload }));
  on.addCase(updateReaderPings, (connection, { payload }) => ({ ...connection, readerPings: payload }));
  on.addCase(updateReaderPing, (connection, { payload }) => ({ ...connection, ping: payload }));
});
