import type { Cents } from "@/records/common";

export const sum = <Item>(items: readonly Item[], amount: (item: Item) => Cents | null | undefined): Cents =>
  items.reduce((total, item) => total + (amount(item) ?? 0), 0);
