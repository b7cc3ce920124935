/*
 * Checks `paymentAge` at ten past midnight, where calendar days and spans of 24 hours disagree.
 */
import { COLORS } from "@/ui/colors";
import { paymentAge } from "./paymentAge";

const at = (day: number, hour: number, minute = 0) => new Date(2026, 4, day, hour, minute).getTime();

// At 00:10 on the 10th, 23:59 is eleven minutes ago yet "Yesterday"; 23:30 on the 8th is 24 hours
// 40 minutes ago, so one whole day.
test.each([
  [at(10, 0, 1), "Today", COLORS.TAVE_MAIN],
  [at(9, 23, 59), "Yesterday", COLORS.SOON_ORANGE],
  [at(8, 23, 30), "1 day ago", COLORS.SOON_ORANGE],
  [at(6, 0), "4 days ago", COLORS.SCHEDULE_RED],
])("just after midnight, a card held since %d is from %s", (paid, label, color) => {
  expect(paymentAge(paid, at(10, 0, 10))).toEqual({ label, color });
});
