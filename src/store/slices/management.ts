/*
 * Keeps the staff lists in one slice. Whole lists are stored by the `sets` actions; changes to a
 * single time card, break or tip bucket go through a changer, which reads the current list, works
 * out the next one and stores it with the same action.
 */
import type { Employee } from "@/records/shop";
import type { Break, BreakOption, Shift, Timesheet, TipBucket } from "@/records/staff";
import { changerOf, merge, replace, upsert, without } from "../changeList";
import { defineSlice } from "../defineSlice";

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
/**
 * The same action under a second name: it, too, replaces the whole `breaks` list, not the breaks
 * of one time card.
 */
export const updateTimesheetBreaks = updateBreaks;
export const updateTipBuckets = sets("tipBuckets", "UPDATE_TIP_BUCKETS");

const changeTimesheets = changerOf((state) => state.management.timesheets, updateTimesheets);

/**
 * Changes the fields that are given and skips a card that isn't held; `addTimesheet` lets such a
 * card join, and `replaceTimesheet` swaps a held one whole.
 */
export const updateTimesheet = changeTimesheets(merge<Timesheet>);
export const addTimesheet = changeTimesheets(upsert<Timesheet>);
export const replaceTimesheet = changeTimesheets(replace<Timesheet>);

const changeBreaks = changerOf((state) => state.management.breaks, updateBreaks);

export const addBreak = changeBreaks(upsert<Break>);
export const replaceBreak = changeBreaks(replace<Break>);

const changeTipBuckets = changerOf((state) => state.management.tipBuckets, updateTipBuckets);

export const addTipBucket = changeTipBuckets(upsert<TipBucket>);
export const deleteTipBucket = changeTipBuckets(without<TipBucket>);
/**
 * Touches `AMOUNT` alone. With (9, 100) and no bucket 9 held, the list stays as it was.
 */
export const setTipBucketAmount = changeTipBuckets((buckets, ID: number, AMOUNT: number) =>
  merge(buckets, { ID, AMOUNT }),
);

export default reducer();
