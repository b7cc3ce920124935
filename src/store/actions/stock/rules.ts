// A product's fast-add buttons and automatic rules. No event tells of them: the replies are stored.
import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import { type InventoryButton, type InventoryRule, STOCK_RULE_TYPES } from "@/records/stock";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { addButton, removeButton, replaceRule, saveButton } from "@/store/slices/inventory";
import { storeReply } from "@/store/whileBound";
import { readLocation } from "../session/readLocation";

interface RuleBody {
  DAYS: number[];
  RESET: boolean;
  /** Becomes the rule's `OFFSET`. */
  TIME: number;
  QUANTITY: number;
}

/** Without a button it makes one. */
export const saveStockButton = (product: number, button: InventoryButton | null, QUANTITY: number) => {
  const body = { TYPE: STOCK_RULE_TYPES.ADD, QUANTITY };
  // To the back office a button is a rule without a product.
  return button
    ? storeReply(request<InventoryButton>(`inventory/rule/${button.ID}`, "PATCH", body), saveButton)
    : storeReply(request<InventoryButton>(`inventory/product/${product}/button`, "POST", body), addButton);
};

export const deleteStockButton = (button: InventoryButton) =>
  storeReply(request(`inventory/button/${button.ID}`, "DELETE", {}), () => removeButton(button));

/** A rule's rows as they are by now, for whoever changes one: it goes as a whole. */
export const renewStockRule =
  (rows: InventoryRule[]): Thunk<Promise<InventoryRule[]>> =>
  async (dispatch, getState) => {
    await dispatch(readLocation());
    const now = getState().inventory.rules.filter(hasId(rows[0]?.ID));
    return now.length > 0 ? now : rows;
  };

/** Without a rule's `ID` it makes one. */
export const saveStockRule = (product: number, rule: number | undefined, body: RuleBody) => {
  const reply = rule
    ? request<InventoryRule[]>(`inventory/rule/${product}/${rule}`, "PATCH", body)
    : request<InventoryRule[]>(`inventory/rule/${product}`, "POST", body);
  return storeReply(listOf(reply), (rows) => replaceRule(rule ?? rows[0]?.ID, rows));
};

export const deleteStockRule = (product: number, rule: number) =>
  storeReply(request(`inventory/rule/${product}/${rule}`, "DELETE", {}), () => replaceRule(rule, []));
