import { defineSlice } from "../defineSlice";

/** What a form holds that nobody has saved yet. */
export interface HeldForm {
  /** Of its record; "new" for one that is being made. */
  id: number | "new";
  entries: object;
}

/** Android may end the app while the photo picker lies over it: the form below comes back after the restart. */
interface HeldFormState {
  form: HeldForm | null;
}

const { sets, reducer } = defineSlice<HeldFormState>({ form: null });

export const updateHeldForm = sets("form", "UPDATE_HELD_FORM");

export default reducer();
