import type { InventoryLogEntry } from "@/records/stock";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";

/** Changes of the products' stock; `selected` is a product's `ID`. */
type InventoryLogState = ListSliceState<InventoryLogEntry>;

export default defineSlice<InventoryLogState>({ ...emptyList, filter: { TYPE: [], PLATFORM: [] } }).reducer();
