import type { Browser, Page } from "playwright-core";
import { buildSite } from "../demo/build";
import { startDemo } from "../demo/server";
import { signIn } from "../e2e/signIn";
import { launchBrowser } from "../tests/browser";
import { giveLargeMenu, nameOf, PRODUCTS } from "./largeMenu";
import { slowDown } from "./measure";
import type { Figure } from "./run";

/** How long it takes until somebody can begin: with a new tablet, and on a morning when the back office is silent. */
export default async function benchStart(): Promise<Figure[]> {
  await buildSite();
  const demo = await startDemo();
  const browser = await launchBrowser();
  try {
    const size = await measureFirstLoad(browser, demo.url);

    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    await giveLargeMenu(page);
    await page.goto(demo.url);
    await signIn(page, demo);
    await page.waitForTimeout(3000); // until the menu is saved
    await page.unrouteAll(); // while replies are changed on their way, the browser caches nothing
    demo.faults.add({ kind: "hold", path: "*" });
    await slowDown(page);
    const starts: number[] = [];
    for (let round = 0; round < 5; round++) starts.push(await measureStart(page));
    return [
      { what: "first load, compressed", measured: size / 1024, goal: 800, unit: "KiB" },
      {
        what: `start until the first tap that sells, ${PRODUCTS} saved products`,
        measured: starts.sort((a, b) => a - b)[2]!,
        goal: 1500,
        unit: "ms",
      },
    ];
  } finally {
    await browser.close();
    await demo.close();
  }
}

/** All that a browser fetches until a new tablet's first page is complete, in bytes. */
async function measureFirstLoad(browser: Browser, url: string): Promise<number> {
  const page = await browser.newPage();
  const session = await page.context().newCDPSession(page);
  await session.send("Network.enable");
  let size = 0;
  session.on("Network.loadingFinished", ({ encodedDataLength }) => {
    size += encodedDataLength;
  });
  await page.goto(url);
  await page.getByRole("button", { name: "Login" }).waitFor();
  await page.waitForLoadState("networkidle");
  await page.close();
  return size;
}

/** Taps as soon as there is something to tap: when that was, once the cart shows that the tap has counted. */
export async function measureStart(page: Page): Promise<number> {
  await page.reload({ waitUntil: "commit" });
  return page.evaluate<number>(`new Promise((resolve) => {
    let tappedAt = 0;
    const look = () => {
      if (/Charge \\$/.test(document.body?.textContent)) return resolve(tappedAt);
      const tile = tappedAt ? null : document.querySelector('[role=button][aria-label="${nameOf(0)}"]');
      if (tile) {
        tappedAt = performance.now();
        tile.click();
      }
      requestAnimationFrame(look);
    };
    look();
  })`);
}
