import { sum } from "../office/sum";

/** The items of each key, in the order in which the keys first come. */
export function groupBy<Item, Key>(items: readonly Item[], keyOf: (item: Item) => Key): Map<Key, [Item, ...Item[]]> {
  const groups = new Map<Key, [Item, ...Item[]]>();
  for (const item of items) {
    const key = keyOf(item);
    if (!groups.get(key)?.push(item)) groups.set(key, [item]);
  }
  return groups;
}

export const groupsOf = <Item>(items: readonly Item[], keyOf: (item: Item) => unknown) => [
  ...groupBy(items, keyOf).values(),
];

/** Each of these fields, added up over the records. */
export const totalsOf = <Key extends string>(
  records: readonly Partial<Record<NoInfer<Key>, number | null>>[],
  keys: readonly Key[],
) => Object.fromEntries(keys.map((key) => [key, sum(records, (record) => record[key])])) as Record<Key, number>;
