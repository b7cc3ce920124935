import { createReducer } from "@reduxjs/toolkit";
import { emptyList, type ListSliceState, type Section } from "../listSlice";

/** The settings screen's menu; `selected` is the open page. The settings themselves stand in `shop`. */
type SettingsState = Omit<ListSliceState<never, Section<{ ID: number; name: string }>>, "serverData">;

const { serverData: _, ...list } = emptyList;
const initialState: SettingsState = {
  ...list,
  filter: { TYPE: [], PLATFORM: [], DATE_SENT: [], DATE_SCHEDULED: [] },
};

export default createReducer(initialState, () => {});
