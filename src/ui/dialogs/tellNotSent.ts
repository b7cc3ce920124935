import { showAlert } from "./alerts";

/** Changes made in quick succession fail in quick succession: the user reads of it once. */
const PAUSE_MS = 2000;
let told = 0;

/**
 * For a change of the cart that didn't reach the kitchen, where the kitchen gets every change at once:
 *
 *     actions.changeCart(change).catch(tellNotSent);
 */
export const tellNotSent = (): void => {
  if (Date.now() - told < PAUSE_MS) return;
  told = Date.now();
  showAlert(
    "Not Sent to the Kitchen",
    "Your change is in the cart, but the kitchen did not get it. It is sent along with the next one.",
  );
};
