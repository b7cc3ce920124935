import { createAction, createReducer } from "@reduxjs/toolkit";

/** What the sign-in screens share, and whether a new version waits to be installed. */
interface EntryState {
  /** The number that signs in: "1" and ten digits. */
  phone: string | null;
  /** The pending sign-in, until the code of its text message is typed. */
  unique: string | null;
  hasCodepushUpdate: boolean;
  isMandatoryUpdate: boolean;
}

const initialState: EntryState = { phone: null, unique: null, hasCodepushUpdate: false, isMandatoryUpdate: false };

export const updateEntryPhone = createAction<string | null>("UPDATE_PHONE");
export const updateUnique = createAction(
  "UPDATE_UNIQUE",
  ({ phone, unique }: Pick<EntryState, "phone" | "unique">) => ({
    payload: { phone, unique },
  }),
);
export const resetEntryUnique = createAction("RESET_UNIQUE");
export const updateHasCodepushUpdate = createAction(
  "UPDATE_HAS_CODEPUSH_UPDATE",
  (hasCodepushUpdate: boolean, isMandatoryUpdate: boolean) => ({ payload: { hasCodepushUpdate, isMandatoryUpdate } }),
);

export default createReducer(initialState, (on) => {
  on.addCase(updateEntryPhone, (entry, { payload }) => ({ ...entry, phone: payload }));
  on.addCase(updateUnique, (entry, { payload }) => ({ ...entry, ...payload }));
  on.addCase(resetEntryUnique, (entry) => ({ ...entry, unique: null }));
  on.addCase(updateHasCodepushUpdate, (entry, { payload }) => ({ ...entry, ...payload }));
});
