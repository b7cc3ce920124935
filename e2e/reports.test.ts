import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { toDollars } from "@/values/money";
import { exampleSecondLocation } from "../demo/seed/accounts";
import { seedHistory } from "../demo/seed/history";
import { byCard, inCash, sell } from "../tests/pastSales";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { openScreen, see, tap } from "./steps";

/** After a tap on the button for it, or on a report. */
async function enterPin(page: Page, pin: string, target = "Enter PIN") {
  await tap(page, target);
  await page.getByLabel("Enter employee pin").last().fill(pin);
  await page.keyboard.press("Enter");
}

test("the manager reads a sale of a moment ago, prints the day, and compares both locations", async () => {
  const { page, demo, errors, close } = await openApp();
  seedHistory(demo.office, 1, [exampleSecondLocation]);
  await openScreen(page, "Reports");
  await enterPin(page, exampleEmployees.manager.PIN);
  await tap(page, "Sales Summary");
  await see(page, "Gross Sales");

  await sell(demo, [byCard]);
  const cash = await sell(demo, [inCash]);
  await demo.ask("POST", `tickets/${cash.ID}/refund`, { ITEMS: [cash.ITEMS[1]!.ID] });
  await tap(page, "Generate Report");
  await see(page, "($3.52)");
  await see(page, "$13.50"); // twice 8.66, less the refund and the processor's 30 cents

  await tap(page, "Back");
  await tap(page, "Print Daily Summary");
  await until(() => demo.office.slips.find(({ TEXT }) => /Net Total +\$13\.50/.test(TEXT)));
  await tap(page, "Confirm");

  await tap(page, "Platform Sales");
  await tap(page, "Point of Sale");
  await see(page, "Front Register");
  await tap(page, /^Time Range/);
  await page.getByRole("radio", { name: "Yesterday" }).click();
  await tap(page, /^Locations/);
  await page.getByRole("checkbox", { name: exampleSecondLocation.NAME }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Back" }).click();
  await see(page, "2 locations");
  await tap(page, "Generate Report");
  const yesterday = demo.office.tickets.filter(({ DATE_CREATED }) => DATE_CREATED < new Date().setHours(0, 0, 0, 0));
  await see(
    page,
    toDollars(
      yesterday.reduce((all, { PAYMENT_INTENT }) => all + PAYMENT_INTENT.AMOUNT_PAYED, 0),
      true,
    ),
  );

  // Whoever comes next is asked again, and has the one location.
  await openScreen(page, "Register");
  await openScreen(page, "Reports");
  await enterPin(page, exampleEmployees.barista.PIN, "Sales Summary");
  await see(page, "You don't have access");
  await tap(page, "Product Sales");
  await page.getByRole("button", { name: "Locations: Marigold Café" }).waitFor();
  await see(page, "Yesterday");
  expect(errors).toEqual([]);
  await close();
});
