// The side lists of the stock screens, whose records the store holds whole.

import { type ReactNode, useMemo } from "react";
import { useSelector } from "react-redux";
import type { Section } from "@/store/listSlice";
import type { RootState } from "@/store/reducer";
import { Sidebar } from "@/ui/lists/Sidebar";
import { renderCountedHeader } from "@/ui/lists/SideRow";
import type { FuzzyOptions } from "@/ui/lists/useFuzzySearch";
import { type Named, useSearched } from "./useSearched";

interface Props<Item> {
  /** Holds the search and the selection. */
  sliceName: "inventoryLog" | "supply" | "label";
  items: Item[];
  searchBy: FuzzyOptions;
  toSections: (listed: Item[]) => Section<Item>[];
  renderItem: (item: Item, color: string) => ReactNode;
  renderHeader?: (section: Section<Item>) => ReactNode;
  /** They are on their way; or could not be loaded, and this tries again. */
  isValidating?: boolean;
  onRetry?: () => void;
}

export function StockList<Item extends Named>({ items, searchBy, toSections, ...list }: Props<Item>) {
  const search = useSelector((state: RootState) => state[list.sliceName].search);
  const found = useSearched(items, search, searchBy);
  const listed = found?.items ?? items;
  const sections = useMemo(() => toSections(listed), [toSections, listed]);
  return (
    <Sidebar<Item>
      section
      ignoreReset
      data={sections}
      question={found?.search}
      renderHeader={renderCountedHeader}
      {...list}
    />
  );
}
