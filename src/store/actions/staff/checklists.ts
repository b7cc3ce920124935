import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { ChecklistInstance } from "@/records/checklists";
import type { Thunk } from "@/store/reducer";
import { addChecklist } from "@/store/slices/checklists";
import { whileBound } from "@/store/whileBound";

/** Takes in a checklist of which only the `ID` was told. */
export const loadChecklist =
  ({ ID }: Pick<ChecklistInstance, "ID">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      dispatch(addChecklist(await whileBound(getState, request<ChecklistInstance>(`checklists/instances/${ID}`))));
    } catch (failure) {
      logConsole("error fetching instance", failure);
    }
  };
