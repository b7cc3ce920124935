// What a cashier does with saved orders.
import type { Page } from "playwright-core";

/** The button that lies on top, of those with exactly this name. */
export const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();

export const field = (page: Page, label: string) => page.getByRole("textbox", { name: label, exact: true });

export const allClosed = (page: Page) => page.locator("[role=dialog]").first().waitFor({ state: "detached" });

/** Lets the cart edit a saved order. */
export async function chooseOrder(page: Page, name: string | RegExp): Promise<void> {
  await press(page, "Saved tickets");
  await page.getByRole("dialog").getByRole("button", { name }).first().click();
  await page.keyboard.press("Escape");
  await allClosed(page);
}

/** From a list that opens below its button. */
export async function select(page: Page, list: string, choice: string): Promise<void> {
  await press(page, list);
  await page.getByRole("radio", { name: choice, exact: true }).click();
}
