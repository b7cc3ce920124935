/** What fields need of the form they stand in; Formik's form has it. */
export interface FormState {
  values: object;
  /** What is wrong, by field. */
  errors: object;
  /** The fields whose errors may show: all of them once a submit was tried. */
  touched: object;
  setFieldValue: (name: string, value: unknown) => unknown;
  /** What a field itself finds wrong with what is typed, or null: until then the form isn't submitted. */
  refuse?: (name: string, problem: string | null) => void;
}

/** The entry of a field, whatever its name holds: a dotted one is no path here. */
export const entryOf = (record: object, name = "") => (record as Record<string, unknown>)[name];
