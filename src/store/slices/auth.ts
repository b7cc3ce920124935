import { createAction, createReducer } from "@reduxjs/toolkit";

/** Who this device is to the back office. */
export interface AuthState {
  token: string | null;
  location: number | null;
  /** The update channel chosen for this device. */
  codePushToken: string | null;
}

const initialState: AuthState = { token: null, location: null, codePushToken: null };

export const updateAuth = createAction<Partial<AuthState>>("UPDATE_AUTH");

export default createReducer(initialState, (on) => {
  on.addCase(updateAuth, (auth, { payload }) => ({ ...auth, ...payload }));
});
