// What the journeys of printers share.
import type { Page } from "playwright-core";
import type { LineItem } from "@/records/tickets";
import { sum } from "@/values/sum";
import type { Demo } from "../demo/server";

/** A cash sale at a register, without its screens. */
export async function sell(demo: Demo, register: { ID: number }, ITEMS: LineItem[], NAME = "Ada") {
  const total = sum(ITEMS.map(({ TOTAL }) => TOTAL));
  const SOURCES = [{ TYPE: "CASH", AMOUNT: total, AMOUNT_TIP: 0, CONTENT: total, ITEMS: [] }];
  const sale = { NAME, TICKET_TYPE_ID: 1, DEVICE_ID: register.ID, ITEMS, DISCOUNTS: [], SOURCES };
  const { data } = await demo.ask("POST", "tickets", sale, demo.signedIn(register));
  return data as { ID: number; TICKET_NUMBER: number };
}

/** Nobody here can read dots: this notes the texts of each picture that the page makes, as it makes it. */
export async function watchPictures(page: Page): Promise<() => Promise<string[]>> {
  await page.evaluate(`{
    globalThis.pictured = [];
    const { serializeToString } = XMLSerializer.prototype;
    XMLSerializer.prototype.serializeToString = function (picture) {
      pictured.push([...picture.querySelectorAll("[dir=auto]")].map((text) => text.textContent).join("\\n"));
      return serializeToString.call(this, picture);
    };
  }`);
  return () => page.evaluate<string[]>("pictured");
}

/** Presses the dialog's button, and waits until the dialog has gone. */
export async function save(page: Page, dialog: string, button = "Save"): Promise<void> {
  await page.getByRole("dialog", { name: dialog }).getByRole("button", { name: button, exact: true }).click();
  await page.getByRole("dialog", { name: dialog }).waitFor({ state: "detached" });
}
