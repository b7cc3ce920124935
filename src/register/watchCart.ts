import { getContentContainer, getStore } from "@/running";
import { showAlert } from "@/ui/dialogs/alerts";

/**
 * Call it before asking the back office for leave to change the cart. What it gives says whether the answer still
 * counts, and tells the cashier when not: on a slow line the sale may have gone into checkout, or given way to the next.
 */
export function watchCart(): () => boolean {
  const saleOf = () => getStore()!.getState().register.sale;
  const isPaying = () => getContentContainer()?.getCurrentRoute()?.name === "Checkout";
  const [sale, wasPaying] = [saleOf(), isPaying()];
  return () => {
    const isInTime = saleOf() === sale && isPaying() === wasPaying;
    if (!isInTime) showAlert("Nothing Was Changed", "The sale had gone on before the PIN was accepted.");
    return isInTime;
  };
}
