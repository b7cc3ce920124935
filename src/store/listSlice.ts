/** What stands behind a side list and the record picked from it. Some slices lack a field, some add their own. */
export interface ListSliceState<Row, Entry = Row> {
  /** Every record received since the last reset, kept whole while the list groups them. */
  serverData: Row[];
  /** What the list shows: records, or sections of them. */
  data: Entry[];
  /** "": no search. */
  search: string;
  /** The values chosen for each key; an empty list filters nothing. */
  filter: Record<string, unknown[]>;
  /** The `ID` of the record shown in the detail pane. */
  selected: number | string | null;
  /** The detail pane waits for a record just chosen. */
  loading: boolean;
}

export interface Section<Row> {
  title: string;
  /** Where two sections can have one title. */
  key?: string;
  data: Row[];
}

export const emptyList = { serverData: [], data: [], search: "", filter: {}, selected: null, loading: false };
