// What a user does in every journey.
import type { Page } from "playwright-core";
import type { Demo } from "../demo/server";
import { typePin } from "./signIn";

/** The button that lies on top, of those with this name. */
export const tap = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).last().click();

export const see = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).first().waitFor();

/** Through the side menu, by the name of its entry. */
export async function openScreen(page: Page, entry: string): Promise<void> {
  await page.getByRole("button", { name: "Menu", exact: true }).last().click();
  await page.getByRole("button", { name: entry, exact: true }).first().click();
}

/** Starts the tablet again, and opens its lock. */
export async function restart(page: Page): Promise<void> {
  await page.reload();
  await typePin(page);
}

/** Waits for what the back office, or anything else outside the page, will come to hold. */
export async function until(condition: () => unknown, patience = 20_000): Promise<void> {
  const end = Date.now() + patience;
  while (!(await condition())) {
    if (Date.now() > end) throw new Error(`It never came to this: ${condition}`);
    await new Promise((resolve) => setTimeout(resolve, 25));
  }
}

/** The device that was set up last: the one that `signIn` has made. */
export const newestDevice = ({ office }: Demo) => office.devices.list().at(-1)!;
