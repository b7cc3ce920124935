import type { Time } from "./common";

/** One checklist that is being worked off. */
export interface ChecklistInstance {
  ID: number;
  DATE_START: Time | null;
  TICKS: ChecklistTick[];
  [key: string]: unknown;
}

/** What somebody answered to one of its points. */
export interface ChecklistTick {
  TICK_ID: number;
  CHECKLIST_INSTANCE_ID: number;
  [key: string]: unknown;
}
