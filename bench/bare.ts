// A yardstick: how long the simplest list and cart take that the app's own libraries can draw. A figure in ms says more
// about the machine than about the app; as a multiple of this it can be compared.
import { execFileSync } from "node:child_process";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { median, shows, slowDown, timeTap } from "./measure";
import type { Figure } from "./run";

/** The first ones take longer: what is compared is measured as often as what it is compared to. */
export const ROUNDS = 25;

type Compared = Pick<Figure, "measured" | "unit">;

/** Shows the bare page in the place of the app, slowed down as that is, and measures how soon a new row shows. */
export async function measureBare(page: Page): Promise<{ list: (milliseconds: number) => Compared }> {
  await openBare(page, page.url());
  const bare = await median((round) => timeRow(page, "Order", `Order ${301 + round}`), ROUNDS);
  return { list: (milliseconds) => compare(milliseconds, bare, "list") };
}

/** The two carts are so close that each needs more taps, or chance would decide. */
const CART_ROUNDS = 75;

/** Taps in the app and in a bare cart by turns: a change of the machine's pace would count, too. */
export async function compareToBareCart(page: Page, rate: number, tap: () => Promise<number>): Promise<Compared> {
  const bare = await page.context().browser()!.newPage({ viewport: page.viewportSize() });
  await openBare(bare, page.url());
  await slowDown(bare, rate);
  const rows: number[] = [];
  const taps = await median(async (round) => {
    rows.push(await timeRow(bare, "Sell", `Product ${101 + round}`));
    return tap();
  }, CART_ROUNDS);
  await bare.close();
  return compare(taps, await median(async (round) => rows[round]!, CART_ROUNDS), "cart");
}

const compare = (milliseconds: number, bare: number, name: string): Compared => ({
  measured: milliseconds / bare,
  unit: `× bare ${name} (${bare.toFixed(0)} ms)`,
});

const timeRow = (page: Page, button: string, row: string) =>
  timeTap(page, page.getByRole("button", { name: button }), shows(row));

async function openBare(page: Page, app: string): Promise<void> {
  const { href } = new URL("/bare", app);
  const body = `<!doctype html><style>html, body, #root { display: flex; flex: 1; height: 100%; margin: 0 }</style>
    <div id="root"></div>`;
  await page.route(href, (route) => route.fulfill({ contentType: "text/html", body }));
  await page.goto(href);
  await page.addScriptTag({ path: build() });
  await page.waitForTimeout(2000);
}

/** As the app is built. */
function build(): string {
  const cwd = join(__dirname, "..");
  const output = "dist/bare.js";
  const command = "node_modules/expo/bin/cli export:embed --platform web --dev false --entry-file bench/barePage.tsx";
  execFileSync(process.execPath, [...command.split(" "), "--bundle-output", output], {
    cwd,
    env: { ...process.env, EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1", CI: "1" },
    stdio: ["ignore", "ignore", "inherit"],
  });
  return join(cwd, output);
}
