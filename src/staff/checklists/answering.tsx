// The way of an answer from the tap to the back office. It goes on when another run is chosen meanwhile.
import { closeRun, fetchChecklistRoles, sendTick } from "@/backoffice/checklists";
import { fetchRoleIdsByPin } from "@/backoffice/employees";
import { isRefusal, refusalCode } from "@/backoffice/transport";
import type { ChecklistInstance, ChecklistItem, ChecklistTemplate } from "@/records/checklists";
import { getStore } from "@/running";
import { loadChecklist } from "@/store/actions/staff/checklists";
import { perStore } from "@/store/perStore";
import { showModalOrFail } from "@/ui/dialogs/showModal";
import { TextFieldModal } from "@/ui/dialogs/TextFieldModal";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import { tell, tellFailure } from "../common/tellFailure";
import { askChecklistPin } from "./ChecklistPinModal";

const BEFORE_PIN_MS = 500;
const BEFORE_SENDING_MS = 1000;

/** What a task of a run remembers of its answers. */
interface Task {
  /** Only the last tap asks for anything: who taps twice gets one dialog. */
  taps: number;
  /** The tap whose answer left last, and its way. */
  sent: { tap: number; arrived: Promise<unknown> };
  /** Notes whose answer was not saved. The next one begins with them. */
  notes?: string;
}

const tasks = perStore(() => new Map<string, Task>());

function taskOf(run: ChecklistInstance, item: ChecklistItem): Task {
  const known = tasks(getStore()!.getState);
  const key = `${run.ID} ${item.ID}`;
  const task = known.get(key) ?? { taps: 0, sent: { tap: 0, arrived: Promise.resolve() } };
  known.set(key, task);
  return task;
}

/** Answers a task. Resolves with whether the back office has it; why not, the user has been told or knows. */
export async function executeTick(run: ChecklistInstance, item: ChecklistItem, content: string): Promise<boolean> {
  const task = taskOf(run, item);
  const tap = ++task.taps;
  const { CHECKLIST } = run;
  if (asksPin(CHECKLIST, "BY_ITEM")) {
    await asyncTimeout(BEFORE_PIN_MS);
    if (task.taps !== tap) return false;
  }
  const signed = await sign(CHECKLIST, "BY_ITEM", item.NAME);
  if (!signed) return false;
  await asyncTimeout(BEFORE_SENDING_MS);
  if (item.ASK_FOR_NOTES && task.taps !== tap) return false;
  const notes = item.ASK_FOR_NOTES ? await askNotes(item, task.notes) : "";
  if (notes === null) return false;

  // One task's answers leave one after the other, and none after a later one: "No" must not overtake "Yes".
  if (task.sent.tap > tap) return false;
  const sent = task.sent.arrived.then(() => sendTick(run.ID, item.ID, signed.pin, content, notes));
  task.sent = { tap, arrived: sent.catch(ignore) };
  task.notes = notes;
  const isSaved = await report(sent, run, signed.pin, `An error occurred saving the answer to "${item.NAME}".`);
  if (isSaved) task.notes = undefined;
  return isSaved;
}

/** Closes a run for good. */
export async function completeRun(run: ChecklistInstance): Promise<void> {
  const signed = await sign(run.CHECKLIST, "BY_LIST", run.CHECKLIST.NAME);
  if (signed)
    await report(closeRun(run.ID, signed.pin), run, signed.pin, "An error occurred completing this checklist.");
}

type Step = NonNullable<ChecklistTemplate["PIN_TYPE"]>;

const asksPin = ({ REQUIRE_PIN, PIN_TYPE }: ChecklistTemplate, step: Step) => REQUIRE_PIN === 1 && PIN_TYPE === step;

/** The PIN for this step, where the checklist wants one. Null: it doesn't go on. */
async function sign(checklist: ChecklistTemplate, step: Step, subject: string): Promise<{ pin: string | null } | null> {
  if (!asksPin(checklist, step)) return { pin: null };
  const pin = await askChecklistPin(subject);
  return pin !== null && (await validateRole(pin, checklist)) ? { pin } : null;
}

/** Says why, when it doesn't pass. */
async function validateRole(pin: string, { ID, VALIDATE_ROLE }: ChecklistTemplate): Promise<boolean> {
  if (VALIDATE_ROLE !== 1) return true;
  let problem = pin ? "Employee role does not have permissions to complete this checklist." : NO_PIN;
  try {
    const held = await fetchRoleIdsByPin(pin);
    if ((await fetchChecklistRoles(ID)).some((role) => held.includes(role))) return true;
  } catch (failure) {
    if (refusalCode(failure) !== "EMPLOYEE_INVALID") problem = "The PIN could not be checked, so nothing was saved.";
  }
  tell(problem);
  return false;
}

const NO_PIN = "This checklist needs an employee PIN.";

const askNotes = ({ NAME }: ChecklistItem, text?: string) =>
  showModalOrFail<TextFieldModal, string>(
    (props) => <TextFieldModal {...props} label="Notes" placeholder={NAME} />,
    (dialog) => dialog.open(text),
  ).catch(() => null);

async function report(sent: Promise<unknown>, run: ChecklistInstance, pin: string | null, other: string) {
  try {
    await sent;
    return true;
  } catch (failure) {
    const known = {
      EMPLOYEE_INVALID: pin ? `Error: Employee with the pin ${pin} was not found.` : NO_PIN,
    };
    tellFailure(failure, known, other, "the checklist");
    if (!isRefusal(failure)) getStore()?.dispatch(loadChecklist(run));
    return false;
  }
}
