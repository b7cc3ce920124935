import type { DeliveryOrder } from "@/records/delivery";
import { getStore } from "@/running";
import { deselectOrder } from "@/store/slices/delivery";
import { showAlert } from "@/ui/dialogs/alerts";

/** How a dialog reaches the selected orders, as they are at the press of its button. */
export interface Selection {
  getSelected: () => DeliveryOrder[];
  clearSelectedOrders: () => void;
}

/**
 * Sends the ids of their deliveries. What is selected until the answer comes stays so. The user is told when all of them
 * have left the view behind the dialog.
 */
export async function sendSelected(
  selected: DeliveryOrder[],
  send: (ids: number[]) => Promise<unknown>,
): Promise<void> {
  const ids = selected.map(({ DELIVERY }) => DELIVERY.ID);
  if (ids.length === 0) {
    return showAlert("No Orders Selected", "The orders that you selected have been handed out or delivered meanwhile.");
  }
  await send(ids);
  for (const id of ids) getStore()!.dispatch(deselectOrder(id));
}
