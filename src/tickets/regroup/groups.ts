// The lines of a ticket as they are sorted for a split: each group is a list of line ids.
import type { LineItem } from "@/records/tickets";

export type Groups = number[][];

/** The groups for the lines as they are now. One that is gone leaves, a new one joins the last group. */
export function followLines(groups: Groups, lines: LineItem[]): Groups {
  const grouped = new Set(groups.flat());
  // A line that was saved meanwhile has its final id, and remembers the one it had.
  const ids = new Map(lines.map(({ ID, CART_ID }) => [grouped.has(ID) ? ID : (CART_ID ?? ID), ID]));
  const kept = groups.map((group) => group.flatMap((id) => ids.get(id) ?? []));
  const placed = new Set(kept.flat());
  const added = lines.map(({ ID }) => ID).filter((id) => !placed.has(id));
  return added.length === 0 ? kept : [...kept.slice(0, -1), [...(kept.at(-1) ?? []), ...added]];
}

/** One more, or one less: groups come and go at the end, and one that holds a line stays. */
export function countGroups(groups: Groups, wanted: string): Groups {
  if (Number(wanted) > groups.length) return [...groups, []];
  return groups.at(-1)?.length === 0 ? groups.slice(0, -1) : groups;
}

export const moveLine = (groups: Groups, id: number, to: number): Groups =>
  groups.map((group, at) => [...group.filter((held) => held !== id), ...(at === to ? [id] : [])]);
