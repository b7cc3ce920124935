import { createAction, createReducer } from "@reduxjs/toolkit";
import dayjs from "dayjs";
import type { Time } from "@/records/common";
import type { Employee, Location } from "@/records/shop";

/** What the reports screen's parts share. */
export interface ReportingState {
  /** Changes which columns and figures the reports have. */
  isAuditMode: boolean;
  selected: number | string | null;
  data: unknown[];
  serverData: unknown[];
  /** Those the reports cover. */
  locations: Location[];
  start: Time;
  end: Time;
  /** Who unlocked the screen; their locations bound the choice. */
  employee: (Employee & { LOCATIONS?: unknown[] }) | null;
  /** The last one loaded, as it was asked for. */
  currentReport: { url: string; locations: unknown; start: Time; end: Time } | null;
  /** The weekday that calendars start their weeks on, 0 for Sunday. Unset it is Sunday. */
  startDay?: number;
}

const initialState: ReportingState = {
  isAuditMode: false,
  selected: null,
  data: [],
  serverData: [],
  locations: [],
  start: dayjs().startOf("day").valueOf(),
  end: dayjs().endOf("day").valueOf(),
  employee: null,
  currentReport: null,
};

export const updateReporting = createAction<Partial<ReportingState>>("UPDATE_REPORTING");
export const updateReportingStart = createAction<Time>("UPDATE_REPORTING_START");
export const updateReportingEnd = createAction<Time>("UPDATE_REPORTING_END");
export const updateReportingLocations = createAction<Location[]>("UPDATE_REPORTING_LOCATIONS");
export const updateReportingAuditMode = createAction<boolean>("UPDATE_REPORTING_AUDIT_MODE");
export const updateCurrentReport = createAction<ReportingState["currentReport"]>("UPDATE_CURRENT_REPORT");
export const updateReportingEmployee = createAction<ReportingState["employee"]>("UPDATE_REPORTING_EMPLOYEE");
export const updateReportingSelected = createAction<number | string | null>("UPDATE_REPORTING_SELECTED");

export default createReducer(initialState, (on) => {
  on.addCase(updateReporting, (reporting, { payload }) => ({ ...reporting, ...payload }));
  on.addCase(updateReportingStart, (reporting, { payload }) => ({ ...reporting, start: payload }));
  on.addCase(updateReportingEnd, (reporting, { payload }) => ({ ...reporting, end: payload }));
  on.addCase(updateReportingLocations, (reporting, { payload }) => ({ ...reporting, locations: payload }));
  on.addCase(updateReportingAuditMode, (reporting, { payload }) => ({ ...reporting, isAuditMode: payload }));
  on.addCase(updateCurrentReport, (reporting, { payload }) => ({ ...reporting, currentReport: payload }));
  on.addCase(updateReportingEmployee, (reporting, { payload }) => ({ ...reporting, employee: payload }));
  on.addCase(updateReportingSelected, (reporting, { payload }) => ({ ...reporting, selected: payload }));
});
