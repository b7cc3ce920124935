import type { Ingredient } from "@/records/stock";
import type { Choice } from "@/ui/fields/choices";

/** The base unit, then those that it converts to. Only with `all` also the own units of other ingredients. */
export function unitChoices({ ID, UNIT, UNIT_ID }: Ingredient, all = false): Choice[] {
  if (!UNIT) return [];
  const conversions = (UNIT.CONVERSIONS ?? []).filter((each) => all || (each.UNIT.INGREDIENT_ID ?? ID) === ID);
  return [
    { label: UNIT.NAME, value: UNIT_ID },
    ...conversions.map((each) => ({ label: each.UNIT.NAME, value: each.TO_UNIT })),
  ];
}

/** An event may have brought an ingredient that has no more than its name. */
export const unitNameOf = ({ DISPLAY_UNIT, UNIT }: Ingredient): string => DISPLAY_UNIT?.NAME ?? UNIT?.NAME ?? "";
