/*
 * Fills a plain demo with odd sales and staff records, then sells, cooks, prints, re-orders and
 * clocks in with them. The app has to put "Unnamed" where a name is lacking and go on without an
 * error.
 */
import { addOddSales, addOddStaff } from "../demo/plain";
import { startDemo } from "../demo/server";
import { openApp } from "./harness";
import { payCash } from "./paySteps";
import { openScreen, press, see, tap } from "./steps";

test("what other systems have left behind is sold, cooked and printed, and clocks in and out", async () => {
  const demo = await startDemo({ isPlain: true });
  // The records are added before the app opens, so it meets them on its first load.
  addOddSales(demo.office);
  addOddStaff(demo.office);
  const { page, errors, close } = await openApp({ demo });
  await page.getByRole("tab", { name: "Beans & Gifts" }).click();
  await press(page, "Unnamed");
  await press(page, "Add $16.00");
  await tap(page, "Charge $16.00");
  await tap(page, "To Go");
  await payCash(page);
  await tap(page, "New Order");
  await openScreen(page, "Tickets");
  await page.getByRole("checkbox", { name: "Unnamed" }).waitFor();

  await openScreen(page, "Transactions");
  // The space after the number keeps #2 from matching #20 and the like.
  await page.getByRole("button", { name: /^#2 / }).click();
  await tap(page, "Print Make Ticket");
  await page.getByRole("button", { name: /^#1 / }).click();
  await press(page, "Re-order");
  await press(page, "Yes");
  // The charge button shows that the old order has become a new cart.
  await page.getByRole("button", { name: /^Charge/ }).waitFor();

  await openScreen(page, "Time Clock");
  await page.getByPlaceholder("Enter Employee Pin").fill("9001");
  await tap(page, "Punch In/Out");
  await see(page, "Unnamed (Unnamed)"); // neither the employee nor their role
  expect(errors).toEqual([]);
  await close();
  // The demo was started here and handed to openApp, so the test closes it itself, after the app
  // that uses it.
  await demo.close();
});
