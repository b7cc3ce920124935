import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import type { Demo } from "../demo/server";

/** Signs a new tablet in as its user would: phone, code, location, name, and the employee's PIN. */
export async function signIn(page: Page, demo: Demo): Promise<void> {
  const tap = (name: string) => page.getByRole("button", { name }).last().click();
  await tap("Login");
  await page.getByLabel("Phone number").fill(demo.phone.slice(1));
  await page.keyboard.press("Enter");
  await typeInto(page, "Code", () => demo.lastCode()!);
  await tap("Continue");
  await tap("New Device");
  await page.getByLabel("Device Name").fill("Journey Register");
  await tap("Continue");
  await typePin(page);
}

/** Opens the register's lock. */
export async function typePin(page: Page, pin: string = exampleEmployees.manager.PIN): Promise<void> {
  await typeInto(page, "Employee pin", () => pin);
  await page.getByText("Employee:").waitFor();
}

/** Types as soon as the field has the keyboard, which it gets by itself. */
export async function typeInto(page: Page, label: string, text: () => string): Promise<void> {
  await page.locator(`input[aria-label="${label}"]:focus`).waitFor();
  await page.keyboard.type(text());
}
