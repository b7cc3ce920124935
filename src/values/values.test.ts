/*
 * Checks the small helpers for money, lists, ids, waiting, texts, flags and colours. Most tests
 * hand rows of results and expectations to one helper, which compares them in turn. Those that
 * depend on the time set a fake clock first and give the real one back before they compare.
 */
import { bitwiseDarken, darken, hexToRgb, rgbToHex } from "./colors";
import { inverseString, numberToBoolean } from "./flags";
import { randomId, randomSecureString, randomString } from "./ids";
import { deepClone, filterUnique, objectDot, parseIdDict, uniqueBy, updateStateDelegator } from "./lists";
import { minutesToHours } from "./minutesToHours";
import { decimalToDollars, formatNumberCommas, readAmount, toDollars } from "./money";
import { readNumber } from "./readNumber";
import { abbreviate, capitalize, capitalizeFirst, replaceAll, sanitizeCardName, validateSearch } from "./text";
import { asyncDelay } from "./wait";

/** Each row: what is called, and what it must give. */
const gives = (rows: (readonly [unknown, unknown])[]) => {
  // toEqual takes NaN as equal to NaN, which the row for "abc" needs. The first row that differs
  // ends the test.
  for (const [result, expected] of rows) expect(result).toEqual(expected);
};

test("money is written and read in whole cents", () => {
  // Binary fractions decide the halves: 1.005 * 100 falls just short of 100.5 and gives 100, while
  // 2.675 * 100 is 267.5 and gives 268. "12abc" is 1200 for the lenient reader but null for
  // readAmount, whose pattern must match the whole text. The barcode matches that pattern and
  // fails only for its size.
  gives([
    [toDollars(0), "0.00"],
    [toDollars(5), "0.05"],
    [toDollars(50), "0.50"],
    [toDollars("2500"), "25.00"],
    [toDollars(null, true), "$0.00"],
    [toDollars(-1999, true), "-$19.99"],
    [decimalToDollars(""), 0],
    [decimalToDollars("$1,234.56"), 123456],
    [decimalToDollars("1.005"), 100],
    [decimalToDollars("2.675"), 268],
    [decimalToDollars("-3.5"), -350],
    [decimalToDollars("12abc"), 1200],
    [decimalToDollars("abc"), Number.NaN],
    [readAmount(" "), 0],
    [readAmount("$1,234.5"), 123450],
    [readAmount(".5 "), 50],
    ...["25,50", "1,23.45", "$", ".", "12abc", "-3", "036000291452"].map((text) => [readAmount(text), null] as const),
    [readNumber("1234567.5"), 1234567.5],
    [readNumber("96385074"), null], // the shortest barcode
    [formatNumberCommas(null), ""],
    [formatNumberCommas(999), "999"],
    [formatNumberCommas(-123456), "-123,456"],
    [formatNumberCommas("1234567.8912"), "1,234,567.8912"],
  ]);
});

test("lists are indexed and changed by id", () => {
  const five = { ID: 5, NAME: "first" };
  const again = { ID: 5, NAME: "second" };
  const list = [five, { ID: 2 }, again];
  // 2 comes before 5 although it stands later in the list, because the ids serve as whole-number
  // keys.
  expect(filterUnique(list)).toEqual([{ ID: 2 }, five]);
  expect(parseIdDict(list)[5]).toBe(again);
  expect(uniqueBy([{ ID: 1 }, { ID: "1" }, { ID: 1 }], "ID")).toEqual([{ ID: 1 }, { ID: "1" }]);
  // Only the first record with the id is replaced; the second 5 stays.
  expect(updateStateDelegator(list, 5, { ID: 5, NAME: "new" })).toEqual([{ ID: 5, NAME: "new" }, { ID: 2 }, again]);
  expect(updateStateDelegator(list, 2)).toEqual([five, again]);
  // toBe: an unknown id gives back the very same list, not a copy.
  expect(updateStateDelegator(list, 9)).toBe(list);
});

test("a path through a record ends at the first thing missing", () => {
  // A total of 0 is a value and comes back as such; only null or undefined ends the path.
  gives([
    [objectDot({ PAYMENT_INTENT: { TOTAL: 0 } }, "PAYMENT_INTENT.TOTAL"), 0],
    [objectDot({ PAYMENT_INTENT: null }, "PAYMENT_INTENT.TOTAL"), null],
    [objectDot(undefined, "TOTAL"), null],
    [deepClone({ a: undefined, b: Number.NaN }), { b: null }],
  ]);
});

test("secure ids sort by the time they were made", () => {
  // The four ids are made at 999, 0, 1 and 2 milliseconds, so the order must also hold where a new
  // second begins.
  jest.useFakeTimers({ now: 1_760_000_000_998 });
  const ids = Array.from({ length: 4 }, () => {
    jest.advanceTimersByTime(1);
    return randomSecureString();
  });
  jest.useRealTimers();
  expect([...ids].sort()).toEqual(ids);
  for (const id of ids) expect(id).toMatch(/^[0-9A-Za-z]{27}$/);
});

test("no id of a line comes twice, and none is 0", () => {
  // A million calls are one full cycle, wherever the count happened to start.
  const ids = new Set(Array.from({ length: 1_000_000 }, randomId));
  expect(ids.size).toBe(1_000_000);
  expect(ids.has(0) || ids.has(1_000_001)).toBe(false);
});

test("random texts have their length and alphabet", () => {
  gives([
    [randomString(0), ""],
    [randomString(3, "a"), "aaa"],
  ]);
  expect(randomString(5000)).toMatch(/^[a-uw-zA-UW-Z0-9]{5000}$/);
});

test("work and its wait last a quarter of a second together", async () => {
  jest.useFakeTimers({ now: 1_000_000 });
  // A start 100 ms ago leaves 150 to wait, one 400 ms ago nothing, and one in the future no more
  // than the full 250.
  const waits = [-100, -400, 5000].map(async (since) => {
    await asyncDelay(1_000_000 + since);
    return Date.now() - 1_000_000;
  });
  // The timers must run out before the real clock returns, since each wait reads Date.now() when
  // it ends.
  await jest.runAllTimersAsync();
  jest.useRealTimers();
  expect(await Promise.all(waits)).toEqual([150, 0, 250]);
});

test("texts, flags and colours", () => {
  // "$&" would insert the match in a plain replace, but must arrive literally here. "Smith, John"
  // loses its comma and blank together, becomes one word and gives SM. 02/30/2024 passes because
  // the form is checked, not the calendar. The default amount of 0.5 is cut off again, so the
  // colour stays; with -100, the red 5C, which is 92, stops at 0.
  gives([
    [capitalize("iced  oat LATTE"), "Iced  Oat LATTE"],
    [capitalizeFirst("POS"), "Pos"],
    [replaceAll("a.b.c", ".", "$&"), "a$&b$&c"],
    [abbreviate("For Here"), "FH"],
    [abbreviate("Delivery"), "DE"],
    [abbreviate("J. Smith"), "JS"],
    [abbreviate("Smith, John"), "SM"],
    [abbreviate("x"), "X"],
    [abbreviate("Bar "), "B"],
    [sanitizeCardName("DOE/JOHN"), "JOHN DOE"],
    [sanitizeCardName("/JOHN"), "JOHN"],
    [sanitizeCardName("DOE/"), "DOE"],
    [sanitizeCardName(" JOHN DOE "), "JOHN DOE"],
    [validateSearch("02/30/2024"), true],
    [validateSearch("2/30/2024"), false],
    [inverseString("1"), "0"],
    [inverseString(0), "1"],
    [inverseString(undefined), "0"],
    [numberToBoolean("1") && !numberToBoolean(true), true],
    [minutesToHours(90), "1.50"],
    [minutesToHours(0), 0],
    [hexToRgb("#FF8000"), "255,128,0"],
    [rgbToHex("0, 10, 255"), "000AFF"],
    [darken("#FF8000"), "804000"],
    [bitwiseDarken("#5CAABC"), "#5caabc"],
    [bitwiseDarken("#5CAABC", -100), "#004658"],
  ]);
});
