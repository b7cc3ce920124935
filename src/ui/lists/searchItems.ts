import Fuse from "fuse.js";

/**
 * The items whose label answers a search, best match first. Words must all match; `|` separates alternatives, and a
 * word may ask for an exact match (`=`), an inclusion (`'`), a beginning (`^`), an end (`$` behind it) or none (`!`).
 */
export const searchItems = <Item extends { label: string }>(items: Item[], search: string): Item[] =>
  new Fuse(items, { keys: ["label"], threshold: 0.1, useExtendedSearch: true, ignoreLocation: true })
    .search(search)
    .map(({ item }) => item);
