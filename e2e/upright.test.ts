/*
 * Walks a signed-in tablet held upright through the main screens and gathers whatever findFlaws
 * reports on them. The steps between the looks bring the app to the next scene; look then waits
 * for open requests, goes through the four sizes and adds what it finds to one shared list. That
 * list is compared at the very end, so one run names the flaws of all scenes instead of stopping
 * at the first.
 */
import { join } from "node:path";
import { openCafe } from "../demo/seed/openCafe";
import { openApp } from "./harness";
import { openPage } from "./settingsSteps";
import { signIn } from "./signIn";
import { allClosed, chooseOrder, openScreen, press, see, settle, tap, watchRequests } from "./steps";

const TABLET = { width: 800, height: 1280 };
/**
 * TABLET comes last, so each look leaves the page at the size the app was opened with, and the
 * steps that follow are made at 800 by 1280.
 */
const SIZES = [{ width: 600, height: 960 }, { width: 744, height: 1133 }, { width: 768, height: 1024 }, TABLET];

test("upright, the main screens break no word, and nothing lies outside of them", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false, viewport: TABLET });
  openCafe(demo.office); // an empty list breaks no word
  await signIn(page, demo);
  // The script has to be in the page before the first look, which calls findFlaws by name inside
  // the page.
  await page.addScriptTag({ path: join(__dirname, "findFlaws.js") });
  const untilAnswered = watchRequests(page);
  const flaws: string[] = [];
  const look = async (scene: string) => {
    await untilAnswered();
    for (const size of SIZES) {
      await page.setViewportSize(size);
      await settle(page);
      const found = await page.evaluate<string[]>("findFlaws()");
      flaws.push(...found.map((flaw) => `${scene}, ${size.width} wide, ${flaw}`));
    }
  };

  await look("Products");
  await press(page, "Show a list");
  await look("List of products");
  await press(page, "Show tiles");
  await press(page, "Latte");
  await look("Product");
  await tap(page, /^Add \$/);
  await tap(page, /^Latte \$/);
  await look("Line");
  await page.keyboard.press("Escape");
  await allClosed(page);
  await press(page, "Discounts and fees");
  await look("Discounts");
  await tap(page, /^Charge \$/);
  await tap(page, "To Go");
  await look("Payment");
  await tap(page, "Back");
  // Both steps back tap a button of the same name. Waiting for the screen between them keeps the
  // second tap from landing on the first button again.
  await see(page, "Ticket Type");
  await tap(page, "Back");

  for (const entry of ["Tickets", "Delivery", "Reports"]) {
    await openScreen(page, entry);
    await look(entry);
  }
  for (const entry of ["Transactions", "Inventory", "Supply Chain", "Patrons", "Billing Accounts"]) {
    await openScreen(page, entry);
    await look(entry);
    await page.locator("[role=button][aria-selected=false]").filter({ visible: true }).first().click();
    await look(`${entry}, the first one`);
  }
  await openScreen(page, "Settings");
  for (const name of ["Tipping", "Card Readers"]) {
    await openPage(page, name);
    await look(name);
  }
  await openScreen(page, "Register");
  await press(page, "Delete order");
  await press(page, "Yes");
  await chooseOrder(page, /Theo/);
  await press(page, "Edit order");
  await press(page, "Merge Ticket");
  await tap(page, /Book Club/);
  await look("Merge");
  expect(flaws).toEqual([]);
  expect(errors).toEqual([]);
  await close();
});
