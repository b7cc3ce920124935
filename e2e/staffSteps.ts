// What the journeys of the staff share.
import { join } from "node:path";
import type { Page } from "playwright-core";
import { typeInto } from "./signIn";

/** The dialog that lies on top. */
export const dialog = (page: Page) => page.getByRole("dialog").last();

export const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();

/** Waits for an alert that says this, and dismisses it. */
export const dismissAlert = (page: Page, text: string | RegExp) =>
  page.getByRole("alertdialog").filter({ hasText: text }).getByRole("button").click();

/** Answers a dialog that asks for a PIN. */
export async function givePin(page: Page, label: string, pin: string): Promise<void> {
  await typeInto(page, label, () => pin);
  await page.keyboard.press("Enter");
}

/** This browser has no camera, so the camera's dialog asks for a file. */
export async function choosePhoto(page: Page): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Choose a File");
  await (await chooser).setFiles(join(__dirname, "../demo/pictures/kiosk.png"));
}
