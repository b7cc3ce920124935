import type { UnknownAction } from "@reduxjs/toolkit";
import { perStore } from "./perStore";
import type { Thunk } from "./reducer";

type Change = Thunk<unknown> | UnknownAction;

/** For each load that is under way, what events have changed since it left. */
const loads = perStore(() => new Set<Change[]>());

/** An event's change, which a load that is under way doesn't undo: its reply may have been written before. */
export const outlastingLoads =
  <Payload>(change: (payload: Payload) => Change) =>
  (payload: Payload): Thunk<unknown> =>
  (dispatch, getState) => {
    for (const changes of loads(getState)) changes.push(change(payload));
    return dispatch(change(payload) as Thunk<unknown>);
  };

/** Loads what events change, too, and hands it to `take`; then their changes since the request left are made again. */
export const loadUnderEvents =
  <Reply>(load: () => Promise<Reply>, take: (reply: Reply) => void): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const changes: Change[] = [];
    loads(getState).add(changes);
    try {
      take(await load());
      for (const change of changes) dispatch(change as Thunk<unknown>);
    } finally {
      loads(getState).delete(changes);
    }
  };
