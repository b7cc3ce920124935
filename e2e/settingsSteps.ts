// What a manager does on the settings screen.
import type { Page } from "playwright-core";
import { openScreen, settle } from "./steps";

/** From another screen to a page of the settings. */
export async function openSettings(page: Page, name: string): Promise<void> {
  await openScreen(page, "Settings");
  await openPage(page, name);
}

/** The menu draws only the rows that are near its view. */
export async function openPage(page: Page, name: string): Promise<void> {
  const item = page.getByRole("button", { name, exact: true }).first();
  await page.getByRole("button", { name: "Log out" }).waitFor();
  for (let step = 0; !(await item.isVisible()); step++) {
    await page.mouse.move(150, 400);
    await page.mouse.wheel(0, step % 30 === 0 ? -10_000 : 300); // from the top, and once more should it have slipped by
    await settle(page);
  }
  await item.click();
}
