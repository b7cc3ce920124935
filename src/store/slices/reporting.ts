import dayjs from "dayjs";
import type { Time } from "@/records/common";
import type { Employee, Location } from "@/records/shop";
import { defineSlice } from "../defineSlice";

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

const { sets, merges, reducer } = defineSlice<ReportingState>({
  isAuditMode: false,
  selected: null,
  data: [],
  serverData: [],
  locations: [],
  start: dayjs().startOf("day").valueOf(),
  end: dayjs().endOf("day").valueOf(),
  employee: null,
  currentReport: null,
});

export const updateReporting = merges("UPDATE_REPORTING");
export const updateReportingStart = sets("start", "UPDATE_REPORTING_START");
export const updateReportingEnd = sets("end", "UPDATE_REPORTING_END");
export const updateReportingLocations = sets("locations", "UPDATE_REPORTING_LOCATIONS");
export const updateReportingAuditMode = sets("isAuditMode", "UPDATE_REPORTING_AUDIT_MODE");
export const updateCurrentReport = sets("currentReport", "UPDATE_CURRENT_REPORT");
export const updateReportingEmployee = sets("employee", "UPDATE_REPORTING_EMPLOYEE");
export const updateReportingSelected = sets("selected", "UPDATE_REPORTING_SELECTED");

export default reducer();
