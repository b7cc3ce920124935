import type { Page } from "playwright-core";
import { exampleLocation } from "@/records/examples";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { openPage, openSettings } from "./settingsSteps";
import { signIn, typeInto } from "./signIn";
import { choose, dismissAlert, enter, hold, newestDevice, openScreen, restart, see, tap, turn } from "./steps";

const tile = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last();

/** How many tiles lie beside the first one of "All", with it. */
async function countColumns(page: Page) {
  const first = await tile(page, "Espresso").boundingBox();
  if (!first) return 0; // the grid is being drawn anew
  const tops = await page
    .locator("[role=button][aria-label]")
    .evaluateAll((all) => all.map((one) => one.getBoundingClientRect()));
  return tops.filter(({ y, width }) => y === first.y && Math.abs(width - first.width) < 1).length;
}

async function askForCard(page: Page) {
  await tile(page, "Espresso").click();
  await tap(page, /^Charge \$/);
  await tap(page, "To Go");
  await tap(page, /^Card/);
}

test("what a manager changes on one tablet, the other obeys at once", async () => {
  const manager = await openApp();
  const { demo, page } = manager;
  const cashier = await openApp({ demo });
  const customer = await cashier.context.newPage();
  const reader = demo.reader(newestDevice(demo));

  await openSettings(page, "Register Layouts");
  await choose(page, "Number of columns", "6");
  await until(async () => (await countColumns(cashier.page)) === 6);

  await openPage(page, "Tipping");
  await page.getByLabel("Fixed Tip 1").fill("075");
  await tap(page, "Save Settings");
  await dismissAlert(page, "Reader Tip Settings Saved");
  await askForCard(cashier.page);
  await until(() => reader.action?.payment);
  await customer.goto(`${demo.url}/reader`);
  await tap(customer, "Tips on the reader");
  await tap(customer, "$0.75");
  await see(cashier.page, /\$0\.75 Tip/);
  await tap(cashier.page, "New Order");

  await page.getByRole("switch", { name: "Reader Tipping" }).click();
  await dismissAlert(page, "Reader Tip Settings Saved");
  await turn(page, "Small ticket tip amounts");
  await enter(page, "Tip Option 2", "22%");
  await until(() => String(demo.office.settings.get(exampleLocation.ID)!.SETTINGS.TIP_OPTIONS).includes("22%"));
  await askForCard(cashier.page);
  await until(() => reader.action?.payment);
  expect(reader.action?.skipTip).toBe(true);
  reader.tap("overcapture");
  await tap(cashier.page, /22%/);
  await tap(cashier.page, "New Order");

  await openPage(page, "Advanced Settings");
  await enter(page, "Settings Screen Pin Protect", "0815");
  await dismissAlert(page, "Pin Saved");
  await openScreen(cashier.page, "Settings");
  await typeInto(cashier.page, "Settings Pin", () => "815\n");
  await dismissAlert(cashier.page, "Pin Invalid");
  await tile(cashier.page, "Espresso").waitFor();

  await openScreen(page, "Register");
  await openScreen(page, "Settings");
  await typeInto(page, "Settings Pin", () => "0815");
  expect(await page.getByLabel("Settings Screen Pin Protect").count()).toBe(0);
  await tap(page, "Submit");
  await see(page, "Beta Features");
  expect([...manager.errors, ...cashier.errors]).toEqual([]);
  await cashier.close();
  await manager.close();
});

test("a dashboard is made, filled and sold from, outlives both restarts, and gives way when it is deleted", async () => {
  const { page, demo, errors, close } = await openApp({ viewport: { width: 1024, height: 768 } });
  await openSettings(page, "Register Layouts");
  await tap(page, "Add Custom Dashboard");
  await page.getByLabel("Dashboard Name").fill("Night Owls");
  const release = demo.faults.add({ kind: "hold", path: "register/dashboard" });
  await page.getByRole("button", { name: "Create Dashboard" }).dblclick();
  release();
  await tap(page, "Night Owls");
  for (const name of ["Espresso", "Cortado", "Espresso", "Espresso"]) await tile(page, name).click();
  demo.faults.add({ kind: "refuse", path: "products/dashboard/*", count: 1 });
  await tap(page, "Save Changes");
  await dismissAlert(page, "ERROR");
  await tap(page, "Save Changes");
  await choose(page, "Default category", "Night Owls");
  await openPage(page, "Checkout Screens");
  await turn(page, "Show Order Type Screen");
  await turn(page, "Force Offline Mode");
  const made = demo.office.dashboards.filter(({ NAME }) => NAME === "Night Owls");
  const names = demo.office.placements
    .get(made[0]!.ID)!
    .PRODUCTS.map(({ PRODUCT_ID }) => demo.office.products.get(PRODUCT_ID)!.NAME);
  expect([made.length, names]).toEqual([1, ["Cortado", "Espresso"]]);

  await demo.restart();
  await restart(page);
  await page.getByRole("tab", { name: "Night Owls", selected: true }).waitFor();
  await tile(page, "Espresso").click();
  await tap(page, /^Charge \$/);
  await tap(page, "Cash");
  await tap(page, "Exact Amount");
  await tap(page, "New Order");
  expect(demo.office.tickets.list()).toEqual([]);

  await openSettings(page, "Kiosk");
  await tap(page, "Enter Kiosk Mode");
  await see(page, /1 sale has not been sent yet/);
  await tap(page, "No");
  await openPage(page, "Register Layouts");
  await tap(page, "Night Owls");
  await tap(page, "Edit Dashboard");
  await tap(page, "Delete");
  await tap(page, "Yes");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  demo.faults.add({ kind: "lose", path: "register/dashboard", count: 1 });
  await tap(page, "Add Custom Dashboard");
  await page.getByLabel("Dashboard Name").fill("Early Birds");
  await tap(page, "Create Dashboard");
  await see(page, "No Answer");
  await tap(page, "Continue");
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Early Birds" }).waitFor(); // it was made
  await openScreen(page, "Register Not sent yet");
  await page.getByRole("tab", { name: "All", exact: true, selected: true }).waitFor();
  expect(errors).toEqual([]);
  await close();
});

test("support's tools: a report counts once it has arrived, and another channel signs out and brings its update", async () => {
  const { page, demo, errors, close } = await openApp();
  await openSettings(page, "Advanced Settings");
  await page.route("**/errors", (route) => route.abort(), { times: 1 });
  await tap(page, "Report Errors");
  await dismissAlert(page, "ERROR");
  await tap(page, "Report Errors");
  await dismissAlert(page, "Success!");
  expect(demo.office.reports.list().at(-1)?.REPORT).toMatchObject({ name: "POS_REPORTED_ERRORS", level: "fatal" });
  expect(await page.getByText("VERSION INFORMATION").count()).toBe(0);

  await hold(page.getByRole("button", { name: "Restart App" }), () => see(page, "Select POS Mode"));
  await choose(page, "Select POS Mode", "Beta");
  demo.updates.offer({ mandatory: false });
  await see(page, "Update available");
  // Signed out, it offers at once what its channel has.
  await Promise.all([page.waitForEvent("load"), tap(page, "Yes")]);
  await signIn(page, demo);
  await openSettings(page, "Advanced Settings");
  await see(page, "Deployment: Beta");
  await see(page, "Version Label: v1");
  expect(errors).toEqual([]);
  await close();
});
