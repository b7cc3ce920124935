import { showAlert } from "@/ui/alerts";

let told: unknown;

/**
 * For a change of the cart that didn't reach the kitchen, where the kitchen gets every change at once:
 *
 *     actions.changeCart(change).catch(tellNotSent);
 *
 * Changes that were on the way together fail together. The user reads of it once.
 */
export const tellNotSent = (failure: unknown): void => {
  if (failure === told) return;
  told = failure;
  showAlert("Not Sent to the Kitchen", "The cart has your change, but it could not be sent to the kitchen.");
};
