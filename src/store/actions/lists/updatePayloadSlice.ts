import { hasId, merge } from "@/store/changeList";
import type { Section } from "@/store/listSlice";
import { type RootState, type Thunk, updateSlice } from "@/store/reducer";

interface Row {
  ID: number | string;
}

/** Lays the fields over the record with their `ID`, in the list of a slice that `updateSlice` may write into. */
export const updatePayloadSlice =
  (slice: keyof RootState, fields: Row & object): Thunk =>
  (dispatch, getState) => {
    const held = getState()[slice] as { data?: Row[] | Section<Row>[]; serverData?: Row[] };
    const { data: list = [], serverData: loaded = [] } = held;
    const data = isSectioned(list) ? mergeIntoSection(list, fields) : merge(list, fields);
    const serverData = merge(loaded, fields); // the next page makes the sections anew, of these
    const changes = { ...(data !== list && { data }), ...(serverData !== loaded && { serverData }) };
    if (Object.keys(changes).length > 0) dispatch(updateSlice({ [slice]: changes }));
  };

const isSectioned = (list: Row[] | Section<Row>[]): list is Section<Row>[] => !!list[0] && "title" in list[0];

function mergeIntoSection(sections: Section<Row>[], fields: Row): Section<Row>[] {
  const holder = sections.find((section) => section.data.some(hasId(fields.ID)));
  if (!holder) return sections;
  return sections.map((section) => (section === holder ? { ...section, data: merge(section.data, fields) } : section));
}
