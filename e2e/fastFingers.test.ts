import type { Locator } from "playwright-core";
import { openAccounts } from "../demo/seed/openAccounts";
import { inCash, sell } from "../tests/pastSales";
import { openApp } from "./harness";
import { chargeLattes } from "./paySteps";
import { openScreen, placeOf, see, tap, watchRequests } from "./steps";

/** Taps, and impatiently once more in the moment that something else has come there. Answers with what that was. */
async function tapTwice(target: Locator): Promise<string> {
  const { x, y, width, height } = await placeOf(target);
  const [left, top] = [x + width / 2, y + height / 2];
  const find = `document.elementFromPoint(${left}, ${top})?.closest("[role=button], [role=checkbox]")`;
  await target.page().evaluate(`void (globalThis.tapped = ${find})`); // what follows it may come at once
  await target.page().mouse.click(left, top);
  return target.page().evaluate<string>(`new Promise((resolve) => {
    const look = () => {
      const hit = ${find};
      if (!hit || hit === globalThis.tapped) return requestAnimationFrame(look);
      hit.dispatchEvent(new MouseEvent("click", { clientX: ${left}, clientY: ${top}, detail: 1, bubbles: true }));
      resolve(hit.ariaLabel ?? hit.innerText);
    };
    look();
  })`);
}

test("an impatient second tap hits nothing that a slow line has just brought under the finger", async () => {
  const { page, demo, errors, close } = await openApp();
  openAccounts(demo.office);
  const button = (name: string) => page.getByRole("button", { name }).first();
  await chargeLattes(page);
  await tap(page, "Manual Card");
  await page.locator("input[aria-label='Card Details']:focus").waitFor();
  await page.keyboard.type("42424242424242421299737"); // from field to field
  expect(await page.getByLabel("CVC").inputValue()).toBe("737");
  await tap(page, "Back");
  demo.faults.add({ kind: "hold", path: "*", delay: 1000 });
  expect(await tapTwice(button("Billing"))).toMatch(/Alder Bay/);
  await tap(page, "Back");
  await tap(page, "Cash");
  expect(await tapTwice(button("$20.00"))).toBe("No Receipt");
  await see(page, "CHANGE DUE");
  await tap(page, "Phone");
  await page.locator("input[aria-label=Phone]:focus").waitFor();
  await page.keyboard.type("2065550123");
  await tap(page, "New Order");
  await see(page, "Nothing Was Sent");
  await tap(page, "Yes");

  demo.faults.clear();
  for (const NAME of ["Ada", "Ben"]) await sell(demo, [inCash], { NAME });
  await openScreen(page, "Tickets");
  await see(page, "Received Tickets (3)");
  demo.faults.add({ kind: "hold", path: "*", delay: 1000 });
  const answered = watchRequests(page);
  expect(await tapTwice(button("Start Ticket"))).toBe("Start Ticket"); // that of the next order, which has moved up
  await answered();
  await see(page, "Received Tickets (2)");
  expect(errors).toEqual([]);
  await close();
});
