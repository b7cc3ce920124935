import type { Customization, Product } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";

type Grouped = Pick<Product, "CUSTOMIZATIONS">;

/** Whether a modifier group counts: some do only while an option of another one is chosen. */
export const isGroupShown = ({ DEPENDENCIES = [] }: Customization, selections: LineItemSelection[]): boolean =>
  DEPENDENCIES.length === 0 || DEPENDENCIES.some((needed) => selections.some((s) => s.OPTION_ID === needed.OPTION_ID));

/** What of the selections goes into the line. */
export function removeNoneDependencies({ CUSTOMIZATIONS }: Grouped, selections: LineItemSelection[]) {
  const hidden = new Set<number | null>(
    CUSTOMIZATIONS?.filter((group) => !isGroupShown(group, selections)).map(({ ID }) => ID),
  );
  return selections.filter(({ MODIFIER_ID }) => !hidden.has(MODIFIER_ID));
}

/** Whether something has still to be chosen from a group. */
export function isUnmet(group: Customization, selections: LineItemSelection[]): boolean {
  if (!isGroupShown(group, selections)) return false;
  const count = selections.filter(({ MODIFIER_ID }) => MODIFIER_ID === group.ID).length;
  return count === 0 ? Boolean(group.REQUIRED) : count < group.MIN_SELECTIONS;
}

export const findUnmetGroup = ({ CUSTOMIZATIONS }: Grouped, selections: LineItemSelection[]) =>
  CUSTOMIZATIONS?.find((group) => isUnmet(group, selections));
