import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState, type Section } from "../listSlice";

/** The settings screen's menu; `selected` is the open page. The settings themselves stand in `shop`. */
type SettingsState = ListSliceState<never, Section<{ ID: number; name: string }>>;

export default defineSlice<SettingsState>({
  ...emptyList,
  filter: { TYPE: [], PLATFORM: [], DATE_SENT: [], DATE_SCHEDULED: [] },
}).reducer();
