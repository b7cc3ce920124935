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

/** The tablet has been set up before, as a register of its own, and starts again: it keeps these credentials. */
export async function beSignedIn(page: Page, demo: Demo): Promise<void> {
  const { office } = demo;
  const made = office.db.change(() => addDevice(office, accounts[0]!.LOCATIONS[0]!.ID, "Journey Register"));
  const { token, device, location } = demo.signedIn(made);
  const auth = { account: { ID: 1 }, location, codePushToken: null, display: null, kiosk: false };
  const kept = [demo.url, JSON.stringify(auth), JSON.stringify({ token, device, secret: null })];
  await page.addInitScript(`(${keep})(${kept.map((text) => JSON.stringify(text))})`);
}

/** In the page, before the app looks for them. What a reload finds is the app's own by then. */
const keep = `(origin, auth, credentials) => {
  if (location.origin !== origin) return;
  const opening = indexedDB.open("saved-auth", 1);
  opening.onupgradeneeded = () => {
    opening.result.createObjectStore("texts").put(auth, 0);
    localStorage.setItem("credentials", credentials);
  };
  opening.onsuccess = () => opening.result.close();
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
