import type { Check, DiningTable } from "@/records/tables";
import { append, change, changerOf, hasId, remove, upsert, without } from "../changeList";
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

const changeChecks = changerOf((state) => state.table.checks, updateChecks);
const changeTables = changerOf((state) => state.table.data, updateTableData);

export const putCheck = changeChecks(upsert<Check>);
export const putTable = changeTables(upsert<DiningTable>);
export const addTable = changeTables(append<DiningTable>);
export const archiveTable = changeTables(without<DiningTable>);

/** Replaces a table by its `UNIQUE_ID`, or with null removes it. */
export const updateTable = changeTables((tables, uniqueId: string, table: DiningTable | null) => {
  const isIt = (held: DiningTable) => held.UNIQUE_ID === uniqueId;
  return table ? change(tables, isIt, () => table) : remove(tables, isIt);
});

export const fetchTable =
  (id: number): Thunk<DiningTable | null> =>
  (_, getState) =>
    getState().table.data.find(hasId(id)) ?? null;

export default reducer();
