import { createAction, createReducer } from "@reduxjs/toolkit";
import dayjs from "dayjs";
import type { Time } from "@/records/common";
import { emptyList, type ListSliceState } from "../listSlice";

/** A list without a screen: the reports screen works on `reporting`. */
interface ReportState extends ListSliceState<unknown> {
  card: number | string | null;
  start: Time;
  end: Time;
}

const initialState: ReportState = {
  ...emptyList,
  card: null,
  start: dayjs().startOf("day").valueOf(),
  end: dayjs().endOf("day").valueOf(),
};

export const updateReportStart = createAction<Time>("UPDATE_REPORT_START");
export const updateReportEnd = createAction<Time>("UPDATE_REPORT_END");
export const updateReportCard = createAction<number | string | null>("UPDATE_REPORT_CARD");
export const updateReportSelected = createAction<number | string | null>("UPDATE_REPORT_SELECTED");

export default createReducer(initialState, (on) => {
  on.addCase(updateReportStart, (report, { payload }) => ({ ...report, start: payload }));
  on.addCase(updateReportEnd, (report, { payload }) => ({ ...report, end: payload }));
  on.addCase(updateReportCard, (report, { payload }) => ({ ...report, card: payload }));
  on.addCase(updateReportSelected, (report, { payload }) => ({ ...report, selected: payload }));
});
