// What the journeys of printers share.
import type { Page } from "playwright-core";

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
