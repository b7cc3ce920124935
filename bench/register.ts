/*
 * Measures taps and typing at a register with a large menu and a cart of 100 lines, in a throttled
 * browser. The menu's route is set before the page loads, and the cart is filled at full speed
 * before throttling begins. `time` and `timeTyping` plant listeners in the page, so that waits
 * count from the browser's own event and not from the driver's command. The samples share one
 * page, so each measurement starts from what the one before it left.
 */
import { chromium, type Locator, type Page } from "playwright-core";
import { buildSite } from "../demo/build";
import { startDemo } from "../demo/server";
import { findBrowser } from "../e2e/browser";
import { signIn } from "../e2e/signIn";
import { CATEGORIES, categoryOf, giveLargeMenu, nameOf, PRODUCTS } from "./largeMenu";
import type { Figure } from "./run";

const LINES = 100;
/** As slow as an older tablet. */
const SLOWER = 4;

/** What a cashier waits for, in a browser with a large menu and a slow processor. */
export async function benchRegister(): Promise<Figure[]> {
  await buildSite();
  const demo = await startDemo();
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ["--disable-gpu"] });
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    await giveLargeMenu(page);
    await page.goto(demo.url);
    await signIn(page, demo);
    const tile = page.getByRole("button", { name: nameOf(0), exact: true });
    for (let line = 0; line < LINES; line++) await tile.click();
    await page.waitForTimeout(1000);
    const session = await page.context().newCDPSession(page);
    await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });

    // Without `exact`, "Category 2" would also match "Category 20" to "Category 29".
    const tab = (name: string) => page.getByRole("tab", { name, exact: true });
    // Each of the nine samples taps the product again, so the cart goes on growing past its 100
    // lines.
    const sold = await repeat(() => time(page, tile, `charge.textContent !== before`));
    // Round 0 opens category 2: product 1 is its first tile, and product 0 of category 1 has to be
    // gone. The second half matters when all tiles were showing before, as product 1 was then
    // there already.
    const category = await repeat((round) => {
      const ID = 2 + round;
      return time(page, tab(categoryOf(ID)), `isShown("${nameOf(ID - 1)}") && !isShown("${nameOf(ID - 2)}")`);
    });
    const all = await repeat(async () => {
      // Leaves for category 60 first, whose first tile is product 59, so that tile 0 has to be
      // drawn anew.
      await tab(categoryOf(CATEGORIES)).click();
      return time(page, tab("All"), `isShown("${nameOf(0)}")`);
    });
    const letter = await repeat(() => timeTyping(page, "latte"));
    return [
      { what: `first tiles of ${PRODUCTS} products`, measured: all, goal: 500, unit: "ms" },
      {
        what: `tap on one of ${CATEGORIES} categories until its tiles show`,
        measured: category,
        goal: 300,
        unit: "ms",
      },
      { what: `tap on a product until the cart shows it, ${LINES} lines`, measured: sold, goal: 100, unit: "ms" },
      { what: "letter typed in the search until it shows", measured: letter, goal: 100, unit: "ms" },
    ];
  } finally {
    await browser.close();
    await demo.close();
  }
}

/** The median of nine. */
async function repeat(measure: (round: number) => Promise<number>): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 9; round++) times.push(await measure(round));
  // Index 4 is the middle of nine, so it has to change along with the number of rounds.
  return times.sort((a, b) => a - b)[4]!;
}

/** From the tap until what it asks for has been painted. */
async function time(page: Page, target: Locator, isDone: string): Promise<number> {
  // `isDone` is pasted in as source and may use `charge`, `before` and `isShown` from this block.
  // `before` is read ahead of the tap, so a changed total can be told from the old one. The
  // listener captures the click before the app's handlers on the button and goes after one use, so
  // each call plants its own. `timeStamp` and `performance.now()` share the page's clock.
  await page.evaluate(`{
    const charge = document.querySelector('[aria-label^="Charge"]')
      ?? [...document.querySelectorAll("[role=button]")].find((button) => /^Charge/.test(button.textContent));
    const before = charge.textContent;
    const isShown = (name) => document.querySelector('[role=button][aria-label="' + name + '"]') !== null;
    const watch = ({ timeStamp }) => {
      const note = () => measured(performance.now() - timeStamp);
      // Right after the paint, ahead of the work that the app has put off until then.
      const look = () => ${isDone}
        ? scheduler.postTask(note, { priority: "user-blocking" })
        : requestAnimationFrame(look);
      requestAnimationFrame(look);
    };
    globalThis.result = new Promise((resolve) => { globalThis.measured = resolve });
    addEventListener("click", watch, { capture: true, once: true });
  }`);
  // A finger rests for a moment. Without that, the driver's own check of what it hits counts, too.
  await target.click({ delay: 50 });
  // Evaluating the promise waits for it to resolve.
  const result = await page.evaluate<number>("result");
  // Lets the work put off until after the paint finish, so that it doesn't count towards the next
  // sample.
  await page.waitForTimeout(300);
  return result;
}

/** The slowest letter of a word. */
async function timeTyping(page: Page, word: string): Promise<number> {
  await page.getByPlaceholder("Search").fill("");
  // `addEventListener` returns undefined, but `slowest` is set to 0 right after. The next call
  // finds a number there and adds no second listener, and each word starts again from 0.
  await page.evaluate(`{
    globalThis.slowest ??= addEventListener("keydown", ({ timeStamp }) => {
      requestAnimationFrame(() => setTimeout(() => { slowest = Math.max(slowest, performance.now() - timeStamp) }));
    }, { capture: true });
    slowest = 0;
  }`);
  // With 200 ms between the letters, one is normally drawn before the next comes, and each counts
  // by itself.
  await page.keyboard.type(word, { delay: 200 });
  // The last letter's time is noted only after its frame, so it needs this pause to be included.
  await page.waitForTimeout(300);
  return page.evaluate<number>("slowest");
}
