/*
 * Supplies two checklist templates and builds runs and ticks for them. A template goes into the
 * run builder, which embeds it whole and also copies its id; that run and one of the template's
 * items then go into the tick builder. Both builders spread the caller's overrides last, so a test
 * states just the fields it cares about.
 */
import type { ChecklistInstance, ChecklistItem, ChecklistTemplate, ChecklistTick } from "../checklists";

/**
 * Ids count up from `first`: 131 with three names gives 131, 132 and 133. Item 13 starts at 131
 * and item 14 at 141, so a list there has room for ten choices.
 */
const choices = (first: number, ...names: string[]) => names.map((NAME, at) => ({ ID: first + at, NAME }));

export const exampleChecklists = {
  /** Has every kind of task. */
  opening: {
    ID: 1,
    NAME: "Opening the Café",
    REQUIRE_PIN: 1,
    PIN_TYPE: "BY_LIST",
    VALIDATE_ROLE: 1,
    ITEMS: [
      { ID: 11, NAME: "Switch on the espresso machine", TYPE: "CHECK" },
      { ID: 12, NAME: "Has the bakery delivered?", TYPE: "BOOL", ASK_FOR_NOTES: 1 },
      { ID: 13, NAME: "The first shot", TYPE: "RATE", OPTIONS: choices(131, "Sour", "Right", "Bitter") },
      { ID: 14, NAME: "Today's drip", TYPE: "DROPDOWN", OPTIONS: choices(141, "House", "Colombia", "Sumatra") },
      { ID: 15, NAME: "The patio", TYPE: "RADIO", OPTIONS: choices(151, "Open", "With heaters", "Closed") },
      { ID: 16, NAME: "Gallons of milk", TYPE: "NUM", MINIMUM: 2, MAXIMUM: 40 },
      { ID: 17, NAME: "Milk fridge (°F)", TYPE: "TEMP" },
      { ID: 18, NAME: "The pastry case, filled", TYPE: "PICTURE" },
      { ID: 19, NAME: "Soup of the day", TYPE: "SHORT" },
      { ID: 20, NAME: "For the afternoon", TYPE: "LONG", OPTIONAL: 1 },
    ],
  },
  closing: {
    ID: 2,
    NAME: "Closing the Café",
    REQUIRE_PIN: 1,
    PIN_TYPE: "BY_ITEM",
    VALIDATE_ROLE: 1,
    ITEMS: [
      { ID: 21, NAME: "Backflush the espresso machine", TYPE: "CHECK" },
      { ID: 22, NAME: "Lock the back door", TYPE: "CHECK" },
    ],
  },
} satisfies Record<string, ChecklistTemplate>;

/** A run that nobody has begun. */
export const exampleRun = (
  CHECKLIST: ChecklistTemplate = exampleChecklists.opening,
  more: Partial<ChecklistInstance> = {},
): ChecklistInstance => ({
  ID: CHECKLIST.ID,
  CHECKLIST_ID: CHECKLIST.ID,
  CHECKLIST,
  DATE_START_BY: Date.now(),
  DATE_END_BY: null,
  DATE_START: null,
  DATE_END: null,
  DATE_ARCHIVED: null,
  CLOSE_EMPLOYEE: null,
  TICKS: [],
  ...more,
});

/**
 * The id is computed from run and item: item 12 in run 1 gives 112. It stays unique while item ids
 * are below 100, and a second tick of the same item in the same run needs its own `TICK_ID` in
 * `more`.
 */
export const exampleTick = (
  run: Pick<ChecklistInstance, "ID">,
  { ID, NAME, TYPE }: ChecklistItem,
  CONTENT: string,
  more: Partial<ChecklistTick> = {},
): ChecklistTick => ({
  TICK_ID: run.ID * 100 + ID,
  CHECKLIST_INSTANCE_ID: run.ID,
  CHECKLIST_ITEM_ID: ID,
  NAME,
  TYPE,
  CONTENT,
  NOTES: "",
  FULL_NAME: null,
  DATE_CREATED: Date.now(),
  ...more,
});
