import { type ActionReducerMapBuilder, createAction, createReducer } from "@reduxjs/toolkit";

/** Makes the actions of a slice that only set fields, and its reducer. */
export function defineSlice<State extends object>(initialState: State) {
  /** The fields that each type of action sets, by its payload. */
  const setters = new Map<string, (payload: never) => object>();
  return {
    /** An action that puts its payload into this field. */
    sets<Field extends keyof State>(field: Field, type: string) {
      setters.set(type, (value: State[Field]) => ({ [field]: value }));
      return createAction<State[Field]>(type);
    },
    /** An action that lays its payload over the slice. */
    merges(type: string) {
      setters.set(type, (fields: Partial<State>) => fields);
      return createAction<Partial<State>>(type);
    },
    /** Comes last in the file. Actions that do more than these get their cases here. */
    reducer: (addCases?: (on: ActionReducerMapBuilder<State>) => void) =>
      createReducer(initialState, (on) => {
        for (const [type, toFields] of setters) {
          on.addCase(type, (state, action: { type: string; payload: never }) => ({
            ...state,
            ...toFields(action.payload),
          }));
        }
        addCases?.(on);
      }),
  };
}
