import { createReducer } from "@reduxjs/toolkit";
import type { InventoryLogEntry } from "@/records/stock";
import { emptyList, type ListSliceState } from "../listSlice";

/** Changes of the products' stock; `selected` is a product's `ID`. */
type InventoryLogState = Omit<ListSliceState<InventoryLogEntry>, "serverData">;

const { serverData: _, ...list } = emptyList;
const initialState: InventoryLogState = { ...list, filter: { TYPE: [], PLATFORM: [] } };

export default createReducer(initialState, () => {});
