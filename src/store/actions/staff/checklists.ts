import { listOf } from "@/backoffice/fillGaps";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { passRefusal } from "@/backoffice/transport";
import type { ChecklistInstance } from "@/records/checklists";
import { loadUnderEvents, outlastingLoads } from "@/store/outlastingLoads";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { addChecklist, updateChecklistClose, updateChecklists } from "@/store/slices/checklists";
import { whileBound } from "@/store/whileBound";

/** Whether anybody has asked for the runs. */
const memoryOf = perStore(() => ({ isWanted: false }));

/** Whether it came with its checklist. Without it no screen could draw it. */
const isWhole = ({ CHECKLIST }: Pick<ChecklistInstance, "ID"> & Partial<ChecklistInstance>) =>
  Array.isArray(CHECKLIST?.ITEMS);

/** Loads the recent runs. */
export const loadChecklists = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  memoryOf(getState).isWanted = true;
  const load = () => whileBound(getState, listOf(request<ChecklistInstance[]>("checklists/instances/recent")));
  await dispatch(loadUnderEvents(load, (runs) => dispatch(updateChecklists(runs.filter(isWhole)))));
};

/** After an outage. It fails only where asking again may help. */
export const reloadChecklists = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  if (memoryOf(getState).isWanted) await dispatch(loadChecklists()).catch(passRefusal);
};

/** A run that begins. Where its checklist wasn't sent with it, it is read. */
export const takeChecklist = (run: ChecklistInstance): Thunk<unknown> =>
  isWhole(run) ? outlastingLoads(addChecklist)(run) : loadChecklist(run);

/** A completed run is drawn from its checklist and its answers: those held stay where the event brings none. */
export const closeChecklist = ({ CHECKLIST, TICKS, ...run }: ChecklistInstance): Thunk =>
  outlastingLoads(updateChecklistClose)({ ...run, ...(CHECKLIST && { CHECKLIST }), ...(TICKS && { TICKS }) });

/** Takes in a run of which only the `ID` was told. */
export const loadChecklist =
  ({ ID }: Pick<ChecklistInstance, "ID">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      const run = await whileBound(getState, request<ChecklistInstance>(`checklists/instances/${ID}`));
      if (isWhole(run)) dispatch(outlastingLoads(addChecklist)(run));
    } catch (failure) {
      logConsole("error fetching instance", failure);
    }
  };
