// A yardstick: how long the simplest list and cart take that the app's own libraries can draw. A figure in ms says more
// about the machine than about the app; as a multiple of this it can be compared.
import { execFileSync } from "node:child_process";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { median, shows, timeTap } from "./measure";
import type { Figure } from "./run";

/** The first ones take longer: what is compared is measured as often as what it is compared to. */
export const ROUNDS = 25;

type Compare = (milliseconds: number) => Pick<Figure, "measured" | "unit">;

/** Shows the bare page in the place of the app, slowed down as that is, and measures how soon a new row shows. */
export async function measureBare(page: Page): Promise<{ list: Compare; cart: Compare }> {
  const { href } = new URL("/bare", page.url());
  const body = `<!doctype html><style>html, body, #root { display: flex; flex: 1; height: 100%; margin: 0 }</style>
    <div id="root"></div>`;
  await page.route(href, (route) => route.fulfill({ contentType: "text/html", body }));
  await page.goto(href);
  await page.addScriptTag({ path: build() });
  await page.waitForTimeout(2000);
  const compareTo = async (name: string, button: string, isDone: (round: number) => string): Promise<Compare> => {
    const target = page.getByRole("button", { name: button });
    const bare = await median((round) => timeTap(page, target, isDone(round)), ROUNDS);
    return (milliseconds) => ({ measured: milliseconds / bare, unit: `× ${name} (${bare.toFixed(0)} ms)` });
  };
  return {
    list: await compareTo("bare list", "Order", (round) => shows(`Order ${301 + round}`)),
    cart: await compareTo("bare cart", "Sell", (round) => shows(`Product ${101 + round}`)),
  };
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
