import { io } from "socket.io-client";
import { getShortURL } from "@/backoffice/config";
import { getStore } from "@/running";
import { updateCartData } from "@/store/slices/cart";
import { updateCheckout } from "@/store/slices/checkout";
import { type DisplayState, updateDisplayShowRewardsModal, updateDisplayState } from "@/store/slices/display";
import { updateTicket } from "@/store/slices/ticket";

/** Opens the connection on which a customer display hears what its register does. */
export async function setupFFDListeners(): Promise<void> {
  const { dispatch, getState } = getStore()!;
  const connection = io(getShortURL(), { query: { b64: 1 } });

  connection.on("connect", () => {
    const { display, secret } = getState().auth;
    connection.emit("display", { UNIQUE_ID: display, SECRET_ID: secret });
  });
  // Closed by the back office: the library doesn't come back by itself then.
  connection.on("disconnect", (reason) => {
    if (reason === "io server disconnect") setTimeout(() => connection.connect(), 5000);
  });

  /** The register sends its sale whole, so that the totals are worked out here as they are there. */
  connection.on("DISPLAY_STATE", ({ payload }: { payload: NonNullable<DisplayState["state"]> }) => {
    dispatch(updateCheckout(payload.checkout ?? {}));
    dispatch(updateCartData(payload.cart ?? {}));
    dispatch(updateTicket(payload.ticket ?? {}));
    dispatch(updateDisplayState(payload));
    if (payload.showRewardsModal) dispatch(updateDisplayShowRewardsModal(true));
  });
}
