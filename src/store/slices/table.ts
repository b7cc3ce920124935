import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Check, DiningTable } from "@/records/tables";
import { change, hasId, remove, upsert } from "../changeList";
import type { Thunk } from "../reducer";

/** Table service. */
interface TableState {
  checks: Check[];
  data: DiningTable[];
  /** The check whose table the cart serves; null: no table service. */
  id: number | null;
}

const initialState: TableState = { checks: [], data: [], id: null };

export const updateTableData = createAction<DiningTable[]>("UPDATE_TABLE_DATA");
export const updateChecks = createAction<Check[]>("UPDATE_CHECKS");
export const updateTableID = createAction<number | null>("UPDATE_TABLE_ID");
export const updateTableRaw = createAction<Partial<TableState>>("UPDATE_TABLE");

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

export default createReducer(initialState, (on) => {
  on.addCase(updateTableData, (table, { payload }) => ({ ...table, data: payload }));
  on.addCase(updateChecks, (table, { payload }) => ({ ...table, checks: payload }));
  on.addCase(updateTableID, (table, { payload }) => ({ ...table, id: payload }));
  on.addCase(updateTableRaw, (table, { payload }) => ({ ...table, ...payload }));
});
