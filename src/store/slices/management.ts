import type { Employee } from "@/records/shop";
import type { Break, BreakOption, Shift, Timesheet, TipBucket } from "@/records/staff";
import { hasId, merge, remove, replace, upsert } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** The staff and their day's work. */
export interface ManagementState {
  /** Recent and open time cards. */
  timesheets: Timesheet[];
  shifts: Shift[];
  employees: Employee[];
  tipBuckets: TipBucket[];
  /** Recent and open ones. */
  breaks: Break[];
  breakOptions: BreakOption[];
}

const { sets, merges, reducer } = defineSlice<ManagementState>({
  timesheets: [],
  shifts: [],
  employees: [],
  tipBuckets: [],
  breaks: [],
  breakOptions: [],
});

/** Screens get `updateManagement`, which also tells who drives. */
export const storeManagement = merges("UPDATE_MANAGEMENT");
export const updateTimesheets = sets("timesheets", "UPDATE_TIMESHEETS");
export const updateBreaks = sets("breaks", "UPDATE_BREAKS");
export const updateTimesheetBreaks = updateBreaks;
export const updateTipBuckets = sets("tipBuckets", "UPDATE_TIP_BUCKETS");

export const updateTimesheet =
  (card: Partial<Timesheet> & Pick<Timesheet, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTimesheets(merge(getState().management.timesheets, card)));

export const addTimesheet =
  (card: Timesheet): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTimesheets(upsert(getState().management.timesheets, card)));

export const replaceTimesheet =
  (card: Timesheet): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTimesheets(replace(getState().management.timesheets, card)));

export const addBreak =
  (rest: Break): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTimesheetBreaks(upsert(getState().management.breaks, rest)));

export const replaceBreak =
  (rest: Break): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTimesheetBreaks(replace(getState().management.breaks, rest)));

export const addTipBucket =
  (bucket: TipBucket): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTipBuckets(upsert(getState().management.tipBuckets, bucket)));

export const deleteTipBucket =
  ({ ID }: Pick<TipBucket, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTipBuckets(remove(getState().management.tipBuckets, hasId(ID))));

export const setTipBucketAmount =
  (ID: number, AMOUNT: number): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTipBuckets(merge(getState().management.tipBuckets, { ID, AMOUNT })));

export default reducer();
