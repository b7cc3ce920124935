import type { Time } from "@/records/common";
import type { ReaderLink } from "@/records/readers";
import { defineSlice } from "../defineSlice";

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

const { sets, merges, reducer } = defineSlice<ConnectionState>({
  readerPingID: null,
  readerStatus: null,
  readerPingUnique: null,
  readerPings: {},
  ping: "",
});

export const updateConnection = merges("UPDATE_CONNECTION");
export const updateReaderPingID = sets("readerPingID", "UPDATE_READER_PING_ID");
export const updateReaderPingUnique = sets("readerPingUnique", "UPDATE_READER_PING_UNIQUE");
export const updateReaderStatus = sets("readerStatus", "UPDATE_READER_STATUS");
export const updateReaderPings = sets("readerPings", "UPDATE_READER_PINGS");
export const updateReaderPing = sets("ping", "UPDATE_READER_PING");

export default reducer();
