// The daily checklists: every business day gets a run of each, once it has begun.
import { type ChecklistInstance, startOfBusinessDay } from "@/records/checklists";
import type { Time } from "@/records/common";
import { exampleChecklists, exampleRun } from "@/records/examples/checklists";
import type { News } from "../events";
import { accounts } from "../seed/accounts";
import type { Database } from "./database";
import { FIRST_ID, type Located } from "./located";
import type { Office } from "./office";

export type OfficeRun = Located<ChecklistInstance>;

export const checklistTables = (db: Database) => ({ checklistRuns: db.table<OfficeRun>("checklistRuns", []) });

/** Between which hours each is done, and by which roles. */
const schedule = [
  { checklist: exampleChecklists.opening, from: 6, to: 8, roles: [1, 2, 3, 4] },
  { checklist: exampleChecklists.closing, from: 18, to: 20, roles: [1, 3] },
];

export const rolesOf = (checklist: number) => schedule.find((each) => each.checklist.ID === checklist)?.roles ?? [];

/** What a day's runs are before anybody has begun them. */
export const plannedRuns = (day: Time, LOCATION_ID: number): OfficeRun[] =>
  schedule.map(({ checklist, from, to }) => {
    const at = (hour: number) => new Date(day).setHours(hour, 0, 0, 0);
    return { ...exampleRun(checklist, { DATE_START_BY: at(from), DATE_END_BY: at(to) }), LOCATION_ID };
  });

/** Makes today's runs where they are missing. Answers with what the devices have to hear. */
export function startDay({ db, checklistRuns }: Office): News[] {
  const day = startOfBusinessDay(Date.now());
  const begun = new Set(checklistRuns.filter((run) => run.DATE_START_BY! >= day).map((run) => run.LOCATION_ID));
  return accounts[0]!.LOCATIONS.filter(({ ID }) => !begun.has(ID))
    .flatMap(({ ID }) => plannedRuns(day, ID))
    .map((run) => ({
      name: "CHECKLIST_INSTANCE_INSERT",
      payload: checklistRuns.put({ ...run, ID: db.next("checklist run", FIRST_ID) }),
      location: run.LOCATION_ID,
      device: 0,
    }));
}
