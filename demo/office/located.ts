// Records that belong to one location, which no other may read or change.
import { type Call, Refusal } from "../call";
import type { Table } from "./database";

export type Located<Item> = Item & { LOCATION_ID: number };

/** Those of the caller's location, the oldest first. */
export const listOwn = <Item extends Located<{ ID: number }>>({ location }: Call, table: Table<Item>): Item[] =>
  table.filter(({ LOCATION_ID }) => LOCATION_ID === location.ID).sort((a, b) => a.ID - b.ID);

/** The one with this `ID`, or the one that the path names. `lost` is for a person to read where there is none. */
export function findOwn<Item extends Located<{ ID: number }>>(
  call: Call,
  table: Table<Item>,
  id: unknown = call.param("id"),
  lost?: string,
): Item {
  const item = table.get(Number(id));
  if (item?.LOCATION_ID !== call.location.ID) throw new Refusal("RECORD_NOT_FOUND", lost);
  return item;
}

/** What is made while the demo runs is numbered from here: the seeded past lies below. */
export const FIRST_ID = 10_001;
