import type { ComponentType, RefAttributes } from "react";
import type { LineItem } from "@/records/tickets";

type Dialog<Args extends unknown[]> = ComponentType<RefAttributes<{ open(...args: Args): unknown }>> | null;

/**
 * Dialogs of other features that the register opens. Null: it isn't built yet, and the register has no button for it.
 * Whoever builds one puts it here, and the button appears.
 */
export const neighbours = {
  /** A gift card: a new one, or that of a line in the cart. */
  DigitalCardModal: null as Dialog<[line?: LineItem]>,
  /** The customer of the sale. */
  PatronCheckoutModal: null as Dialog<[]>,
};
