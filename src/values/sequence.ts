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
export function compareSequence(first: Placed | Placed[], second: Placed | Placed[]): number {
  const a = Array.isArray(first) ? first[0] : first;
  const b = Array.isArray(second) ? second[0] : second;
  if (isVariant(a)) return -100_000;
  if (isVariant(b)) return 100_000;
  return placeOf(a) - placeOf(b);
}

const isVariant = (item?: Placed) =>
  item?.TYPE === CUSTOMIZATION_TYPES.VARIANT || item?.MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT;

const placeOf = (item?: Placed) => item?.SEQ || 1000;
