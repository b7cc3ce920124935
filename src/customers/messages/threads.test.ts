/*
 * Checks the search and the time labels of threads against the demo texts, all placed relative to
 * one fixed afternoon.
 */
import { DAY } from "@/records/common";
import { exampleTexts } from "../../../demo/seed/customers";
import { renderLastMessage, searchThreads, toThreads } from "./threads";

/**
 * Month 0 is January. Two days back from here crosses the year, hence "12/30/24" below.
 */
const AFTERNOON = new Date(2025, 0, 1, 15, 5).getTime();
const threads = toThreads(exampleTexts(AFTERNOON));

test.each([
  ["omar hadad", [["14155550163", 2]]],
  ["(415) 555-0188", [["14155550188", 2]]],
  [
    "555016",
    [
      ["14155550162", 2],
      ["14155550163", 2],
    ],
  ],
  ["scarf", []],
])("a search for %j finds whole threads, the latest first", (search, found) => {
  // The length is compared too, so a search that cut threads down to their matching texts would
  // fail.
  expect(searchThreads(threads, search).map(({ ID, data }) => [ID, data.length])).toEqual(found);
});

test("a thread tells the time of today's last text, and the day of an older one", () => {
  // Real timers return before the expectation, so a failure doesn't leave the clock faked.
  jest.useFakeTimers({ now: AFTERNOON });
  const labels = [0, 1, 2].map((days) => renderLastMessage(AFTERNOON - days * DAY));
  jest.useRealTimers();
  expect(labels).toEqual(["3:05pm", "Yesterday", "12/30/24"]);
});
