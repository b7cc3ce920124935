import type { Locator, Page } from "playwright-core";
import { ignore } from "@/values/ignore";

/** In the page: notes when anything last came, went or changed its place. */
const watch = `new MutationObserver(() => {
  window.changedAt = performance.now();
}).observe(document, { childList: true, characterData: true, subtree: true })`;

/** In the page's own time, since a busy one is late. What has slid away lets taps through a moment later. */
const read = "new Promise((resolve) => setTimeout(resolve, window.changedAt + 550 - performance.now()))";

let hasEyes = false;

/** A person takes a moment to read what has just come or moved before he taps it, and the app counts on that. */
export async function lookFirst(page: Page): Promise<void> {
  await page.addInitScript(watch);
  if (hasEyes) return;
  hasEyes = true;
  const locators: Locator = Object.getPrototypeOf(page.locator("html"));
  for (const tap of ["click", "dblclick"] as const) {
    const act = locators[tap];
    locators[tap] = async function (this: Locator, ...options) {
      await this.waitFor();
      await this.page().evaluate(read).catch(ignore);
      return act.apply(this, options);
    };
  }
}
