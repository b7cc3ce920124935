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

/** Some ids were saved as texts. */
const isSame = (one: unknown, other: unknown) => String(one) === String(other);

/**
 * The filter as it counts: one whose records are all gone lets everything pass. Nobody sees them in its list any more,
 * and orders would come out nowhere.
 */
export const whileNamed = <Id>(filter: Id[], records: readonly { ID: unknown }[]): Id[] =>
  filter.some((id) => records.some(({ ID }) => isSame(ID, id))) ? filter : [];

/** The same for a filter as it is saved. */
export const liveFilter = (text: string, records: readonly { ID: unknown }[]): string =>
  whileNamed(parseFilter(text), records).length > 0 ? text : "*";

export const passesFilter = (filter: unknown[], value: unknown): boolean =>
  filter.length === 0 || filter.some((passing) => isSame(passing, value));
