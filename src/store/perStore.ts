import type { RootState } from "./reducer";

/** What actions remember beside the state, such as a request under way. A new store starts without it. */
export function perStore<Memory>(create: () => Memory): (getState: () => RootState) => Memory {
  const memories = new WeakMap<() => RootState, Memory>(); // every action of a store gets the same `getState`
  return (getState) => {
    if (!memories.has(getState)) memories.set(getState, create());
    return memories.get(getState)!;
  };
}
