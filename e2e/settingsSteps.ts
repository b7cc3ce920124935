// What a manager does on the settings screen.
import type { Page } from "playwright-core";
import { openScreen } from "./steps";

/** From another screen to a page of the settings. */
export async function openSettings(page: Page, name: string): Promise<void> {
  await openScreen(page, "Settings");
  await openPage(page, name);
}

/** The menu draws only the rows that are near its view. */
export async function openPage(page: Page, name: string): Promise<void> {
  const item = page.getByRole("button", { name, exact: true }).first();
  await page.getByRole("button", { name: "Log out" }).waitFor();
  for (let step = -10_000; !(await item.isVisible()); step = 300) {
    await page.mouse.move(150, 400);
    await page.mouse.wheel(0, step);
    await page.waitForTimeout(100);
  }
  await item.click();
}

/** Taps a switch, and waits until it has turned. */
export async function turn(page: Page, name: string): Promise<void> {
  const checked = await page.getByRole("switch", { name, exact: true }).isChecked();
  await page.getByRole("switch", { name, exact: true }).click();
  await page.getByRole("switch", { name, exact: true, checked: !checked }).waitFor();
}

export async function choose(page: Page, list: string, entry: string): Promise<void> {
  await page.getByRole("button", { name: list, exact: true }).click();
  await page.getByRole("radio", { name: entry, exact: true }).click();
}

/** Types into a field, and presses the submit key. */
export async function enter(page: Page, label: string, text: string): Promise<void> {
  await page.getByLabel(label, { exact: true }).fill(text);
  await page.keyboard.press("Enter");
}

/** Reads an alert, and sends it away. */
export async function dismiss(page: Page, title: string): Promise<void> {
  await page.getByRole("alertdialog", { name: title }).getByRole("button", { name: "OK" }).click();
}
