/*
 * Checks how the end of a custom range is treated, with both dialogs mocked to answer at once.
 */
import { showFilterModal } from "@/ui/dialogs/showFilterModal";
import { showDateRangeModal } from "@/ui/pickers/showDateRangeModal";
import { askForRange } from "./timeRange";

jest.mock("@/ui/dialogs/showFilterModal", () => ({ showFilterModal: jest.fn() }));
jest.mock("@/ui/pickers/showDateRangeModal", () => ({ showDateRangeModal: jest.fn() }));

const march = (day: number, hour = 0, minute = 0) => +new Date(2024, 2, day, hour, minute);

// 23:59 lies less than a minute before the day's end, so the end moves to the last millisecond,
// march(8) - 1. 17:00 stays as picked.
test.each([
  ["11:59 PM keeps the sales of that minute", march(7, 23, 59), march(8) - 1],
  ["another time ends there", march(7, 17), march(7, 17)],
])("a custom range until %s", async (_, picked, end) => {
  // Custom Range is the last entry offered, so slice(-1) picks it; an entry added after it would
  // break both cases.
  jest.mocked(showFilterModal).mockImplementation(async (ranges) => ranges.slice(-1));
  jest.mocked(showDateRangeModal).mockResolvedValue({ start: march(5), end: picked });
  expect(await askForRange({ start: 0, end: 0 })).toEqual({ start: march(5), end });
});
