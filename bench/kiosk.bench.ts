/*
 * Measures how soon a kiosk shows another category and a letter typed in its search, with a large
 * menu. The menu is slipped into the reply that the kiosk loads, so the route is set up before the
 * kiosk is entered.
 */
import { newcomers } from "../demo/seed/customers";
import { enterKiosk, startOrder } from "../e2e/kioskSteps";
import { categoryOf, largeMenu, nameOf, PRODUCTS } from "./largeMenu";
import { type Bench, median, onTablet, shows, slowDown, timeTap, timeTyping } from "./measure";

/** What a kiosk's customer waits for, with a large menu and a slow processor. */
export default () => onTablet(giveKioskMenu, measure);

async function giveKioskMenu({ page }: Bench) {
  const { categories, products } = largeMenu(PRODUCTS);
  // The kiosk's reply has the products nested in their categories, so they are sorted in by
  // CATEGORY_ID.
  const CATEGORIES = categories.map((category) => ({
    ...category,
    KIOSK_ENABLED: 1,
    PRODUCTS: products.filter(({ CATEGORY_ID }) => CATEGORY_ID === category.ID),
  }));
  await page.route("**/api/kiosk", async (route) => {
    const response = await route.fetch();
    const reply = await response.json();
    // Only the categories are replaced; the rest of the demo's reply passes through as it came.
    Object.assign(reply.data.location, { CATEGORIES });
    await route.fulfill({ response, json: reply });
  });
}

async function measure({ page }: Bench) {
  await enterKiosk(page);
  await startOrder(page, newcomers.priya.PHONE!);
  const tab = (ID: number) => page.getByRole("tab", { name: categoryOf(ID), exact: true });
  await tab(1).click();
  await slowDown(page);
  // Category 1 is open already, so round 0 taps category 2 and waits for product `nameOf(1)`. Each
  // round needs a category that wasn't open before.
  const category = await median((round) => timeTap(page, tab(round + 2), shows(nameOf(round + 1))));
  const letter = await median(() => timeTyping(page, page.getByPlaceholder("Search"), "latte"));
  return [
    { what: `a kiosk's category shows, ${PRODUCTS} products`, measured: category, goal: 500, unit: "ms" },
    { what: "letter typed in the kiosk's search until it shows", measured: letter, goal: 100, unit: "ms" },
  ];
}
