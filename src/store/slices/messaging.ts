import type { SupportText } from "@/records/shop";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";

/** Text messages with customers; `selected` is a customer's phone number. */
export interface MessagingState extends ListSliceState<SupportText> {
  /** What stands open on the screen besides the conversation. */
  card: number | string | null;
}

export default defineSlice<MessagingState>({
  ...emptyList,
  card: null,
  filter: { TYPE: [], PLATFORM: [] },
}).reducer();
