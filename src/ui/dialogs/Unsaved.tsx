import { createContext, useContext, useEffect } from "react";
import type { Sheet } from "./Sheet";

/** The sheet that this is the content of. */
export const OwnSheet = createContext<Sheet | null>(null);

/**
 * Stands in a dialog that holds what would be lost with it: a tap beside its sheet then asks first. The forms and fields of
 * the kit do so by themselves.
 *
 *     <Unsaved when={counts !== this.saved} />
 */
export function Unsaved({ when }: { when: boolean }) {
  const sheet = useContext(OwnSheet);
  useEffect(() => (when ? sheet?.holdUnsaved() : undefined), [sheet, when]);
  return null;
}
