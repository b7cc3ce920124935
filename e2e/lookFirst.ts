import type { Locator, Page } from "playwright-core";
import { ignore } from "@/values/ignore";

const lastTaps = new WeakMap<Page, { x: number; y: number }>();
let hasEyes = false;

/** In the page's own time, since a busy one is late with the end of what slides away. */
const read = "new Promise((resolve) => setTimeout(() => setTimeout(resolve, 350), 200))";

/** A person takes a moment to read what has come to where he has just tapped, and the app counts on that. */
export function lookFirst(page: Page): void {
  if (hasEyes) return;
  hasEyes = true;
  const locators: Locator = Object.getPrototypeOf(page.locator("html"));
  for (const tap of ["click", "dblclick"] as const) {
    const act = locators[tap];
    locators[tap] = async function (this: Locator, ...options) {
      const box = await this.boundingBox();
      const [x, y] = box ? [box.x + box.width / 2, box.y + box.height / 2] : [0, 0];
      const last = lastTaps.get(this.page());
      if (last && Math.hypot(x - last.x, y - last.y) < 24) await this.page().evaluate(read).catch(ignore);
      lastTaps.set(this.page(), { x, y });
      return act.apply(this, options);
    };
  }
}
