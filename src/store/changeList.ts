import type { UnknownAction } from "@reduxjs/toolkit";
import type { RootState, Thunk } from "./reducer";

// How the store changes its lists: a new list that holds the change, or the same one when no record matches.

/** Ids compare exactly: 12 is not "12". */
export const hasId = (id: unknown) => (item: { ID: unknown }) => item.ID === id;

/** Some events carry their ids as text. */
export const wholeNumber = (id: number | string): number => Number.parseInt(String(id), 10);

/** Every record that matches, changed: these fields of it, or all that a function makes of it. */
export function change<Item extends object>(
  list: Item[],
  matches: (item: Item) => boolean,
  to: Partial<Item> | ((item: Item) => Item),
): Item[] {
  const changed = (item: Item) => (typeof to === "function" ? to(item) : { ...item, ...to });
  return list.some(matches) ? list.map((item) => (matches(item) ? changed(item) : item)) : list;
}

export const remove = <Item>(list: Item[], matches: (item: Item) => boolean): Item[] =>
  list.some(matches) ? list.filter((item) => !matches(item)) : list;

/** The record in the place of the one with its `ID`, if there is one. */
export const replace = <Item extends { ID: unknown }>(list: Item[], record: Item): Item[] =>
  change(list, hasId(record.ID), () => record);

/** The item in the place of the one that matches, or at the end. */
export const put = <Item extends object>(list: Item[], matches: (item: Item) => boolean, item: Item): Item[] =>
  list.some(matches) ? change(list, matches, () => item) : [...list, item];

/** The record in the place of the one with its `ID`, or at the end. */
export const upsert = <Item extends { ID: unknown }>(list: Item[], record: Item): Item[] =>
  put(list, hasId(record.ID), record);

/** The fields laid over the record with their `ID`, if there is one. */
export const merge = <Item extends { ID: unknown }>(list: Item[], fields: Partial<Item> & Pick<Item, "ID">): Item[] =>
  change(list, hasId(fields.ID), fields);

/** The fields laid over the record with their `ID`, or at the end as a new one. */
export const mergeOrAppend = <Item extends { ID: unknown }>(
  list: Item[],
  fields: Partial<Item> & Pick<Item, "ID">,
): Item[] => (list.some(hasId(fields.ID)) ? merge(list, fields) : [...list, fields as Item]);

/** The list without the record with this `ID`. */
export const without = <Item extends { ID: unknown }>(list: Item[], { ID }: Pick<Item, "ID">): Item[] =>
  remove(list, hasId(ID));

export const withoutAt = <Item>(list: Item[], position: number): Item[] =>
  list.filter((_, index) => index !== position);

export const append = <Item>(list: Item[], item: Item): Item[] => [...list, item];

/** The record at the end, or at the front, unless its `ID` is held already. */
export const appendNew = <Item extends { ID: unknown }>(list: Item[], record: Item): Item[] =>
  list.some(hasId(record.ID)) ? list : [...list, record];
export const prependNew = <Item extends { ID: unknown }>(list: Item[], record: Item): Item[] =>
  list.some(hasId(record.ID)) ? list : [record, ...list];

/**
 * Makes actions that change one list of the store: `changeTables(upsert<DiningTable>)` is one. A quiet one sets the list
 * only where it has changed.
 */
export const changerOf =
  <Item>(read: (state: RootState) => Item[], set: (list: Item[]) => UnknownAction) =>
  <Args extends unknown[]>(to: (list: Item[], ...args: Args) => Item[], { isQuiet = false } = {}) =>
  (...args: Args): Thunk =>
  (dispatch, getState) => {
    const list = read(getState());
    const changed = to(list, ...args);
    if (changed !== list || !isQuiet) dispatch(set(changed));
  };
