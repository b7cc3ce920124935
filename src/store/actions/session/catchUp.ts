import { request } from "@/backoffice/request";
import type { CardReader } from "@/records/readers";
import type { DiningTable } from "@/records/tables";
import type { Thunk } from "../../reducer";
import { updateCardReaders } from "../../slices/hardware";
import { updateTableData } from "../../slices/table";
import { whileBound } from "../../whileBound";
import { reloadChecklists } from "../staff/checklists";
import { readLocation } from "./readLocation";
import { layOver } from "./takeLocation";

/** Reads what came by no event while the line was down: all of the location, its tables, card readers and checklists. */
export const catchUp = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const before = getState();
  const optional = <Item>(path: string) => request<Item[] | undefined>(path).catch(() => undefined);
  const others = Promise.all([optional<CardReader>("readers"), optional<DiningTable>("tables")]);
  const [[readers, tables]] = await Promise.all([whileBound(getState, others), dispatch(readLocation())]);
  const { list } = layOver(before, getState());
  dispatch(updateCardReaders(list(({ hardware }) => hardware.readers, readers)));
  dispatch(updateTableData(list(({ table }) => table.data, tables)));
  await dispatch(reloadChecklists());
};
