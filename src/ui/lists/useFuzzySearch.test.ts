/*
 * Holds `fuzzySearch` to the answers and order of one plain Fuse search over the whole list: its
 * sieve may save work but lose nothing.
 */
import Fuse from "fuse.js";
import { fuzzySearch } from "./useFuzzySearch";

const NAMES = ["Flat White", "Caffè Latte", "Iced Latte", "Ham & Cheese Croissant with Whole Grain Mustard", "Tea", ""];
const items = NAMES.flatMap((NAME) => ["Coffee", "Bakery", null].map((CATEGORY_NAME) => ({ NAME, CATEGORY_NAME })));
const options = { keys: ["NAME", "CATEGORY_NAME"], threshold: 0.3 };

// `flxt whxtx` lacks 3 of 10 letters in "Flat White", exactly the 0.3 allowed. The last search
// lacks 19 of 53, but beyond 32 letters the sieve passes everything.
test.each([
  "LATTE",
  "lattx",
  "caffe latte",
  "bakxry",
  "flxt whxtx",
  "mustard",
  "ham & cheese croissant with whole 1234567890123456789",
])("rules out nothing that answers %j", async (search) => {
  const all = new Fuse(items, { ...options, ignoreLocation: true }).search(search).map(({ item }) => item);
  // Two empty lists would agree as well.
  expect(all).not.toEqual([]);
  expect(await fuzzySearch(items, search, options)).toEqual(all);
});
