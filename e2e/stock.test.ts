/*
 * Follows stock through the app: products that are filled, sold and expire on two registers, then
 * ingredients that are adjusted, wasted, produced, received and counted, and at last a printed
 * label. The amounts build on one another, so a changed step shifts the figures expected after it.
 * Some sales are made on the server behind the app's back, and the screen has to follow without a
 * reload.
 */
import type { Page } from "playwright-core";
import { HOUR } from "@/records/common";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { seedLabeler } from "../demo/seed/labels";
import { seedStock } from "../demo/seed/stock";
import { startDemo } from "../demo/server";
import { pictureOn, scan } from "../tests/paper";
import { inCash, sell } from "../tests/pastSales";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { payCash } from "./paySteps";
import { watchPictures } from "./printerSteps";
import { allClosed, choose, dialog, enter, field, openScreen, press, see, tap, turn } from "./steps";

const row = (page: Page, text: string | RegExp) => page.getByRole("button").filter({ hasText: text }).last();
const tableRow = (page: Page, text: string | RegExp) => dialog(page).getByRole("row").filter({ hasText: text }).first();

/**
 * For a button that closes the last open dialog: allClosed waits until none is left, so with
 * another still open below it would wait in vain.
 */
async function finish(page: Page, button: string) {
  await press(page, button);
  await allClosed(page);
}

async function readAlert(page: Page, text: string | RegExp) {
  await see(page, text);
  await press(page, "Continue");
}

test("a product is counted, filled, sold out at another register and expires, and both registers follow", async () => {
  const { page, demo, errors, close } = await openApp();
  const other = (await openApp({ demo })).page;
  const { espresso, lemonTart } = exampleProducts;
  // The texts of a row run together, and the count follows Coffee at once: hasLeft(4) finds
  // EspressoCoffee4 qty but not EspressoCoffee14 qty.
  const hasLeft = (count: number) => row(page, new RegExp(`^EspressoCoffee${count} qty`)).waitFor();

  await openScreen(page, "Inventory");
  await press(page, "Product Settings");
  await turn(page, "Espresso");
  await finish(page, "Save Changes");
  await row(other, /Out of Stock/).waitFor();
  await row(page, /^Espresso.*0 qty/).click();
  await field(page, "Current stock").fill("1");
  await press(page, "Save Changes");
  await hasLeft(1);

  await row(other, /Out of Stock/).waitFor({ state: "detached" });
  await other.getByRole("button", { name: "Espresso", exact: true }).first().click();
  await tap(other, /^Charge \$/);
  await tap(other, "To Go");
  await payCash(other);
  await hasLeft(0);
  await press(page, "View Log");
  await tableRow(page, /EspressoProduct Sold-0 \(-1\)/).waitFor();
  await finish(page, "Back");

  await turn(page, "Track expirations");
  await enter(page, "Mark new quantity as expired after (hours)", "2");
  // Entered in hours and kept in minutes: 2 × 60 = 120.
  await until(() => demo.office.products.get(espresso.ID)!.LIFETIME === 120);
  await press(page, "New button");
  await field(page, "Button Quantity").fill("4");
  await finish(page, "Create Button");
  await tap(page, /Add 4/);
  await hasLeft(4);

  await press(page, "New rule");
  await tap(page, /^Rule Time/);
  await press(page, "Confirm");
  await field(page, "Rule Quantity").fill("10");
  await page.getByRole("radio", { name: "Add to Inventory" }).click();
  for (const day of ["Fri", "Mon"]) await page.getByRole("checkbox", { name: day }).click();
  await finish(page, "Create Rule");
  await see(page, "Days: Mon, Fri");
  demo.passTime(Date.now() + 7 * 24 * HOUR);
  // The 4 from the button and one filling of 10 from the rule, though the week that passed holds
  // both a Monday and a Friday.
  await hasLeft(14);

  await press(page, "Back");
  await press(page, "Pending Expirations (1)");
  // The 4 have outlived their two hours and are taken off: 14 - 4 = 10.
  await press(page, "Confirm All");
  await see(page, "Nothing has expired");
  await finish(page, "Back");
  await hasLeft(10);

  await press(page, "Bulk Edit");
  // The search hides this entry before it is saved, and it must be saved all the same. The
  // misspelt search still finds Lemon Tart.
  await field(page, "Espresso").fill("25");
  await field(page, "Search for products or categories").fill("lemon tat");
  await field(page, "Espresso").waitFor({ state: "detached" });
  await field(page, "Lemon Tart").fill("0");
  await finish(page, "Save Changes");
  await hasLeft(25);
  expect(demo.office.products.get(lemonTart.ID)!.INVENTORY).toBe(0);

  await openScreen(page, "Register");
  await press(page, "Edit Mode");
  await page.getByRole("button", { name: "Espresso", exact: true }).first().click();
  await finish(page, "Edit Stock");
  await page.getByRole("heading", { name: "Espresso" }).waitFor();
  expect(await field(page, "Current stock").inputValue()).toBe("25");
  expect(errors).toEqual([]);
  await close();
});

test("ingredients are stocked, wasted, made, received and counted, and a label comes out with its barcode", async () => {
  // The stock is seeded before the app opens, so that its first load has it. The test starts this
  // demo itself and so has to close it, after the app.
  const demo = await startDemo();
  seedStock(demo.office);
  seedLabeler(demo.office);
  const { page, errors, close } = await openApp({ demo });
  const stockOf = (name: string) => demo.office.ingredients.find(({ NAME }) => NAME === name)!.DISPLAY_STOCK;
  try {
    await openScreen(page, "Supply Chain");
    await row(page, /^Whole Milk60/).click();
    // The waste types are held back while another dialog is opened. Their late answer must not
    // disturb it, as the next steps go on filling in the adjustment.
    const release = demo.faults.add({ kind: "hold", path: "wastes/types" });
    await press(page, "Record Waste"); // it takes its time, and somebody changes their mind
    await press(page, "Adjust Stock");
    await choose(page, "Unit", "crate of 12 liters");
    const late = page.waitForResponse(/wastes\/types$/);
    release();
    await late;
    await field(page, "Stock Adjustment Amount").fill("2");
    // The adjustment is booked, but its answer is lost. 2 crates of 12 l on top of 60 l give 84 l;
    // the dialog is left with Back, since a second press could book another 24 l.
    demo.faults.add({ kind: "lose", path: "stocks/quick/*", count: 1 });
    await press(page, "Edit Stock");
    await readAlert(page, /may have been booked/);
    expect(await field(page, "Stock Adjustment Amount").inputValue()).toBe("2");
    await finish(page, "Back");
    await see(page, "84 l");

    await press(page, "Record Waste");
    await page.getByLabel("Employee PIN").last().fill("357");
    await field(page, "Quantity to Waste").fill("1.5");
    await choose(page, "Unit", "l");
    await choose(page, "Waste Type", "Spilled");
    await press(page, "Record Waste");
    await readAlert(page, "Employee PIN is invalid.");
    // The leading zero counts, as 357 was refused. That try has booked nothing: 84 - 1.5 = 82.5,
    // not 81.
    await page.getByLabel("Employee PIN").last().fill("0357");
    await finish(page, "Record Waste");
    await see(page, "82.5 l");

    await row(page, /^Matcha0.9/).click();
    await sell(demo, [inCash], { ITEMS: [exampleLine(exampleProducts.matcha)] });
    // The sale was made on the server, and one matcha takes 0.004 kg from the 0.9.
    await see(page, "0.896 kg");
    await row(page, /^Espresso Beans18/).click();
    await press(page, "Waste Remaining");
    await finish(page, "Yes");
    await see(page, "Out of Stock (2)");

    await field(page, "Search for an item or ingredient").fill("syrup");
    await row(page, /^Vanilla Syrup4/).click();
    await press(page, "Create Production Event");
    await field(page, "Quantity to Produce").fill("2.5");
    await press(page, "Create Production Event");
    await see(page, "Enter a whole number");
    await field(page, "Quantity to Produce").fill("20");
    await press(page, "Create Production Event");
    await readAlert(page, "Vanilla Extract in this sub-recipe is out of stock.");
    // 20 was a whole number but more than the extract allows. 2 goes through, and 4 + 2 = 6
    // bottles.
    await field(page, "Quantity to Produce").fill("2");
    await finish(page, "Create Production Event");
    await see(page, "6 bottles");
    await press(page, "Back");

    await press(page, "Purchase Orders");
    await tableRow(page, "#0001042").getByRole("button").click();
    await field(page, "Quantity: Oat Milk, 6 × 1 l").fill("3");
    await press(page, "Receive All");
    // The order's dialog lies over the list of orders, which stays open, so allClosed can't be
    // used yet.
    await page.getByRole("dialog", { name: "Order #0001042" }).waitFor({ state: "detached" });
    await page.getByText("#0001042").waitFor({ state: "detached" });
    await finish(page, "Back");
    expect(stockOf("Oat Milk")).toBe(24 + 3 * 6);

    // What is sold during the count stays sold, and an ingredient that has only its name is left alone.
    await press(page, "Inventory Count");
    await field(page, "Oat Milk").fill("21");
    await page.keyboard.press("Escape"); // by mistake
    await allClosed(page);
    await press(page, "Inventory Count");
    // The entry has outlived the Escape. 21 is half of the 42 in stock, hence 50% and 21 l.
    await tableRow(page, /^Oat Milk50%-21 l/).waitFor();
    await sell(demo, [inCash], { ITEMS: [exampleLine(exampleProducts.matcha)] });
    await tableRow(page, /0.892 kg/).waitFor();
    demo.tell("INGREDIENT_UPDATE", { ID: 99, NAME: "Saffron" });
    await dialog(page).getByPlaceholder("Search for an item or ingredient").fill("saffron");
    await tableRow(page, /^SaffronNot counted/).waitFor();
    await finish(page, "Complete");
    // A second matcha was sold during the count: 0.896 - 0.004 = 0.892. Had the count written back
    // the stock found at its opening, 0.896 would stand here and the sale would be undone.
    expect([stockOf("Oat Milk"), stockOf("Matcha")]).toEqual([21, 0.892]);

    await openScreen(page, "Labels");
    const pictured = await watchPictures(page);
    await press(page, "Vanilla Syrup");
    await press(page, "Print Label");
    await until(() => demo.office.slips.find(({ PRINTER }) => PRINTER === "192.168.50.42"));
    expect(await scan(pictureOn(demo.office.slips.list().at(-1)!))).toEqual(["PREP-0111"]);
    expect(await pictured()).toEqual([expect.stringContaining("Mara Lindqvist")]);

    await openScreen(page, "Register");
    // The beans were wasted down to nothing, so the drink is out at the register too. The pattern
    // allows the two texts in either order.
    await row(page, /Espresso.*Out of Stock|Out of Stock.*Espresso/).waitFor();
    expect(errors).toEqual([]);
  } finally {
    await close();
    await demo.close();
  }
});
