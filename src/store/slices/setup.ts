import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Location } from "@/records/shop";

export interface SetupState {
  /** Where the account may bind this device. */
  locations: Pick<Location, "ID" | "NAME">[];
}

const initialState: SetupState = { locations: [] };

export const updateSetupInformation = createAction<Partial<SetupState>>("UPDATE_SETUP");

export default createReducer(initialState, (on) => {
  on.addCase(updateSetupInformation, (setup, { payload }) => ({ ...setup, ...payload }));
});
