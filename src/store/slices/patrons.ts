import type { Patron } from "@/records/customers";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";

export default defineSlice<ListSliceState<Patron>>(emptyList).reducer();
