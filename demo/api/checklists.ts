// The runs of the checklists, and their answers.
import { answerOf, isAnswered } from "@/records/checklists";
import { DAY } from "@/records/common";
import { exampleTick } from "@/records/examples/checklists";
import { type Call, Refusal, type Routes } from "../call";
import { dayOf, type OfficeRun, rolesOf, startDay } from "../office/checklists";
import { findOwn, listOwn } from "../office/located";
import type { Office } from "../office/office";
import { businessDay } from "../office/shopTime";
import { findEmployee } from "../office/staff";

export const checklistRoutes: Routes = {
  "GET checklists/instances/recent": (call) => runsOf(call, 7).sort((a, b) => dayOf(b) - dayOf(a)),
  "GET checklists/instances/:id": (call) => findOwn(call, call.office.checklistRuns),
  "GET checklists/:id/roles": ({ param }) => rolesOf(Number(param("id"))).map((ROLE_ID) => ({ ROLE_ID })),
  /** What waits today for somebody who has clocked in. */
  "GET checklists/:role/instance": (call) => {
    const roles = call.office.employees.list().flatMap(({ EMPLOYEE_ROLES }) => EMPLOYEE_ROLES);
    // The path names the ID of one employee's role entry, not the ROLE_ID that checklists use. The
    // entry is searched for among all employees and then gives its ROLE_ID to the filter.
    const role = roles.find(({ ID }) => ID === Number(call.param("role")));
    if (!role) throw new Refusal("RECORD_NOT_FOUND");
    const waits = (run: OfficeRun) => !run.DATE_END && rolesOf(run.CHECKLIST_ID).includes(role.ROLE_ID);
    return runsOf(call).filter(waits);
  },

  /** An answer takes the place of the one before. */
  "POST checklists/instances/:id/tick/:item": (call) => {
    const { office, body, tell } = call;
    const run = openRunOf(call);
    const item = run.CHECKLIST.ITEMS.find(({ ID }) => ID === Number(call.param("item")));
    if (!item) throw new Refusal("RECORD_NOT_FOUND");
    // Only the type is checked: an empty string is accepted as an answer.
    if (typeof body.CONTENT !== "string") throw new Refusal("REQUEST_INVALID");
    // The PIN arrives under EMPLOYEE_ID here. A checklist that asks for none at each item gives
    // null, and the tick carries no name.
    const FULL_NAME = signerOf(office, run, "BY_ITEM", body.EMPLOYEE_ID)?.FULL_NAME ?? null;
    const tick = exampleTick(run, item, body.CONTENT, { FULL_NAME, NOTES: String(body.NOTES ?? "") });
    const [earlier, ticks = []] = [answerOf(run, item), run.TICKS];
    // The old tick is recognised by identity, so it must be the very object that TICKS holds. With
    // ticks A and B, a new answer to B's item gives A and the new tick in B's place; an unanswered
    // item's tick goes to the end.
    const TICKS = earlier ? ticks.map((held) => (held === earlier ? tick : held)) : [...ticks, tick];
    const saved = office.checklistRuns.put({ ...run, DATE_START: run.DATE_START ?? tick.DATE_CREATED, TICKS });
    // run is still the copy from before the tick, so a missing DATE_START marks this as the first
    // answer. The start is told before the tick.
    if (!run.DATE_START) tell("CHECKLIST_INSTANCE_START", saved);
    tell("CHECKLIST_TICK", tick);
  },
  "POST checklists/instances/:id/close": (call) => {
    const run = openRunOf(call);
    // The signer is checked before completeness, so a wrong PIN is reported even for an unfinished
    // list.
    const employee = signerOf(call.office, run, "BY_LIST", call.body.EMPLOYEE_PIN);
    if (!isAnswered(run)) throw new Refusal("CHECKLIST_INCOMPLETE");
    const now = Date.now();
    const CLOSE_EMPLOYEE = employee && { FULL_NAME: employee.FULL_NAME };
    const closed = { ...run, DATE_START: run.DATE_START ?? now, DATE_END: now, CLOSE_EMPLOYEE };
    call.tell("CHECKLIST_INSTANCE_CLOSE", call.office.checklistRuns.put(closed));
  },
};

/** Those of the business day, and of so many before it. */
function runsOf(call: Call, before = 0): OfficeRun[] {
  // Must come before the runs are read, so that any it adds for today are in the answer.
  call.news.push(...startDay(call.office));
  // With before at 7 this reaches back seven days and includes today, eight business days in all;
  // with 0 it is today alone.
  const first = businessDay(Date.now(), call.location.ID) - before * DAY;
  return listOwn(call, call.office.checklistRuns).filter((run) => dayOf(run) >= first);
}

function openRunOf(call: Call): OfficeRun {
  const run = findOwn(call, call.office.checklistRuns);
  if (run.DATE_END) throw new Refusal("CHECKLIST_CLOSED");
  return run;
}

/** Who has typed the PIN, where the checklist asks for one at this step. */
function signerOf(office: Office, { CHECKLIST }: OfficeRun, step: "BY_ITEM" | "BY_LIST", pin: unknown) {
  // Null means that no signature is asked for at this step, not that the PIN is unknown.
  if (CHECKLIST.REQUIRE_PIN !== 1 || CHECKLIST.PIN_TYPE !== step) return null;
  const employee = findEmployee(office, pin);
  const hasRole = employee.EMPLOYEE_ROLES.some(({ ROLE_ID }) => rolesOf(CHECKLIST.ID).includes(ROLE_ID));
  // One role in common with the checklist is enough, and it matters only where VALIDATE_ROLE is 1.
  if (CHECKLIST.VALIDATE_ROLE === 1 && !hasRole) throw new Refusal("EMPLOYEE_NOT_ALLOWED");
  return employee;
}
