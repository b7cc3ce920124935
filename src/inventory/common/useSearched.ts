import { useMemo, useState } from "react";
import { type Found, type FuzzyOptions, useFuzzySearch } from "@/ui/lists/useFuzzySearch";

export interface Named {
  ID: number | string;
  NAME: string;
  CATEGORY_NAME?: string;
}

export const BY_NAME: FuzzyOptions = { keys: ["NAME"], threshold: 0.3 };
export const BY_NAME_OR_CATEGORY: FuzzyOptions = { keys: ["NAME", "CATEGORY_NAME"], threshold: 0.3 };

/**
 * The records that answer a search, as they are now; null without one. Every sale makes a new list, but only one with
 * other names is searched again.
 */
export function useSearched<Item extends Named>(items: Item[], typed: string, options: FuzzyOptions) {
  const [searched, setSearched] = useState(items);
  if (useMemo(() => !hasSameNames(items, searched), [items, searched])) setSearched(items);
  const found = useFuzzySearch<Named>(searched, typed, options);
  return useMemo((): Found<Item> | null => {
    if (!found) return null;
    const current = new Map(items.map((item) => [item.ID, item]));
    return { search: found.search, items: found.items.flatMap(({ ID }) => current.get(ID) ?? []) };
  }, [found, items]);
}

const hasSameNames = (some: Named[], others: Named[]) =>
  some.length === others.length &&
  some.every(({ ID, NAME, CATEGORY_NAME }, at) => {
    const other = others[at]!;
    return ID === other.ID && NAME === other.NAME && CATEGORY_NAME === other.CATEGORY_NAME;
  });
