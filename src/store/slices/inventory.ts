/*
 * Keeps four lists in one slice and changes them entry by entry. An operation is a thunk:
 * `changerOf` gives its function the list now in the store, and the list that comes back is stored
 * whole through the matching `sets` action.
 */
import type { InventoryButton, InventoryExpiry, InventoryLogEntry, InventoryRule } from "@/records/stock";
import { changerOf, hasId, merge, remove, replace, upsert, wholeNumber, without } from "../changeList";
import { defineSlice } from "../defineSlice";

/** The stock of products that are counted themselves. Supplies stand in `supply`. */
interface InventoryState {
  rules: InventoryRule[];
  buttons: InventoryButton[];
  consumptions: InventoryLogEntry[];
  expires: InventoryExpiry[];
}

const { sets, merges, reducer } = defineSlice<InventoryState>({
  rules: [],
  buttons: [],
  consumptions: [],
  expires: [],
});

export const updateInventory = merges("UPDATE_INVENTORY");
export const updateRules = sets("rules", "UPDATE_RULES");
export const updateButtons = sets("buttons", "UPDATE_BUTTONS");
export const updateConsumptions = sets("consumptions", "UPDATE_CONSUMPTIONS");
export const updateExpires = sets("expires", "UPDATE_EXPIRES");

const changeRules = changerOf((state) => state.inventory.rules, updateRules);
/**
 * Appends without comparing ids, so rows of a rule that is already held belong in `replaceRule`,
 * which takes the old ones out first.
 */
export const addRules = changeRules((rules, added: InventoryRule[]) => [...rules, ...added]);
/** Puts a rule's rows in the place of those that it had. */
export const replaceRule = changeRules((rules, id: number | undefined, rows: InventoryRule[]) => [
  ...remove(rules, hasId(id)),
  ...rows,
]);

const changeButtons = changerOf((state) => state.inventory.buttons, updateButtons);

/**
 * The id may come as text. It becomes a number before the lookup, so "12" meets the button 12
 * instead of joining as a second one.
 */
export const addButton = changeButtons((buttons, button: Omit<InventoryButton, "ID"> & { ID: number | string }) =>
  upsert(buttons, { ...button, ID: wholeNumber(button.ID) }),
);
/**
 * A button that isn't held is not added here: the list stays as it was, though the action is still
 * dispatched.
 */
export const saveButton = changeButtons(replace<InventoryButton>);
export const removeButton = changeButtons(without<InventoryButton>);

const changeConsumptions = changerOf((state) => state.inventory.consumptions, updateConsumptions);
export const addConsumption = changeConsumptions(upsert<InventoryLogEntry>);

const changeExpires = changerOf((state) => state.inventory.expires, updateExpires);

export const addExpiry = changeExpires(upsert<InventoryExpiry>);
/** How much of an expiry still waits to be confirmed. */
export const updateStock = changeExpires((expires, { ID, QUANTITY }: { ID: number | string; QUANTITY: number }) =>
  merge(expires, { ID: wholeNumber(ID), QUANTITY }),
);

export default reducer();
