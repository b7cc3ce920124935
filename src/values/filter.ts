/**
 * What a filter lets pass, of a printer or a kitchen screen: "*" stands for all, else the values come as a JSON list.
 * An empty list lets everything pass, and so does a text that is neither.
 */
export function parseFilter(text: string | null | undefined): (number | string)[] {
  if (!text || text === "*") return [];
  try {
    const list: unknown = JSON.parse(text);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

export const passesFilter = <Value>(filter: Value[], value: Value): boolean =>
  filter.length === 0 || filter.includes(value);
