import type { ChecklistInstance, ChecklistTick } from "@/records/checklists";
import { change, hasId, merge, upsert } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";
import { updateSelected } from "../selection";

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

export const addChecklist =
  (instance: ChecklistInstance): Thunk =>
  (dispatch, getState) =>
    dispatch(updateChecklists(upsert(getState().checklists.data, instance)));

export const addChecklistInstance =
  (instance: ChecklistInstance): Thunk =>
  (dispatch, getState) =>
    dispatch(updateChecklistInstances(upsert(getState().checklists.instances, instance)));

export const updateChecklistStart =
  ({ ID, DATE_START }: Pick<ChecklistInstance, "ID" | "DATE_START">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateChecklists(merge(getState().checklists.data, { ID, DATE_START })));

export const updateChecklistClose =
  (instance: Partial<ChecklistInstance> & Pick<ChecklistInstance, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateChecklists(merge(getState().checklists.data, instance)));

/** Takes a tick into its checklist: in the place of an earlier answer to the same point, or as a new one. */
export const updateChecklistTick =
  (tick: ChecklistTick): Thunk =>
  (dispatch, getState) => {
    const isSame = (held: ChecklistTick) => held.TICK_ID === tick.TICK_ID;
    const answer = (ticks: ChecklistTick[]) =>
      ticks.some(isSame) ? change(ticks, isSame, () => tick) : [...ticks, tick];
    const lists = change(getState().checklists.data, hasId(tick.CHECKLIST_INSTANCE_ID), (instance) => ({
      ...instance,
      TICKS: answer(instance.TICKS ?? []),
    }));
    dispatch(updateChecklists(lists));
  };

export default reducer((on) => {
  on.addCase(updateSelected, (checklists, { payload }) => ({ ...checklists, selected: payload }));
});
