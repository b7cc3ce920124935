// What a cashier does on the way to a payment.
import type { Page } from "playwright-core";
import type { Settings } from "@/records/settings";
import type { LineItem } from "@/records/tickets";
import { sum } from "@/values/sum";
import type { Demo } from "../demo/server";
import { newestDevice, tap } from "./steps";

/** Rings up so many lattes of $5.14, a line each, and goes on to the ways to pay. */
export async function chargeLattes(page: Page, count = 1, type = "To Go"): Promise<void> {
  for (let line = 0; line < count; line++) {
    await page.getByRole("button", { name: "Latte", exact: true }).first().click();
    await tap(page, /^Add \$/);
  }
  await tap(page, /^Charge \$/);
  await tap(page, type);
}

export async function keyIn(page: Page, number: string): Promise<void> {
  await page.getByLabel("Card Details").fill(number);
  await page.getByLabel("Expiry").fill("1299");
  await page.getByLabel("CVC").fill("737");
  await tap(page, "Charge Card");
}

export async function splitOff(page: Page, digits: string): Promise<void> {
  await page.getByLabel("Amount to pay").fill(digits);
  await tap(page, /^Enter$/);
}

export async function payCash(page: Page): Promise<void> {
  await tap(page, /^Cash$/);
  await tap(page, "Exact Amount");
}

/** A cash sale at a register, without its screens. */
export async function sell(demo: Demo, register: { ID: number }, ITEMS: LineItem[], NAME = "Ada") {
  const total = sum(ITEMS.map(({ TOTAL }) => TOTAL));
  const SOURCES = [{ TYPE: "CASH", AMOUNT: total, AMOUNT_TIP: 0, CONTENT: total, ITEMS: [] }];
  const sale = { NAME, TICKET_TYPE_ID: 1, DEVICE_ID: register.ID, ITEMS, DISCOUNTS: [], SOURCES };
  const { data } = await demo.ask("POST", "tickets", sale, demo.signedIn(register));
  return data as { ID: number; TICKET_NUMBER: number };
}

/** At the back office, for the device that was set up last. It reads them when it starts. */
export function setDevice(demo: Demo, settings: Settings): void {
  const { ID } = newestDevice(demo);
  const { deviceSettings } = demo.office;
  deviceSettings.put({ ID, SETTINGS: { ...deviceSettings.get(ID)?.SETTINGS, ...settings } });
}

/** The same for its location. */
export function setLocation(demo: Demo, settings: Settings): void {
  const { LOCATION_ID: ID } = newestDevice(demo);
  demo.office.settings.put({ ID, SETTINGS: { ...demo.office.settings.get(ID)?.SETTINGS, ...settings } });
}

/** The kind and the amount of each payment of the newest ticket. */
export const lastPayments = ({ office }: Demo) =>
  office.tickets
    .list()
    .at(-1)
    ?.PAYMENT_INTENT.PAYMENTS.map(({ TYPE, AMOUNT }) => [TYPE, AMOUNT]);
