import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import type { ChecklistInstance } from "@/records/checklists";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { addChecklist, updateChecklistClose, updateChecklists } from "@/store/slices/checklists";
import { whileBound } from "@/store/whileBound";

/** Whether anybody has asked for the runs, and for each load under way the changes that events have made since it left. */
const memoryOf = perStore(() => ({ isWanted: false, loads: new Set<Thunk[]>() }));

/** Whether it came with its checklist. Without it no screen could draw it. */
const isWhole = ({ CHECKLIST }: Pick<ChecklistInstance, "ID"> & Partial<ChecklistInstance>) =>
  Array.isArray(CHECKLIST?.ITEMS);

/** Loads the recent runs. What events bring meanwhile is newer than the reply, also for a run that isn't held yet. */
export const loadChecklists = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const memory = memoryOf(getState);
  const changes: Thunk[] = [];
  memory.isWanted = true;
  memory.loads.add(changes);
  try {
    const runs = await whileBound(getState, request<ChecklistInstance[]>("checklists/instances/recent"));
    dispatch(updateChecklists(runs.filter(isWhole)));
    for (const change of changes) dispatch(change);
  } finally {
    memory.loads.delete(changes);
  }
};

/** After an outage. It fails only where asking again may help. */
export const reloadChecklists = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  try {
    if (memoryOf(getState).isWanted) await dispatch(loadChecklists());
  } catch (failure) {
    if (!isRefusal(failure)) throw failure;
  }
};

/** An event's change of the runs, which a load that is under way doesn't undo. */
export const outlastingLoads =
  <Payload>(change: (payload: Payload) => Thunk) =>
  (payload: Payload): Thunk =>
  (dispatch, getState) => {
    for (const changes of memoryOf(getState).loads) changes.push(change(payload));
    dispatch(change(payload));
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
