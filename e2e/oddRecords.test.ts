import { addOddSales } from "../demo/plain";
import { startDemo } from "../demo/server";
import { openApp } from "./harness";
import { payCash } from "./paySteps";
import { openScreen, press, tap } from "./steps";

test("a product without a name is sold and cooked, and an old sale prints whose register and product are gone", async () => {
  const demo = await startDemo({ isPlain: true });
  addOddSales(demo.office);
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
  await page.getByRole("button", { name: /^#2 / }).click();
  await tap(page, "Print Make Ticket");
  await page.getByRole("button", { name: /^#1 / }).click();
  await press(page, "Re-order");
  await press(page, "Yes");
  await page.getByRole("button", { name: /^Charge/ }).waitFor();
  expect(errors).toEqual([]);
  await close();
  await demo.close();
});
