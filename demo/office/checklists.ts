// The daily checklists: every business day gets a run of each, once it has begun.
import type { ChecklistInstance } from "@/records/checklists";
import { HOUR, type Time } from "@/records/common";
import { exampleChecklists, exampleRun } from "@/records/examples/checklists";
import type { News } from "../events";
import { accounts } from "../seed/accounts";
import type { Database } from "./database";
import { FIRST_ID, type Located } from "./located";
import type { Office } from "./office";
import { businessDay, whenShown } from "./shopTime";

export type OfficeRun = Located<ChecklistInstance>;

export const checklistTables = (db: Database) => ({ checklistRuns: db.table<OfficeRun>("checklistRuns", []) });

/** Between which hours each is done, and by which roles. */
const schedule = [
  { checklist: exampleChecklists.opening, from: 6, to: 8, roles: [1, 2, 3, 4] },
  { checklist: exampleChecklists.closing, from: 18, to: 20, roles: [1, 3] },
];

export const rolesOf = (checklist: number) => schedule.find((each) => each.checklist.ID === checklist)?.roles ?? [];

/** What a business day's runs are before anybody has begun them. */
export const plannedRuns = (day: Time, LOCATION_ID: number): OfficeRun[] =>
  schedule.map(({ checklist, from, to }) => {
    const at = (hour: number) => whenShown(day + hour * HOUR, LOCATION_ID);
    return { ...exampleRun(checklist, { DATE_START_BY: at(from), DATE_END_BY: at(to) }), LOCATION_ID };
  });

export const dayOf = ({ DATE_START_BY, LOCATION_ID }: OfficeRun): Time => businessDay(DATE_START_BY!, LOCATION_ID);

/** Makes today's runs where they are missing. Answers with what the devices have to hear. */
export function startDay({ db, checklistRuns }: Office): News[] {
  const today = (location: number) => businessDay(Date.now(), location);
  const begun = new Set(
    checklistRuns.filter((run) => dayOf(run) >= today(run.LOCATION_ID)).map((run) => run.LOCATION_ID),
  );
  return accounts[0]!.LOCATIONS.filter(({ ID }) => !begun.has(ID))
    .flatMap(({ ID }) => plannedRuns(today(ID), ID))
    .map((run) => ({
      name: "CHECKLIST_INSTANCE_INSERT",
      payload: checklistRuns.put({ ...run, ID: db.next("checklist run", FIRST_ID) }),
      location: run.LOCATION_ID,
      device: 0,
    }));
}
