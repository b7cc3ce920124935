import { CUSTOMIZATION_TYPES } from "@/records/menu";
import type { LineItem, LineItemSelection } from "@/records/tickets";

/** The modifier group that a line's notes stand in. */
export const NOTES_ID = -1;

/** What was chosen for a line, by modifier group. The line's notes are the last one. */
export function getItemCustomizations({
  SELECTIONS,
  NOTES,
}: Pick<LineItem, "SELECTIONS" | "NOTES">): LineItemSelection[][] {
  const groups: Record<string, LineItemSelection[]> = {}; // which gives whole-number keys in ascending order
  for (const selection of SELECTIONS ?? []) {
    if (selection.MODIFIER_TYPE === CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT) continue;
    const id = String(selection.MODIFIER_ID);
    groups[id] = [...(groups[id] ?? []), selection];
  }
  const note: LineItemSelection = {
    MODIFIER_ID: NOTES_ID,
    MODIFIER_NAME: "Notes",
    MODIFIER_TYPE: 0,
    OPTION_ID: -1,
    OPTION_NAME: NOTES,
    QUANTITY: 1,
    SEQ: Number.MAX_VALUE,
    AMOUNT: 0,
    AMOUNT_TAX: 0,
    TOTAL: 0,
  };
  return NOTES ? [...Object.values(groups), [note]] : Object.values(groups);
}
