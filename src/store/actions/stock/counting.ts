// A count of many things takes long. Each employee's own outlives its dialog, the register's lock and a restart.
import { listOf } from "@/backoffice/fillGaps";
import { officeTime } from "@/backoffice/officeTime";
import { IngredientCountRequests } from "@/backoffice/SupplyRequests";
import { Unconfirmed } from "@/backoffice/sendOnce";
import type { Time } from "@/records/common";
import type { Ingredient } from "@/records/stock";
import { hasId } from "@/store/changeList";
import type { RootState, Thunk } from "@/store/reducer";
import { saveNow } from "@/store/savedState";
import { type Count, updateCounting } from "@/store/slices/counting";
import { whileBound } from "@/store/whileBound";
import { dayjs } from "@/values/dates";
import { ignore } from "@/values/ignore";
import { readNumber } from "@/values/readNumber";
import { untilCaughtUp } from "../session/readLocation";

type Subject = "products" | "ingredients";

const keyOf = ({ shop }: RootState, subject: Subject) => `${subject} ${shop.employee?.ID ?? ""}`;

const NOTHING: Count = { rows: {} };

export const countOf = (state: RootState, subject: Subject): Count => state.counting[keyOf(state, subject)] ?? NOTHING;

export const noteCount =
  (subject: Subject, id: number, typed: string): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const count = countOf(state, subject);
    const held = subject === "ingredients" ? state.supply.data.find(hasId(id)) : undefined;
    const rows = { ...count.rows, [id]: { typed, time: officeTime(), ...(held && { expected: expectedOf(held) }) } };
    dispatch(updateCounting({ ...state.counting, [keyOf(state, subject)]: { ...count, rows } }));
  };

/** It was saved, or is given up. Whoever counted may have locked the register meanwhile. */
export const endCount = (count: Count): Thunk => replaceCount(count, NOTHING);

const replaceCount =
  (count: Count, next: Count): Thunk =>
  (dispatch, getState) => {
    const counts = Object.entries(getState().counting).map(([key, held]) => [key, held === count ? next : held]);
    dispatch(updateCounting(Object.fromEntries(counts)));
  };

/**
 * Books a count of ingredients, never twice: the second time it would undo what was sold since. Rejects with
 * `Unconfirmed` while nobody knows whether it is booked; the next try looks first.
 */
export const publishCount =
  (count: Count): Thunk<Promise<void>> =>
  async (dispatch) => {
    const { sent } = count;
    if (!sent || !(await isBooked(sent.ID))) return dispatch(execute(count));
    // What was typed since is a count of its own.
    const rows = Object.fromEntries(Object.entries(count.rows).filter(([, { time }]) => time > sent.time));
    const rest: Count = { rows };
    dispatch(replaceCount(count, rest));
    if (Object.keys(rows).length > 0) await dispatch(publishCount(rest));
  };

const draft =
  (count: Count): Thunk<Promise<number>> =>
  async (dispatch, getState) => {
    const fields = { ...dispatch(describe(count)), EXECUTED_ON: null, STATUS: "DRAFT", TYPE: "STANDARD" };
    return (await whileBound(getState, IngredientCountRequests.createCount(fields))).ID;
  };

const execute =
  (count: Count): Thunk<Promise<void>> =>
  async (dispatch) => {
    await dispatch(untilCaughtUp()); // or what came meanwhile would be missing
    const lastBooked = await findLastBooked();
    const ID = count.sent?.ID ?? (await dispatch(draft(count)));
    const noted: Count = { ...count, sent: { ID, time: officeTime() } };
    dispatch(replaceCount(count, noted));
    await saveNow("counting").catch(ignore); // an app that ends now must look first, too
    try {
      await IngredientCountRequests.execute(ID, {
        ...dispatch(describe(count, lastBooked)),
        EXECUTED_ON: officeTime(),
      });
    } catch (failure) {
      if (!(await isBooked(ID))) throw failure;
    }
    dispatch(endCount(noted));
  };

/** What a count holds when it is read is up to the back office. */
const isBooked = async (id: number): Promise<boolean> => {
  const count = await IngredientCountRequests.fetchCount(id).catch(() => null);
  if (count?.EXECUTED_ON === undefined) throw new Unconfirmed("Nobody knows whether the count is booked");
  return count.EXECUTED_ON !== null;
};

/** When the last count of anybody was booked; 0 where nobody knows. */
const findLastBooked = (): Promise<Time> =>
  listOf(IngredientCountRequests.fetchCounts())
    .then((counts) => Math.max(0, ...counts.map(({ EXECUTED_ON }) => EXECUTED_ON ?? 0)))
    .catch(() => 0);

/** In its display unit; undefined where nobody knows. */
export function expectedOf({ DISPLAY_STOCK }: Ingredient): number | undefined {
  const stock = Number.parseFloat(String(DISPLAY_STOCK));
  return Number.isNaN(stock) ? undefined : stock;
}

/**
 * What was counted, with all that was sold or delivered since. Where another count was booked since, it may have corrected
 * the same: what was counted then stands as it is, or both would take it off.
 */
function amountNow(item: Ingredient, row: Count["rows"][number], lastBooked: Time): number | null {
  const { typed, expected, time } = row;
  const counted = readNumber(typed);
  const now = expectedOf(item);
  if (counted === null || now === undefined || expected === undefined || time < lastBooked) return counted;
  return Math.max(0, Number((counted + now - expected).toFixed(6)));
}

/** What wasn't counted has what it should have by now, and an emptied row is null: both leave an ingredient alone. */
const describe =
  ({ rows }: Count, lastBooked = 0): Thunk<object> =>
  (_, getState) => ({
    NAME: `Inventory Count on ${dayjs().format("MM/DD/YYYY")}`,
    DESCRIPTION: "Completed on the point of sale.",
    INGREDIENTS: Object.fromEntries(
      getState().supply.data.map((item) => {
        const row = rows[item.ID];
        return [item.ID, row ? amountNow(item, row, lastBooked) : (expectedOf(item) ?? null)];
      }),
    ),
  });
