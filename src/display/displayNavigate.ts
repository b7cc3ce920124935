import type { DisplayRoutes } from "@/records/routes";
import { getContentContainer, getStore } from "@/running";
import { fetchCartItems } from "@/store/actions/cart/totals";
import type { CheckoutState } from "@/store/slices/checkout";

export type DisplayRoute = keyof DisplayRoutes;

/** Opens a screen of the display afresh, with no way back. The one in front stays as it is, with what is typed on it. */
export function displayNavigate<Screen extends DisplayRoute>(screen: Screen, params?: DisplayRoutes[Screen]): void {
  if (getScreenInFront() === screen) return;
  getContentContainer()?.reset({ index: 0, routes: [{ name: "Display", params: { screen, params } }] });
}

/** Null outside the display: other stacks have a "Loading" and a "Phone", too. */
export function getScreenInFront(): string | null {
  const root = getContentContainer()?.getRootState()?.routes.at(-1);
  if (root?.name !== "Display") return null;
  // Until it is drawn, the stack has no state of its own.
  return root.state?.routes.at(-1)?.name ?? (root.params as { screen?: string } | undefined)?.screen ?? "Entry";
}

/** Whether it is paid: at the back office, or in the register's queue. Its customer may have left. */
export const isOver = ({ ticket, step }: Partial<CheckoutState> = {}): boolean =>
  !!ticket || step === "OFFLINE_CONFIRM";

/** Where the display rests while nothing is asked of the customer, by the sale as it is now. */
export function getRestingScreen(): "Cart" | "Home" {
  const { dispatch, getState } = getStore()!;
  return !isOver(getState().checkout) && dispatch(fetchCartItems()).length > 0 ? "Cart" : "Home";
}
