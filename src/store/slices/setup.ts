import type { Location } from "@/records/shop";
import { defineSlice } from "../defineSlice";

export interface SetupState {
  /** Where the account may bind this device. */
  locations: Pick<Location, "ID" | "NAME">[];
}

const { merges, reducer } = defineSlice<SetupState>({ locations: [] });

export const updateSetupInformation = merges("UPDATE_SETUP");

export default reducer();
