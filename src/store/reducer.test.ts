/*
 * Checks the root reducer as a whole: what a reset leaves, which slices a shared action touches,
 * and that exported names don't clash. The reducer cases start from the defaults in `initial` and
 * call the reducer directly, without a store. The last case loads the modules of slices and
 * actions from disk instead.
 */
import { getActions } from "./getActions";
import { RESET_STORE, type RootState, reducer, updateSlice } from "./reducer";
import { updateSelected } from "./selection";
import { updateAuthCredentials } from "./slices/auth";
import { updateCashDrawerData } from "./slices/cash";
import { updateMenu } from "./slices/menu";
import { updateReporting } from "./slices/reporting";

// Node's own types would change those of timers in the whole app.
const { readdirSync } = jest.requireActual<{ readdirSync(path: string, options: object): string[] }>("node:fs");

const initial = reducer(undefined, { type: "start" });
/**
 * Compares objects by identity, so a slice rebuilt with equal fields counts as changed, too.
 */
const changed = (before: RootState, after: RootState) =>
  (Object.keys(before) as (keyof RootState)[]).filter((slice) => before[slice] !== after[slice]);

test("a reset empties everything but the chosen update channel", () => {
  const used = [
    updateAuthCredentials({ token: "token", device: "device", kiosk: true, codePushToken: "beta" }),
    updateMenu({ products: [{ ID: 1 } as never], edit: true }),
    updateCashDrawerData([{ ID: 1 } as never]),
    updateReporting({ start: 0, end: 1 }),
  ].reduce(reducer, initial);
  expect(reducer(used, { type: RESET_STORE })).toEqual({
    ...initial,
    auth: { ...initial.auth, codePushToken: "beta" },
  });
  // Nobody can have changed what the next reset goes back to.
  expect(() => initial.menu.products.push({} as never)).toThrow(TypeError);
  expect(() => Object.assign(initial.transaction.filter, { PLATFORM: ["WEB"] })).toThrow(TypeError);
});

test("`updateSlice` reaches the list slices, each by its name, and no other", () => {
  // `cash` takes its field, `supply` is open but null and so skipped, and `menu` isn't open, so
  // its key is never looked at.
  const after = reducer(initial, updateSlice({ cash: { selected: 4 }, supply: null, menu: { edit: true } } as never));
  expect(changed(initial, after)).toEqual(["cash"]);
  expect(after.cash).toEqual({ ...initial.cash, selected: 4 });
});

test("one selection serves five lists", () => {
  const after = reducer(initial, updateSelected(7));
  // The names come in the order in which `combineReducers` lists the slices: moving one there
  // breaks this line, though nothing else has changed.
  expect(changed(initial, after)).toEqual(["checklists", "cash", "bank", "check", "supply"]);
});

test("screens get the action they mean: no two modules share another name", () => {
  const owners: Record<string, string[]> = {};
  for (const folder of ["slices", "actions"]) {
    for (const file of readdirSync(`src/store/${folder}`, { recursive: true })) {
      if (!file.endsWith(".ts") || file.includes(".test.")) continue;
      const names = Object.keys(require(`./${folder}/${file}`)).filter((name) => name !== "default");
      for (const name of names) owners[name] = [...(owners[name] ?? []), file];
    }
  }
  const shared = Object.entries(owners).filter(([, files]) => files.length > 1);
  // The one name that two modules may share; the next line pins which action `getActions` gives
  // for it.
  expect(Object.fromEntries(shared)).toEqual({ updateTicket: ["ticket.ts", "tickets.ts"] });
  expect(getActions().updateTicket({ name: "Ada" })).toMatchObject({ type: "UPDATE_TICKET" });
});
