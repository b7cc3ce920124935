import type { Check, DiningTable } from "@/records/tables";
import { change, hasId, remove, upsert } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** Table service. */
interface TableState {
  checks: Check[];
  data: DiningTable[];
  /** The check whose table the cart serves; null: no table service. */
  id: number | null;
}

const { sets, merges, reducer } = defineSlice<TableState>({ checks: [], data: [], id: null });

export const updateTableData = sets("data", "UPDATE_TABLE_DATA");
export const updateChecks = sets("checks", "UPDATE_CHECKS");
export const updateTableID = sets("id", "UPDATE_TABLE_ID");
export const updateTableRaw = merges("UPDATE_TABLE");

export const putCheck =
  (check: Check): Thunk =>
  (dispatch, getState) =>
    dispatch(updateChecks(upsert(getState().table.checks, check)));

export const putTable =
  (table: DiningTable): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTableData(upsert(getState().table.data, table)));

export const addTable =
  (table: DiningTable): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTableData([...getState().table.data, table]));

export const archiveTable =
  ({ ID }: Pick<DiningTable, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTableData(remove(getState().table.data, hasId(ID))));

/** Replaces a table by its `UNIQUE_ID`, or with null removes it. */
export const updateTable =
  (uniqueId: string, table: DiningTable | null): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().table;
    const isIt = (held: DiningTable) => held.UNIQUE_ID === uniqueId;
    dispatch(updateTableData(table ? change(data, isIt, () => table) : remove(data, isIt)));
  };

export const fetchTable =
  (id: number): Thunk<DiningTable | null> =>
  (_, getState) =>
    getState().table.data.find(hasId(id)) ?? null;

export default reducer();
