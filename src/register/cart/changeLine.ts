import type { LineItem } from "@/records/tickets";
import { getStore } from "@/running";
import { putCartLine } from "@/store/actions/cart/cart";
import { fetchFinalID } from "@/store/actions/cart/kitchenOrder";
import { fetchCartItems } from "@/store/actions/cart/totals";
import { showAlert } from "@/ui/dialogs/alerts";

/** Puts a changed line in its place in the cart. One that was removed on another device meanwhile stays away. */
export function changeLine(line: LineItem): Promise<void> {
  const { dispatch } = getStore()!;
  const id = dispatch(fetchFinalID(line.ID));
  if (dispatch(fetchCartItems()).some(({ ID }) => ID === id)) return dispatch(putCartLine(line));
  showAlert("Item Not Changed", `${line.NAME} is no longer on this order. Another device may have removed it.`);
  return Promise.resolve();
}
