import { useState } from "react";
import { LONG_AGO } from "../buttons/strayTaps";

/**
 * Since when something else lies at each place of a list, for the `Standing` around it. After another `question` nothing
 * counts as moved: whoever asks for other items means those. It is always the same array, so that only what has moved is
 * drawn anew.
 */
export function usePlaces<Item>(
  items: readonly Item[],
  keyOf: (item: Item, place: number) => unknown,
  question?: string | boolean,
): readonly number[] {
  const [known] = useState({ items: [] as readonly Item[], question, keys: [] as unknown[], since: [] as number[] });
  if (known.items === items && known.question === question) return known.since;
  const keys = items.map(keyOf);
  keys.forEach((key, place) => {
    if (known.question !== question || place >= known.keys.length) known.since[place] = LONG_AGO;
    else if (known.keys[place] !== key) known.since[place] = performance.now();
  });
  Object.assign(known, { items, question, keys });
  return known.since;
}
