import { perObject } from "@/values/perObject";
import type { RootState } from "./reducer";

/**
 * What actions remember beside the state, such as a request under way. A new store starts without it: every action of a
 * store gets the same `getState`.
 */
export const perStore = <Memory>(create: () => Memory): ((getState: () => RootState) => Memory) => perObject(create);
