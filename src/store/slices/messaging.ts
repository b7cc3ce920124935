import { createReducer } from "@reduxjs/toolkit";
import type { SupportText } from "@/records/shop";
import { emptyList, type ListSliceState } from "../listSlice";

/** Text messages with customers; `selected` is a customer's phone number. */
export interface MessagingState extends Omit<ListSliceState<SupportText>, "serverData"> {
  /** What stands open on the screen besides the conversation. */
  card: number | string | null;
}

const { serverData: _, ...list } = emptyList;
const initialState: MessagingState = { ...list, card: null, filter: { TYPE: [], PLATFORM: [] } };

export default createReducer(initialState, () => {});
