// A count of many things takes long. Each employee's own outlives its dialog, the register's lock and a restart.
import { officeTime } from "@/backoffice/officeTime";
import type { RootState, Thunk } from "@/store/reducer";
import { type Count, updateCounting } from "@/store/slices/counting";

type Subject = "products" | "ingredients";

const keyOf = ({ shop }: RootState, subject: Subject) => `${subject} ${shop.employee?.ID ?? ""}`;

const NOTHING: Count = {};

export const countOf = (state: RootState, subject: Subject): Count => state.counting[keyOf(state, subject)] ?? NOTHING;

export const noteCount =
  (subject: Subject, id: number, typed: string): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const count = { ...countOf(state, subject), [id]: { typed, time: officeTime() } };
    dispatch(updateCounting({ ...state.counting, [keyOf(state, subject)]: count }));
  };

/** It was saved, or is given up. Whoever counted may have locked the register meanwhile. */
export const endCount =
  (count: Count): Thunk =>
  (dispatch, getState) => {
    const others = Object.entries(getState().counting).filter(([, held]) => held !== count);
    dispatch(updateCounting(Object.fromEntries(others)));
  };
