/*
 * Opens one PIN-protected place after another as the manager, lets the register lock itself, and
 * unlocks it as the cook, who must find the place closed. Time is the browser's fake clock, moved
 * on by handOver. The test is one long chain on one page, so walkAway has to leave no dialog open
 * before the next place is tried.
 */
import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import type { Settings } from "@/records/settings";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { setDevice, setLocation } from "./paySteps";
import { openPage } from "./settingsSteps";
import { typeInto } from "./signIn";
import { allClosed, dismissAlert, givePin, openScreen, press, restart, see, tap, watchRequests } from "./steps";

const { manager, barista, cook } = exampleEmployees;
const giveManagersPin = (page: Page) => givePin(page, "Enter employee pin", manager.PIN);

const gates: Settings = {
  PIN_PROTECT_POS_SETTINGS: "1",
  PIN_PROTECT_SUPPLY_CHAIN: "1",
  PIN_PROTECT_TRANSACTIONS: "1",
  PIN_PROTECT_EDIT_MODE: "1",
  PIN_PROTECT_DISCOUNTS: "1",
};

test("what a PIN has opened is closed for whoever unlocks the register next", async () => {
  const { page, demo, errors, close } = await openApp();
  setLocation(demo, gates);
  // The protection lasts 600 seconds. The jump of 601,000 ms below goes one second past it.
  setDevice(demo, { PIN_PROTECT_DURATION: "600" });
  // The clock has to be replaced before the restart, so that the app sets its timers on the fake
  // one from the start.
  await page.clock.install();
  await restart(page);
  const allAnswered = watchRequests(page);
  const handOver = async () => {
    await allAnswered(); // the jump would make them time out
    await page.clock.fastForward(601_000);
    // The cook unlocks the register but may not enter edit mode, so nothing of the manager's can
    // be open by the cook's own right.
    await typeInto(page, "Employee pin", () => cook.PIN);
  };
  const walkAway = async () => {
    await handOver();
    await allClosed(page);
  };
  // A trial click does the checks of a click without clicking. It fails if something still covers
  // the button, and it leaves edit mode alone.
  const isAtRegister = () => page.getByRole("button", { name: "Edit Mode" }).click({ trial: true });

  await press(page, "Edit Mode");
  await givePin(page, "Enter employee pin", cook.PIN);
  const refusal = "You do not have permission to access edit mode.";
  await see(page, refusal);
  await handOver(); // the lock lies above the message, which waits for whoever opens it
  await dismissAlert(page, refusal);
  await allClosed(page);

  await press(page, "Edit Mode");
  await walkAway(); // from the question

  await press(page, "Edit Mode");
  await giveManagersPin(page);
  await tap(page, "Add New Product");
  await walkAway();
  await isAtRegister();

  await openScreen(page, "Settings");
  await giveManagersPin(page);
  await openPage(page, "Tipping");
  await walkAway();
  await isAtRegister();

  await openScreen(page, "Supply Chain");
  await giveManagersPin(page);
  await tap(page, /Whole Milk/);
  await press(page, "Record Waste");
  await walkAway();
  await isAtRegister();

  await openScreen(page, "Transactions");
  await giveManagersPin(page);
  await page.getByRole("button", { name: "Filter" }).waitFor();
  await walkAway();
  await isAtRegister();

  await openScreen(page, "Time Clock");
  await page.getByPlaceholder("Enter Employee Pin").fill(barista.PIN);
  await tap(page, "Punch In/Out");
  // Here the barista's own time clock is left open, which the cook must not find either.
  await tap(page, "Start Break");
  await walkAway();

  await openScreen(page, "Reports");
  await tap(page, "Sales Summary");
  await giveManagersPin(page);
  await tap(page, /^Time Range/);
  await walkAway();
  // The report asks for a PIN again instead of showing its figures to the cook.
  await see(page, "Enter PIN");
  await page.getByText("Gross Sales").waitFor({ state: "detached" });

  await openScreen(page, "Register");
  await press(page, "Latte");
  await press(page, "Add Percent Discount");
  await giveManagersPin(page);
  await page.getByLabel("Discount Amount").fill("100");
  // Only the unconfirmed discount has to go. The product stays open at $4.75, where 100 percent
  // off would have left nothing to pay. That is why this is handOver and not walkAway, which
  // expects no dialog at all.
  await handOver();
  await press(page, "Add $4.75");
  await tap(page, /^Charge \$/);
  await tap(page, "To Go");
  await tap(page, "Manual Card");
  await page.getByLabel("Card Details").fill("4242 4242");
  await handOver();
  // The sale goes on for the next person, but the digits of the card typed before the lock are
  // wiped.
  await until(async () => (await page.getByLabel("Card Details").inputValue()) === "");
  expect(errors).toEqual([]);
  await close();
});
