import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { addDevice } from "../demo/api/login";
import { accounts } from "../demo/seed/accounts";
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

/** The tablet has been set up before, as a register of its own, and starts again: it knows who it is. */
export async function beSignedIn(page: Page, demo: Demo, name = "Journey Register"): Promise<void> {
  const { office } = demo;
  const made = office.db.change(() => addDevice(office, accounts[0]!.LOCATIONS[0]!.ID, name));
  const { token, device, location } = demo.signedIn(made);
  const { UNIQUE_ID: _, ...known } = made;
  const files = { auth: { account: { ID: 1 }, location }, shop: { device: known } };
  const credentials = JSON.stringify({ token, device, secret: null });
  await page.addInitScript(`(${remember})(${JSON.stringify([demo.url, files, credentials])})`);
}

/** In the page, before the app looks for them. What a reload finds is the app's own by then. */
const remember = `([origin, files, credentials]) => {
  if (location.origin !== origin) return;
  for (const name in files) {
    const opening = indexedDB.open("saved-" + name, 1);
    opening.onupgradeneeded = () => {
      opening.result.createObjectStore("texts").put(JSON.stringify(files[name]), 0);
      localStorage.setItem("credentials", credentials);
    };
    opening.onsuccess = () => opening.result.close();
  }
}`;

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
