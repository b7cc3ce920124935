import { getStore } from "@/running";
import { SaleLeft } from "@/store/sale";
import { showAlert } from "./alerts";

/** Changes made in quick succession fail in quick succession: the user reads of it once. */
const PAUSE_MS = 2000;
let told = { time: 0, sale: -1 };

/**
 * For a change of the cart that didn't reach the kitchen, where the kitchen gets every change at once:
 *
 *     actions.changeCart(change).catch(tellNotSent);
 */
export const tellNotSent = (failure?: unknown): void => {
  if (failure instanceof SaleLeft) return;
  const { hardware, register } = getStore()!.getState();
  const { sale } = register;
  // Offline every product fails, and each would cost the cashier a second tap.
  const isOld = !hardware.connected && told.sale === sale;
  if (isOld || Math.abs(Date.now() - told.time) < PAUSE_MS) return;
  told = { time: Date.now(), sale };
  showAlert(
    "Not Sent to the Kitchen",
    "Your change is in the cart, but the kitchen did not get it. It is sent along with the next one, or with the payment.",
  );
};
