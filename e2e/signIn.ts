import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import type { Demo } from "../demo/server";

/** Signs a new tablet in as its user would: phone, code, location, name, and the employee's PIN. */
export async function signIn(page: Page, demo: Demo): Promise<void> {
  const tap = (name: string) => page.getByRole("button", { name }).last().click();
  await tap("Login");
  await page.getByLabel("Phone number").fill(demo.phone.slice(1));
  await page.keyboard.press("Enter");
  await page.getByLabel("Code", { exact: true }).waitFor();
  await page.keyboard.type(demo.lastCode()!);
  await tap("Continue");
  await tap("New Device");
  await page.getByLabel("Device Name").fill("Journey Register");
  await tap("Continue");
  await page.getByRole("dialog", { name: "Employee pin" }).locator("input").fill(exampleEmployees.manager.PIN);
  await page.getByText("Employee:").waitFor();
}
