import type { LineItem } from "@/records/tickets";
import { countGroups, followLines } from "./groups";

test("groups follow their ticket: a saved line keeps its place, a new one joins the last, a removed one leaves", () => {
  const lines = [{ ID: 1 }, { ID: 2001, CART_ID: 2 }, { ID: 4 }] as LineItem[];
  expect(followLines([[2, 1], [3], []], lines)).toEqual([[2001, 1], [], [4]]);
  expect(followLines([], lines)).toEqual([[1, 2001, 4]]);
});

test("groups come and go one at a time, and none that holds a line", () => {
  expect(countGroups([[1], []], "7")).toEqual([[1], [], []]);
  expect(countGroups([[1], []], "x")).toEqual([[1]]);
  expect(countGroups([[], [1]], "1")).toEqual([[], [1]]);
});
