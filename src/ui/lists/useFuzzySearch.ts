import Fuse, { type FuseResult } from "fuse.js";
import { startTransition, useEffect, useState } from "react";
import { asyncTimeout } from "@/values/wait";

export interface FuzzyOptions {
  /** The fields that are searched. */
  keys: string[];
  /** The share of the typed letters that may be wrong. */
  threshold: number;
}

export interface Found<Item> {
  /** What was searched for. */
  search: string;
  /** The best answer first. */
  items: Item[];
}

/**
 * What answers a search; null without a search, and until its first answer. A list of any length
 * holds up no key: the last answer stays while the next one is worked out. Keep `options` outside the component.
 */
export function useFuzzySearch<Item>(items: readonly Item[], typed: string, options: FuzzyOptions) {
  const search = typed.trim();
  const [found, setFound] = useState<Found<Item> | null>(null);
  useEffect(() => {
    if (!search) return setFound(null);
    let isWanted = true;
    const timer = setTimeout(async () => {
      const answer = await fuzzySearch(items, search, options, () => isWanted);
      if (isWanted) startTransition(() => setFound({ search, items: answer }));
    }, PAUSE_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [items, search, options]);
  return search ? found : null;
}

/** The typed letter shows first. */
const PAUSE_MS = 16;
/** A word late in a long name answers as well as the first one. */
const WHOLE_TEXT = { ignoreLocation: true, includeScore: true, shouldSort: false };
/** So many are searched in one piece, and for so long before the screen gets its turn. */
const SLICE = 200;
const TURN_MS = 20;

export async function fuzzySearch<Item>(
  items: readonly Item[],
  search: string,
  options: FuzzyOptions,
  isWanted = () => true,
): Promise<Item[]> {
  const results: FuseResult<Item>[] = [];
  const mayAnswer = sieveFor(search, options);
  let turn = Date.now();
  for (let from = 0; from < items.length && isWanted(); from += SLICE) {
    const candidates = items.slice(from, from + SLICE).filter(mayAnswer);
    results.push(...new Fuse(candidates, { ...options, ...WHOLE_TEXT }).search(search));
    if (Date.now() - turn < TURN_MS) continue;
    await asyncTimeout(0);
    turn = Date.now();
  }
  return results.sort((a, b) => a.score! - b.score!).map(({ item }) => item);
}

/** The library cuts a longer search into pieces, of which one has to match. */
const LONGEST_PIECE = 32;

/** Every typed letter that a text lacks is a wrong one. That rules out most texts, at a fraction of a search's cost. */
function sieveFor(search: string, { keys, threshold }: FuzzyOptions) {
  const letters = search.toLowerCase().split("");
  const hasEnough = (text: string) => letters.filter((one) => !text.includes(one)).length / letters.length <= threshold;
  return (item: unknown) =>
    letters.length > LONGEST_PIECE ||
    keys.some((key) => hasEnough(String((item as Record<string, unknown>)[key] ?? "").toLowerCase()));
}
