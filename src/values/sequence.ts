import { CUSTOMIZATION_TYPES } from "@/records/menu";

interface Placed {
  /** 0: not placed yet. */
  SEQ?: number;
  /** Of a modifier group. */
  TYPE?: unknown;
  /** Of a line's selection. */
  MODIFIER_TYPE?: unknown;
}

/** Sorts modifier groups, categories and selections as they are shown: variants first, what isn't placed last. */
export const compareSequence = (first: Placed | Placed[], second: Placed | Placed[]) => compare(first, second, 1000);

/** The same for the kitchen's paper, where what isn't placed stands behind the places from 1000, too. */
export const compareOnPaper = (first: Placed | Placed[], second: Placed | Placed[]) => compare(first, second, 100_000);

function compare(first: Placed | Placed[], second: Placed | Placed[], unplaced: number): number {
  const a = Array.isArray(first) ? first[0] : first;
  const b = Array.isArray(second) ? second[0] : second;
  if (isVariant(a)) return -100_000;
  if (isVariant(b)) return 100_000;
  return (a?.SEQ || unplaced) - (b?.SEQ || unplaced);
}

const isVariant = (item?: Placed) =>
  item?.TYPE === CUSTOMIZATION_TYPES.VARIANT || item?.MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT;
