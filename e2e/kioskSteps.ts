// What a customer does at a kiosk.
import type { Page } from "playwright-core";
import { openSettings } from "./settingsSteps";
import { tap } from "./steps";

/** Turns a register into one. */
export async function enterKiosk(page: Page, exitPin = ""): Promise<void> {
  await openSettings(page, "Kiosk");
  await page.getByLabel("Kiosk Exit Pin").fill(exitPin); // and no submit key
  await tap(page, "Enter Kiosk Mode");
  await page.getByRole("button", { name: "Start Order" }).waitFor();
}

export async function givePhone(page: Page, digits: string): Promise<void> {
  await page.getByPlaceholder("Phone Number").fill(digits);
  await tap(page, /^Enter$/);
}

/** As a regular, up to the menu. */
export async function startOrder(page: Page, phone: string): Promise<void> {
  await tap(page, "Start Order");
  await givePhone(page, phone.slice(1));
  await tap(page, "Yes");
}

export async function addProduct(page: Page, category: string, name: string): Promise<void> {
  await page.getByRole("tab", { name: category, exact: true }).click();
  await tap(page, new RegExp(`^${name} \\$`));
  await tap(page, /^Add to Cart/);
}
