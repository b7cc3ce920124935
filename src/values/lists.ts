/** None for a map that is missing. */
export const keysOf = (map: object | null | undefined): string[] => Object.keys(map ?? {});

/** Each record by its `ID`, or by another field. Of two with the same one, the later counts. */
export function parseIdDict<Item extends object>(
  list: readonly Item[],
  key: keyof Item = "ID" as keyof Item,
): Record<string, Item> {
  return Object.fromEntries(list.map((item) => [String(item[key]), item]));
}

/** The first record of each `ID`, sorted by it. 1 and "1" are the same here; ids that are no numbers come last. */
export function filterUnique<Item extends object>(list: readonly Item[], key: keyof Item = "ID" as keyof Item): Item[] {
  const first: Record<string, Item> = {};
  for (const item of list) first[String(item[key])] ??= item;
  return Object.values(first); // a record's whole-number keys come first, in ascending order
}

/** The records whose key hasn't come before, in the list's order. 1 and "1" differ here. */
export function uniqueBy<Item>(list: readonly Item[], key: keyof Item): Item[] {
  const met = new Set<unknown>();
  return list.filter((item) => !met.has(item[key]) && met.add(item[key]));
}

/** The list with the record of that `ID` replaced, or left out when there is no replacement. */
export function updateStateDelegator<Item extends { ID: unknown }>(
  list: Item[],
  id: Item["ID"],
  replacement?: Item | null,
): Item[] {
  const index = list.findIndex((item) => item.ID === id);
  if (index < 0) return list;
  return [...list.slice(0, index), ...(replacement ? [replacement] : []), ...list.slice(index + 1)];
}

/** The list without the value if it holds it, else with it at its end. */
export const toggled = <Value>(list: readonly Value[], value: Value): Value[] =>
  list.includes(value) ? list.filter((other) => other !== value) : [...list, value];

/** What a path of field names leads to, as in `objectDot(ticket, "PAYMENT_INTENT.TOTAL")`, or null. */
export function objectDot(object: unknown, path: string): unknown {
  let value = object;
  for (const name of path.split(".")) {
    value = (value as Record<string, unknown> | null | undefined)?.[name];
    if (value == null) return null;
  }
  return value;
}

/** A copy that shares no nested list with the original, as JSON would carry it. */
export const deepClone = <Value>(value: Value): Value =>
  value === undefined ? value : JSON.parse(JSON.stringify(value));
