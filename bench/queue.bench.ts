/*
 * Times the app's own step of queueing a sale offline, straight on its store without a browser.
 * The large menu is put in first, so that each sale is queued with the whole menu in the state.
 */
import { exampleLine } from "@/records/examples/tickets";
import { getActions } from "@/store/getActions";
import { setupPersistStore } from "@/store/savedState";
import { largeMenu, PRODUCTS } from "./largeMenu";
import { median } from "./measure";
import type { Figure } from "./run";

const SALES = 50;

/** What the app itself does to keep a sale without a connection; how fast the device writes comes on top. */
export default async function benchQueue(): Promise<Figure[]> {
  const { dispatch } = await setupPersistStore();
  const { updateMenu, updateTicket, processOffline } = getActions();
  const menu = largeMenu(PRODUCTS);
  dispatch(updateMenu(menu));
  const measured = await median(async (round) => {
    dispatch(
      updateTicket({ uniqueID: `tick_${round}`, items: menu.products.slice(0, 3).map((of) => exampleLine(of)) }),
    );
    // Filling the cart is left out; the clock covers `processOffline` until its promise resolves.
    const start = performance.now();
    await dispatch(processOffline());
    return performance.now() - start;
  }, SALES);
  // Nothing is throttled here, so the goal is a quarter of 10 ms: 2.5 ms.
  return [
    {
      what: `queue one of ${SALES} offline sales, ${PRODUCTS} products, not slowed`,
      measured,
      goal: 10 / 4,
      unit: "ms",
    },
  ];
}
