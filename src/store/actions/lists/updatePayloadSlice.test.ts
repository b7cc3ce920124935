import { reducer, updateSlice } from "@/store/reducer";
import { updatePayloadSlice } from "./updatePayloadSlice";

/** What `updatePayloadSlice` dispatches while the slice shows this list. */
function updated(slice: "patrons" | "transaction", data: object[], fields: { ID: number | string; NAME: string }) {
  const state = reducer(reducer(undefined, { type: "START" }), updateSlice({ [slice]: { data } }));
  const dispatch = jest.fn();
  updatePayloadSlice(slice, fields)(dispatch, () => state);
  return dispatch.mock.calls.map(([action]) => action.payload);
}

test("a record takes new fields in a flat list and in sections; an unknown id changes nothing", () => {
  const fields = { ID: 7, NAME: "Ada" };
  const other = { ID: 8, NAME: "Bo" };
  const record = { ID: 7, NAME: "?", PHONE: "1" };
  expect(updated("patrons", [other, record], fields)).toEqual([
    { patrons: { data: [other, { ID: 7, NAME: "Ada", PHONE: "1" }] } },
  ]);
  const sections = [
    { title: "Today", data: [other] },
    { title: "Monday", data: [record] },
  ];
  expect(updated("transaction", sections, fields)).toEqual([
    { transaction: { data: [sections[0], { title: "Monday", data: [{ ID: 7, NAME: "Ada", PHONE: "1" }] }] } },
  ]);
  for (const list of [[], [other], sections]) expect(updated("patrons", list, { ID: "7", NAME: "Ada" })).toEqual([]);
});
