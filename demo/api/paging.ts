export const PAGE = 25;

/** The page of records below a cursor, the newest first. */
export const pageBelow = <Item extends { ID: number }>(records: Item[], cursor: unknown): Item[] =>
  records
    .filter(({ ID }) => ID < Number(cursor))
    .sort((a, b) => b.ID - a.ID)
    .slice(0, PAGE);

/** A test for records that hold every word of a search. A phone number counts by its digits, however it is written. */
export function holdsWords(search: unknown): (...fields: (string | null)[]) => boolean {
  const text = String(search ?? "").toLowerCase();
  const words = /^[\d\s()+-]+$/.test(text) ? [text.replace(/\D/g, "")] : text.split(/\s+/);
  return (...fields) => {
    const held = fields.join(" ").toLowerCase();
    return words.every((word) => held.includes(word));
  };
}
