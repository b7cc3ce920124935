import type { ChecklistInstance, ChecklistTick } from "@/records/checklists";
import { change, changerOf, hasId, merge, put, upsert } from "../changeList";
import { defineSlice } from "../defineSlice";
import { followSelected } from "../selection";

interface ChecklistsState {
  /** Those the checklists screen shows. */
  data: ChecklistInstance[];
  /** Those announced while the app runs. */
  instances: ChecklistInstance[];
  selected: number | string | null;
}

const { sets, reducer } = defineSlice<ChecklistsState>({ data: [], instances: [], selected: null });

export const updateChecklists = sets("data", "UPDATE_CHECKLISTS");
export const updateChecklistInstances = sets("instances", "UPDATE_CHECKLIST_INSTANCES");

const changeChecklists = changerOf((state) => state.checklists.data, updateChecklists);

export const addChecklist = changeChecklists(upsert<ChecklistInstance>);
export const updateChecklistStart = changeChecklists(
  (runs, { ID, DATE_START }: Pick<ChecklistInstance, "ID" | "DATE_START">) => merge(runs, { ID, DATE_START }),
);
export const updateChecklistClose = changeChecklists(merge<ChecklistInstance>);

const changeInstances = changerOf((state) => state.checklists.instances, updateChecklistInstances);
export const addChecklistInstance = changeInstances(upsert<ChecklistInstance>);

/** Takes a tick into its checklist: in the place of an earlier answer to the same point, or as a new one. */
export const updateChecklistTick = changeChecklists((runs, tick: ChecklistTick) =>
  change(runs, hasId(tick.CHECKLIST_INSTANCE_ID), (run) => ({
    ...run,
    TICKS: put(run.TICKS ?? [], ({ TICK_ID }) => TICK_ID === tick.TICK_ID, tick),
  })),
);

export default reducer(followSelected);
