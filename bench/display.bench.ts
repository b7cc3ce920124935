/*
 * Measures a tap into a cart of 100 lines at a register that has a customer display: until the
 * register's total changes, and until the display's does. Register and display are two pages of
 * one browser, paired before the cart is filled. Both run on the same machine, so a time noted in
 * one can be subtracted from a time noted in the other.
 */
import { pair } from "../e2e/displaySteps";
import { signIn } from "../e2e/signIn";
import { newestDevice, see } from "../e2e/steps";
import { giveLargeMenu, nameOf } from "./largeMenu";
import { type Bench, median, onTablet, slowDown, timeTap } from "./measure";

const LINES = 100;

/** A long sale at a register that hosts a customer display, both with a slow processor. */
export default () => onTablet(({ page }) => giveLargeMenu(page), measure);

async function measure({ page, demo }: Bench) {
  demo.office.devices.put({ ...newestDevice(demo), NAME: "Window" });
  const browser = page.context().browser()!;
  const display = await browser.newPage({ viewport: page.viewportSize() });
  await display.goto(demo.url);
  await signIn(display, demo);
  await pair(page, "Window", display);

  const tile = page.getByRole("button", { name: nameOf(0), exact: true });
  for (let line = 0; line < LINES; line++) await tile.click();
  const charge = page.getByRole("button", { name: /^Charge/ });
  // Cuts off what stands before the first dollar sign, so "Charge $450.00" becomes "$450.00", the
  // text to look for on the display.
  const total = async () => (await charge.textContent())!.replace(/^[^$]*/, "");
  await see(display, await total());
  await Promise.all([slowDown(page), slowDown(display)]);
  // Listens in the capture phase, so the time is noted before the app's own handlers for the click
  // do their work. It is lost if the page is loaded again.
  await page.evaluate(`addEventListener("click", () => { globalThis.tapped = Date.now() }, { capture: true })`);

  // Keeps the button and its present text as globals, since the condition is a string that runs in
  // the page and can't see variables from here.
  const tap = async () => {
    await charge.evaluate((button) => Object.assign(globalThis, { charge: button, before: button.textContent }));
    return timeTap(page, tile, "charge.textContent !== before");
  };
  const atRegister = await median(tap);
  const onDisplay = await median(async () => {
    // The display must have caught up with the last tap, or its late change would be taken for the
    // answer to the next one.
    await see(display, await total());
    await display.getByText(await total(), { exact: true }).evaluate((amount) => Object.assign(globalThis, { amount }));
    // The watch starts before the tap, so no change is missed. It looks once a frame, and the
    // timeout puts the noted time after that frame's work. The braces keep `before` local, so the
    // script can run again in the next round.
    await display.evaluate(`{
      const before = amount.textContent;
      globalThis.shown = new Promise((resolve) => {
        const look = () => amount.textContent !== before ? setTimeout(() => resolve(Date.now())) : requestAnimationFrame(look);
        look();
      });
      void 0; // or this would wait for it
    }`);
    await tap();
    return (await display.evaluate<number>("shown")) - (await page.evaluate<number>("tapped"));
  });
  return [
    { what: `tap into a cart of ${LINES} lines, with a display`, measured: atRegister, goal: 100, unit: "ms" },
    { what: "that tap until the display shows it", measured: onDisplay, goal: 1000, unit: "ms" },
  ];
}
