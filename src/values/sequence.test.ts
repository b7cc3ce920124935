/*
 * Sorts one mixed list to check all ranks at once.
 */
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import { compareSequence } from "./sequence";

test("variants come first, then what is placed, then the rest; a list counts as its first", () => {
  const variant = { SEQ: 9, MODIFIER_TYPE: CUSTOMIZATION_TYPES.VARIANT };
  const price = { SEQ: 2, MODIFIER_TYPE: CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT };
  const [unplaced, last, list] = [{ SEQ: 0 }, { SEQ: 999 }, [{ SEQ: 1 }, { SEQ: 5000 }]];
  // The unplaced 0 counts as 1000, just behind 999. AUTOMATIC_VARIANT gets no precedence and sorts
  // by its 2.
  expect([unplaced, last, price, variant, list].sort(compareSequence)).toEqual([variant, list, price, last, unplaced]);
});
