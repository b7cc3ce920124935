import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import type { Labeler } from "@/records/printers";
import type { CardReader } from "@/records/readers";
import type { DiningTable } from "@/records/tables";
import type { Thunk } from "@/store/reducer";
import { updateCardReaders } from "@/store/slices/hardware";
import { updateLabelDevices } from "@/store/slices/label";
import { updateTableData } from "@/store/slices/table";
import { whileBound } from "@/store/whileBound";
import { reloadChecklists } from "../staff/checklists";
import { readLocation } from "./readLocation";
import { layOver } from "./takeLocation";

/**
 * Reads what came by no event, or by one that was missed: all of the location, its tables, card readers, label printers
 * and checklists.
 */
export const catchUp = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const before = getState();
  const optional = <Item>(path: string) => listOf(request<Item[]>(path)).catch(() => undefined);
  const others = Promise.all([
    optional<CardReader>("readers"),
    optional<DiningTable>("tables"),
    optional<Labeler>("labels/devices/active"),
  ]);
  const [[readers, tables, labelers]] = await Promise.all([whileBound(getState, others), dispatch(readLocation())]);
  const { list } = layOver(before, getState());
  dispatch(updateCardReaders(list(({ hardware }) => hardware.readers, readers)));
  dispatch(updateTableData(list(({ table }) => table.data, tables)));
  dispatch(updateLabelDevices(list(({ label }) => label.devices, labelers)));
  await dispatch(reloadChecklists());
};
