import type { TicketRecord, TicketSearchFilter } from "@/records/tickets";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState, type Section } from "../listSlice";

/** Past tickets, a section a day. The delivery screen and the time clock select their own rows here, too. */
type TransactionState = Omit<ListSliceState<TicketRecord, Section<TicketRecord>>, "filter"> & {
  filter: TicketSearchFilter;
};

export default defineSlice<TransactionState>({
  ...emptyList,
  filter: { TICKET_TYPE_ID: [], PLATFORM: [], DATE_SCHEDULED: [], DATE_SENT: [] },
}).reducer();
