import type { DeliveryOrder } from "@/records/delivery";
import { showAlert } from "@/ui/dialogs/alerts";

/** How a dialog reaches the selected orders, as they are at the press of its button. */
export interface Selection {
  getSelected: () => DeliveryOrder[];
  clearSelectedOrders: () => void;
}

/** Their deliveries' ids. Null, and the user is told, when all of them have left the view behind the dialog. */
export function takeSelection({ getSelected }: Selection): number[] | null {
  const ids = getSelected().map(({ DELIVERY }) => DELIVERY.ID);
  if (ids.length > 0) return ids;
  showAlert("No Orders Selected", "The orders that you selected have been handed out or delivered meanwhile.");
  return null;
}
