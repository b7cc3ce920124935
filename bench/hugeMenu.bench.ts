/*
 * Measures the start and the search with 20,000 products. The start comes first, at full speed;
 * only then is the PIN typed and the processor slowed down for the search.
 */
import { typePin } from "../e2e/signIn";
import { giveLargeMenu } from "./largeMenu";
import { type Bench, median, onTablet, slowDown, timeTyping } from "./measure";
import { measureStart } from "./start.bench";

const PRODUCTS = 20_000;

/** A menu ten times as large as a large one. */
export default () => onTablet(({ page }) => giveLargeMenu(page, PRODUCTS), measure);

async function measure({ page, demo }: Bench) {
  await page.waitForTimeout(8000); // until the menu is saved
  // Holds the replies for every path, so the start has to make do with the menu that was saved.
  demo.faults.add({ kind: "hold", path: "*" });
  const start = await median(() => measureStart(page), 3);
  await typePin(page);
  await slowDown(page);
  const letter = await median(() => timeTyping(page, page.getByPlaceholder("Search"), "cappuccino"), 5);
  return [
    {
      what: `start until the first tap, ${PRODUCTS} saved products, not slowed`,
      measured: start,
      goal: 3000,
      unit: "ms",
    },
    { what: `letter typed in the search, ${PRODUCTS} products`, measured: letter, goal: 100, unit: "ms" },
  ];
}
