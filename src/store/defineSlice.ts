import {
  type ActionReducerMapBuilder,
  createAction,
  createReducer,
  freeze,
  type UnknownAction,
} from "@reduxjs/toolkit";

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
    reducer: (addCases: (on: ActionReducerMapBuilder<State>) => void = () => {}) => {
      const others = createReducer(initialState, addCases);
      return (state: State = initialState, action: UnknownAction): State => {
        const toFields = setters.get(action.type);
        if (!toFields) return others(state, action);
        // Without the library's drafts, which walk a whole cart or menu at every change of it.
        const next = { ...state, ...toFields(state, action.payload as never) };
        return process.env.NODE_ENV === "production" ? next : freeze(next, true);
      };
    },
  };
}
