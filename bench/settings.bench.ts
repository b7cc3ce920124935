import { openPage, openSettings } from "../e2e/settingsSteps";
import { giveLargeMenu, nameOf, PRODUCTS } from "./largeMenu";
import { type Bench, median, onTablet, shows, slowDown, timeTap } from "./measure";

/** The pages of the settings that hold the whole menu. */
export default () => onTablet(({ page }) => giveLargeMenu(page), measure);

async function measure({ page }: Bench) {
  const button = (name: string) => page.getByRole("button", { name, exact: true }).last();
  await openSettings(page, "Device Ticket Options");
  await slowDown(page);
  const options = await median(async () => {
    await openPage(page, "Global Ticket Options");
    return timeTap(page, button("Device Ticket Options"), shows("Test Sound with Looping"));
  }, 5);

  await openPage(page, "Register Layouts");
  const tile = `document.querySelector('[role=dialog] [aria-label="${nameOf(0)}"]')`;
  const picker = await median(async (round) => {
    if (round > 0) await page.keyboard.press("Escape");
    await page.getByRole("dialog").waitFor({ state: "detached" });
    return timeTap(page, button("Morning Rush"), tile);
  }, 5);
  const chosen = await median((round) =>
    timeTap(page, button(nameOf(0)), `${tile}.textContent.includes("Selected") === ${round % 2 === 0}`),
  );
  return [
    { what: `"Device Ticket Options" opens, ${PRODUCTS} products`, measured: options, goal: 500, unit: "ms" },
    { what: `a dashboard's product picker opens, ${PRODUCTS} products`, measured: picker, goal: 500, unit: "ms" },
    { what: "tap on a tile of that picker until it is marked", measured: chosen, goal: 100, unit: "ms" },
  ];
}
