import { getStore } from "@/running";
import { isAtCheckout } from "@/store/actions/devices/display";
import { watchSale } from "@/store/sale";
import { showAlert } from "@/ui/dialogs/alerts";

/**
 * Call it before asking the back office for leave to change the cart. What it gives says whether the answer still
 * counts, and tells the cashier when not: on a slow line the sale may have gone into checkout, or given way to the next.
 */
export function watchCart(): () => boolean {
  const isHere = getStore()!.dispatch(watchSale());
  const wasPaying = isAtCheckout();
  return () => {
    const isInTime = isHere() && isAtCheckout() === wasPaying;
    if (!isInTime) showAlert("Nothing Was Changed", "The sale had gone on before the PIN was accepted.");
    return isInTime;
  };
}
