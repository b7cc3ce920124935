// Punches made without a connection. A stamp turns "in" into "out" and back, so one that is lost or sent twice spoils
// every later one: each step is written to the device before the next is taken.
import { fetchEmployeeByPin } from "@/backoffice/employees";
import { officeTime } from "@/backoffice/officeTime";
import { sendTimeStamp } from "@/backoffice/timeClock";
import { isRefusal, isSignedOut, NO_CONNECTION, refusalCode } from "@/backoffice/transport";
import type { EmployeeLookup } from "@/records/shop";
import { isShortened, type OfflineTimeStamp, stampKey, type Timesheet } from "@/records/staff";
import { change } from "@/store/changeList";
import { follow } from "@/store/follow";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { saveNow } from "@/store/savedState";
import { addTimesheet } from "@/store/slices/management";
import { addOfflineTimeCard, removeOfflineTimeCard, updateOfflineTimeCards } from "@/store/slices/offline";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { takeTurns } from "@/values/takeTurns";
import { catchUp } from "../session/catchUp";

/** Resolves once the stamp lies on the device. */
export const recordTimeStamp =
  (PIN: string, EMPLOYEE_ROLE_ID: number | null): Thunk<Promise<void>> =>
  (dispatch) => {
    dispatch(addOfflineTimeCard({ PIN, EMPLOYEE_ROLE_ID, TIMESTAMP: officeTime() }));
    return saveNow("offline");
  };

/** Wherever it stands by now. */
export const removeTimeStamp =
  (stamp: OfflineTimeStamp): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const position = stampsOf(getState()).findIndex(isSame(stamp));
    if (position >= 0) dispatch(removeOfflineTimeCard(position));
    return saveNow("offline").catch(ignore); // the user is told there, and it is tried again
  };

interface Run {
  /** Only this employee's stamps. */
  pin?: string;
  /** Asked where an employee hasn't exactly one role. Null ends the run. */
  askRole(found: EmployeeLookup): Promise<number | null>;
  onStep(step: number, total: number): void;
}

interface StampsOutcome {
  /** Those that may overlap a time card. */
  heldBack: OfflineTimeStamp[];
  /** A card was cut at 24 hours. */
  isShortened: boolean;
  /** Why it ended before the last stamp; without a failure, nobody chose a role. */
  stop?: { failure?: unknown };
}

const runs = perStore(takeTurns);

/** Sends the waiting stamps, the oldest first, until one fails. A run waits for the one before. Never fails. */
export const processTimeStamps =
  (run: Run): Thunk<Promise<StampsOutcome>> =>
  (dispatch, getState) =>
    runs(getState)(() => dispatch(walk(run)));

/** Fails once the line breaks. By itself, what is read over a dead one takes minutes to fail, and every punch waits. */
const whileOnline = (reading: Promise<void>): Promise<void> =>
  new Promise((resolve, reject) => {
    const stop = follow(
      ({ hardware }) => [hardware.connected],
      () => reject(new TypeError(NO_CONNECTION)),
    );
    reading.then(resolve, reject).finally(stop);
  });

const walk =
  ({ pin, askRole, onStep }: Run): Thunk<Promise<StampsOutcome>> =>
  async (dispatch, getState) => {
    const sorted = [...stampsOf(getState())].sort((a, b) => b.TIMESTAMP - a.TIMESTAMP);
    dispatch(updateOfflineTimeCards(sorted));
    const stamps = sorted.filter(({ PIN }) => pin === undefined || PIN === pin).reverse();
    const outcome: StampsOutcome = { heldBack: [], isShortened: false };
    try {
      onStep(0, stamps.length);
      if (stamps.length > 0) await whileOnline(dispatch(catchUp()));
      for (const [step, stamp] of stamps.entries()) {
        onStep(step, stamps.length);
        if (!stampsOf(getState()).some(isSame(stamp))) continue; // removed meanwhile
        const cards = cardsOf(getState(), stamp.PIN);
        if (cards.some((card) => hasCounted(card, stamp))) {
          await dispatch(removeTimeStamp(stamp));
        } else if (cards.some((card) => isDuplicateCheck(card, stamp))) {
          await dispatch(changeStamp(stamp, { DUPLICATE_WARNING: true }));
          outcome.heldBack.push(stamp);
        } else if (!outcome.heldBack.some(({ PIN }) => PIN === stamp.PIN)) {
          // Behind one that is held back it would be an "out" without its "in".
          const sent = await dispatch(send(stamp, askRole));
          if (!sent) return { ...outcome, stop: {} };
          if (sent.card && isShortened(sent.card)) outcome.isShortened = true;
        }
      }
      return outcome;
    } catch (failure) {
      return { ...outcome, stop: { failure } };
    }
  };

/** Null: nobody chose a role for it. */
const send =
  (stamp: OfflineTimeStamp, askRole: Run["askRole"]): Thunk<Promise<{ card: Timesheet | null } | null>> =>
  async (dispatch, getState) => {
    let hasLeft = false;
    try {
      const EMPLOYEE_ROLE_ID = stamp.EMPLOYEE_ROLE_ID || (await findRole(stamp.PIN, askRole));
      if (EMPLOYEE_ROLE_ID === null) return null;
      const CARD_ID = cardsOf(getState(), stamp.PIN).find(({ DATE_END }) => DATE_END == null)?.ID ?? null;
      await dispatch(changeStamp(stamp, { EMPLOYEE_ROLE_ID, SENT: { CARD_ID }, REFUSED: undefined }));
      if (!stampsOf(getState()).some(isSame(stamp))) return { card: null }; // removed, or the device has left the location
      hasLeft = true;
      const card = await whileBound(getState, sendTimeStamp({ ...stamp, EMPLOYEE_ROLE_ID }));
      if (card?.ID) dispatch(addTimesheet(card)); // the next stamp doesn't wait for the event
      await dispatch(removeTimeStamp(stamp));
      return { card };
    } catch (failure) {
      if (isRefusal(failure)) {
        const marks = {
          ...(hasLeft && { SENT: undefined }),
          // They no longer hold that role. The next run finds another.
          ...(hasLeft && refusalCode(failure) === "RECORD_NOT_FOUND" && { EMPLOYEE_ROLE_ID: null }),
          REFUSED: isSignedOut(failure) ? undefined : (true as const),
        };
        await dispatch(changeStamp(stamp, marks)).catch(ignore);
      }
      throw failure;
    }
  };

async function findRole(pin: string, askRole: Run["askRole"]): Promise<number | null> {
  const found = await fetchEmployeeByPin(pin);
  return found.roles.length === 1 ? found.roles[0]!.Employee_Roles.ID : askRole(found);
}

const changeStamp =
  (stamp: OfflineTimeStamp, fields: Partial<OfflineTimeStamp>): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    dispatch(updateOfflineTimeCards(change(stampsOf(getState()), isSame(stamp), fields)));
    return saveNow("offline");
  };

const stampsOf = ({ offline }: RootState) => offline.timecards;
const isSame = (stamp: OfflineTimeStamp) => (other: OfflineTimeStamp) => stampKey(other) === stampKey(stamp);

/** None for a PIN that the device doesn't know. */
function cardsOf({ management }: RootState, pin: string): Timesheet[] {
  const employee = management.employees.findLast(({ PIN }) => PIN === pin);
  return management.timesheets.filter(({ EMPLOYEE_ID }) => EMPLOYEE_ID === employee?.ID);
}

/**
 * Whether this card was opened or closed by the stamp: it got no answer, or came back with an old copy of what the device
 * had saved. The back office may keep whole seconds. A card that was cut at 24 hours ends before its stamp.
 */
function hasCounted(card: Timesheet, { SENT, TIMESTAMP }: OfflineTimeStamp): boolean {
  const hasCut = SENT && card.ID === SENT.CARD_ID && isShortened(card) && card.DATE_END! < TIMESTAMP;
  return !!hasCut || [card.DATE_START, card.DATE_END].some((time) => time && Math.abs(time - TIMESTAMP) < 1000);
}

/** The stamp lies inside the card, or before it. */
const isDuplicateCheck = ({ DATE_START, DATE_END }: Timesheet, { TIMESTAMP }: OfflineTimeStamp): boolean =>
  DATE_END == null ? TIMESTAMP < DATE_START : TIMESTAMP !== DATE_START && TIMESTAMP < DATE_END;
