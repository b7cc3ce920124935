import { compareToBareCart } from "./bare";
import { CATEGORIES, categoryOf, giveLargeMenu, nameOf, PRODUCTS } from "./largeMenu";
import { type Bench, median, onTablet, slowDown, timeTap, timeTyping } from "./measure";

const LINES = 100;

/**
 * What a cashier waits for, in a browser with a large menu and a slow processor. It draws as soon as there is something new: a
 * tap is compared with a bare one to a few ms, and the wait for the screen's next turn would be up to 17.
 */
export default () =>
  onTablet(({ page }) => giveLargeMenu(page), measure, "--disable-frame-rate-limit", "--disable-gpu-vsync");

async function measure({ page }: Bench) {
  const tile = page.getByRole("button", { name: nameOf(0), exact: true });
  for (let line = 0; line < LINES; line++) await tile.click();
  await page.waitForTimeout(1000);
  const rate = await slowDown(page);

  const tab = (name: string) => page.getByRole("tab", { name, exact: true });
  const charge = page.getByRole("button", { name: /^Charge/ });
  const sold = await compareToBareCart(page, rate, async () => {
    await charge.evaluate((button) => Object.assign(globalThis, { charge: button, before: button.textContent }));
    return timeTap(page, tile, "charge.textContent !== before");
  });
  const category = await median((round) => {
    const ID = 2 + round;
    return timeTap(page, tab(categoryOf(ID)), `${hasTile(ID - 1)} && !${hasTile(ID - 2)}`);
  });
  const all = await median(async () => {
    await tab(categoryOf(CATEGORIES)).click();
    return timeTap(page, tab("All"), hasTile(0));
  });
  const letter = await median(() => timeTyping(page, page.getByPlaceholder("Search"), "latte"));
  return [
    { what: `first tiles of ${PRODUCTS} products`, measured: all, goal: 500, unit: "ms" },
    {
      what: `tap on one of ${CATEGORIES} categories until its tiles show`,
      measured: category,
      goal: 300,
      unit: "ms",
    },
    { what: `tap on a product until the cart shows it, ${LINES} lines`, ...sold, goal: 1.5 },
    { what: "letter typed in the search until it shows", measured: letter, goal: 100, unit: "ms" },
  ];
}

const hasTile = (index: number) => `document.querySelector('[role=button][aria-label="${nameOf(index)}"]')`;
