import { createAction } from "@reduxjs/toolkit";
import { defineSlice } from "../defineSlice";

/** What the sign-in screens share, and whether a new version waits to be installed. */
interface EntryState {
  /** The number that signs in: "1" and ten digits. */
  phone: string | null;
  /** The pending sign-in, until the code of its text message is typed. */
  unique: string | null;
  hasCodepushUpdate: boolean;
  isMandatoryUpdate: boolean;
}

const { sets, reducer } = defineSlice<EntryState>({
  phone: null,
  unique: null,
  hasCodepushUpdate: false,
  isMandatoryUpdate: false,
});

export const updateEntryPhone = sets("phone", "UPDATE_PHONE");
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

export default reducer((on) => {
  on.addCase(updateUnique, (entry, { payload }) => ({ ...entry, ...payload }));
  on.addCase(resetEntryUnique, (entry) => ({ ...entry, unique: null }));
  on.addCase(updateHasCodepushUpdate, (entry, { payload }) => ({ ...entry, ...payload }));
});
