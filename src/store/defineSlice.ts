import { type ActionReducerMapBuilder, createAction, createReducer } from "@reduxjs/toolkit";

/** Makes the actions of a slice, and its reducer. */
export function defineSlice<State extends object>(initialState: State) {
  /** The fields that each type of action sets. */
  const setters = new Map<string, (state: State, payload: never) => Partial<State>>();
  /** An action that sets what a function makes of the slice and the payload. */
  const changes = <Payload = void>(type: string, toFields: (state: State, payload: Payload) => Partial<State>) => {
    setters.set(type, toFields);
    return createAction<Payload>(type);
  };
  return {
    changes,
    /** An action that puts its payload into this field. */
    sets: <Field extends keyof State>(field: Field, type: string) =>
      changes<State[Field]>(type, (_, value) => {
        const fields: Partial<State> = {};
        fields[field] = value;
        return fields;
      }),
    /** An action that lays its payload over the slice. */
    merges: (type: string) => changes<Partial<State>>(type, (_, fields) => fields),
    /** Comes last in the file. Actions of other files, and those that may leave all as it is, get their cases here. */
    reducer: (addCases?: (on: ActionReducerMapBuilder<State>) => void) =>
      createReducer(initialState, (on) => {
        for (const [type, toFields] of setters) {
          on.addCase(type, (state, { payload }: { type: string; payload: never }) => ({
            ...state,
            ...toFields(state as State, payload),
          }));
        }
        addCases?.(on);
      }),
  };
}
