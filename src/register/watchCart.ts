import { getStore } from "@/running";
import { isAtCheckout } from "@/store/actions/devices/display";
import { showAlert } from "@/ui/dialogs/alerts";

/**
 * Call it before asking the back office for leave to change the cart. What it gives says whether the answer still
 * counts, and tells the cashier when not: on a slow line the sale may have gone into checkout, or given way to the next.
 */
export function watchCart(): () => boolean {
  const saleOf = () => getStore()!.getState().register.sale;
  const [sale, wasPaying] = [saleOf(), isAtCheckout()];
  return () => {
    const isInTime = saleOf() === sale && isAtCheckout() === wasPaying;
    if (!isInTime) showAlert("Nothing Was Changed", "The sale had gone on before the PIN was accepted.");
    return isInTime;
  };
}
