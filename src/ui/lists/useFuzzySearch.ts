import Fuse, { type FuseResult, type IFuseOptions } from "fuse.js";
import { startTransition, useEffect, useMemo, useState } from "react";
import { asyncTimeout } from "@/values/wait";

export interface Found<Item> {
  /** What was searched for. */
  search: string;
  /** The best answer first. */
  items: Item[];
}

/**
 * What answers a search, once typing pauses; null without a search, and until its first answer. A list of any length
 * holds up no key: the last answer stays while the next one is worked out. Keep `options` outside the component.
 */
export function useFuzzySearch<Item>(items: readonly Item[], typed: string, options: IFuseOptions<Item>) {
  const search = typed.trim();
  const [found, setFound] = useState<Found<Item> | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the index of these
  const index = useMemo((): Fuse<Item>[] => [], [items, options]);
  useEffect(() => {
    if (!search) return setFound(null);
    let isWanted = true;
    const timer = setTimeout(async () => {
      const answer = await fuzzySearch(items, search, options, () => isWanted, index);
      if (isWanted) startTransition(() => setFound({ search, items: answer }));
    }, PAUSE_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [items, search, options, index]);
  return search ? found : null;
}

const PAUSE_MS = 40;
/** So many are searched in one piece, and for so long before the screen gets its turn. */
const SLICE = 200;
const TURN_MS = 20;

/** `index` is filled as the search goes, and serves the next one in the same items. */
export async function fuzzySearch<Item>(
  items: readonly Item[],
  search: string,
  options: IFuseOptions<Item>,
  isWanted = () => true,
  index: Fuse<Item>[] = [],
): Promise<Item[]> {
  const results: FuseResult<Item>[] = [];
  let turn = Date.now();
  for (let from = 0; from < items.length && isWanted(); from += SLICE) {
    const place = from / SLICE;
    index[place] ??= new Fuse(items.slice(from, from + SLICE), { ...options, includeScore: true, shouldSort: false });
    results.push(...index[place].search(search));
    if (Date.now() - turn < TURN_MS) continue;
    await asyncTimeout(0);
    turn = Date.now();
  }
  return results.sort((a, b) => a.score! - b.score!).map(({ item }) => item);
}
