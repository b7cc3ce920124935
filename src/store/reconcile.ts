// A reply is older than what events brought while it was on its way. These take what the store held when the request
// left (`before`), what it holds `now`, and what was `loaded`. What comes out equal keeps its object, so that nothing
// redraws for it.
import { isEqual } from "@/values/isEqual";

/** The loaded list, with what was added, changed or removed meanwhile. */
export function reconcile<Item extends { ID: unknown }>(before: Item[], now: Item[], loaded: Item[]): Item[] {
  const [was, is, came] = [byId(before), byId(now), byId(loaded)];
  const kept = loaded.flatMap((item) => {
    const [earlier, held] = [was.get(item.ID), is.get(item.ID)];
    if (!held) return earlier ? [] : item;
    return earlier ? reconcileFields(earlier, held, item) : held;
  });
  const list = [...kept, ...now.filter(({ ID }) => !was.has(ID) && !came.has(ID))];
  return list.length === now.length && list.every((item, at) => item === now[at]) ? now : list;
}

/** The loaded record, with the fields that were changed meanwhile. */
export function reconcileFields<Fields extends object>(before: Fields, now: Fields, loaded: Fields): Fields {
  const changed =
    before === now ? [] : Object.entries(now).filter(([key, value]) => !isEqual(value, before[key as keyof Fields]));
  const fields = { ...loaded, ...Object.fromEntries(changed) };
  return isEqual(fields, now) ? now : fields;
}

const byId = <Item extends { ID: unknown }>(list: Item[]) => new Map(list.map((item) => [item.ID, item]));
