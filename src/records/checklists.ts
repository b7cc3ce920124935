import type { Flag, Time } from "./common";

/** One scheduled run of a checklist. */
export interface ChecklistInstance {
  ID: number;
  CHECKLIST_ID: number;
  CHECKLIST: ChecklistTemplate;
  DATE_START_BY: Time | null;
  /** Null: it has no deadline. */
  DATE_END_BY: Time | null;
  /** Null until the first answer. */
  DATE_START: Time | null;
  /** Null until it is completed. */
  DATE_END: Time | null;
  DATE_ARCHIVED: Time | null;
  CLOSE_EMPLOYEE: { FULL_NAME: string } | null;
  /** In the order in which they came. */
  TICKS?: ChecklistTick[];
}

export interface ChecklistTemplate {
  ID: number;
  NAME: string;
  /** 1: a PIN is asked, for every answer or once at the end. */
  REQUIRE_PIN: Flag;
  PIN_TYPE: "BY_ITEM" | "BY_LIST" | null;
  /** 1: the PIN's employee has to hold one of the checklist's roles. */
  VALIDATE_ROLE: Flag;
  ITEMS: ChecklistItem[];
}

export type ChecklistItemType =
  "CHECK" | "BOOL" | "RATE" | "DROPDOWN" | "RADIO" | "NUM" | "TEMP" | "PICTURE" | "SHORT" | "LONG";

/** One task. */
export interface ChecklistItem {
  ID: number;
  NAME: string;
  TYPE: ChecklistItemType;
  OPTIONAL?: Flag;
  ASK_FOR_NOTES?: Flag;
  /** The choices of RATE, DROPDOWN and RADIO. */
  OPTIONS?: { ID: number; NAME: string }[] | null;
  /** The bounds of NUM, both included. */
  MINIMUM?: number | null;
  MAXIMUM?: number | null;
}

/** What somebody answered to one task. */
export interface ChecklistTick {
  TICK_ID: number;
  CHECKLIST_INSTANCE_ID: number;
  CHECKLIST_ITEM_ID: number;
  /** "checked" or "unchecked", "true" or "false", a choice's `ID`, a picture's key, or the text typed. */
  CONTENT: string | null;
  NOTES: string | null;
  FULL_NAME?: string | null;
  DATE_CREATED: Time;
  /** The task's, as it was then. */
  NAME: string;
  TYPE: ChecklistItemType;
}

/** 0 for a run without any time: it lies before every day. */
export const dueTime = (run: ChecklistInstance): Time => run.DATE_END_BY ?? run.DATE_START_BY ?? 0;

/** The last one given. */
export const answerOf = ({ TICKS }: ChecklistInstance, item: ChecklistItem): ChecklistTick | undefined =>
  TICKS?.findLast(({ CHECKLIST_ITEM_ID }) => CHECKLIST_ITEM_ID === item.ID);

/** Whether every task that has to be done is done. */
export const isAnswered = (run: ChecklistInstance): boolean =>
  run.CHECKLIST.ITEMS.every((item) => {
    const answer = answerOf(run, item);
    return item.OPTIONAL || (answer && answer.CONTENT !== "unchecked");
  });
