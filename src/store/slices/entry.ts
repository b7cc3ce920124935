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

const { changes, sets, merges, reducer } = defineSlice<EntryState>({
  phone: null,
  unique: null,
  hasCodepushUpdate: false,
  isMandatoryUpdate: false,
});

export const updateEntryPhone = sets("phone", "UPDATE_PHONE");
export const updateUnique = merges("UPDATE_UNIQUE");
export const resetEntryUnique = changes("RESET_UNIQUE", () => ({ unique: null }));
const updateVersion = merges("UPDATE_HAS_CODEPUSH_UPDATE");
export const updateHasCodepushUpdate = (hasCodepushUpdate: boolean, isMandatoryUpdate: boolean) =>
  updateVersion({ hasCodepushUpdate, isMandatoryUpdate });

export default reducer();
