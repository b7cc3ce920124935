/*
 * Sells lattes by card in the real app, and compares what the register shows with the payments
 * that the back office has kept. Each test opens an app and back office of its own, so the list of
 * payments holds that test's alone. A sale runs from the register's Card button to the reader; the
 * card is then presented either on the reader's page or by calling `tap` on the reader itself.
 */
import type { Page } from "playwright-core";
import type { Demo } from "../demo/server";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { chargeLattes } from "./paySteps";
import { typePin } from "./signIn";
import { newestDevice, tap } from "./steps";

/** Rings up a latte, and asks for a card. Answers with the reader of this register. */
async function chargeLatte(page: Page, demo: Demo) {
  await chargeLattes(page);
  return askForCard(page, demo);
}

/**
 * The former payment has to be read before Card is tapped: read later, it could already be the new
 * one, and the wait would never end. At a first sale it is undefined, so any payment will do.
 */
async function askForCard(page: Page, demo: Demo) {
  const reader = demo.reader(newestDevice(demo));
  const former = reader.action?.payment; // its cancellation may still be on its way
  await tap(page, /^Card$/);
  await until(() => reader.action?.type === "process_payment_intent" && reader.action.payment !== former);
  return reader;
}

/**
 * Amounts are in cents, tip included: $5.14 is 514.
 */
const cardPayments = (demo: Demo) => demo.office.intents.list().map(({ status, amount }) => [status, amount]);

test("a declined card, another one, and a tip after it", async () => {
  const { page, context, demo, errors, close } = await openApp();
  await chargeLatte(page, demo);
  // The customer stands at the reader.
  const customer = await context.newPage();
  await customer.goto(`${demo.url}/reader`);
  await customer.getByText("$5.14").waitFor();
  await tap(customer, "Let the bank decline");
  // The register has to confirm the decline before the reader asks for a card again, so the two
  // pages take turns here.
  await page.getByText("Payment Declined").waitFor();
  await tap(page, "Confirm");
  await customer.getByText("Tap, insert or swipe").waitFor();
  await tap(customer, "Can be tipped later");
  await customer.close();

  await tap(page, "Custom Tip Amount");
  for (const key of ["1", "5", "0"]) await tap(page, key);
  await tap(page, "Next");
  await page.getByText("ORDER COMPLETE").waitFor();
  await page.getByText("($4.75 + $0.39 Tax + $1.50 Tip)").waitFor();
  // 475 + 39 + 150 = 664. The list has one entry: the declined try left none of its own, and the
  // tip was added to the same payment.
  expect(cardPayments(demo)).toEqual([["succeeded", 664]]);
  expect(errors).toEqual([]);
  await close();
});

test("Back and Card again at once, a lost reply, and a reset: the card pays once", async () => {
  const { page, demo, errors, close } = await openApp();
  const reader = await chargeLatte(page, demo);
  await tap(page, "Back");
  await askForCard(page, demo);
  // The sale arrives, but its reply doesn't, so the register can't know that it was stored.
  // `restore` takes the fault away again, which has to happen before the queue is sent.
  const restore = demo.faults.add({ kind: "lose", path: "tickets", method: "POST" });
  reader.tap("tipping", 100);
  await page.getByText("There was a network timeout trying to submit the order").waitFor();
  await tap(page, "Retry Payments");
  await page.getByText("ORDER COMPLETE").waitFor(); // it waits in the queue
  restore();
  await tap(page, "New Order"); // the back office turns out to have it already
  await chargeLatte(page, demo);
  // This time the sale itself is refused after the card was presented, so the reset has a payment
  // to take back.
  demo.faults.add({ kind: "refuse", path: "tickets", method: "POST" });
  reader.tap("tipping", 0);
  await tap(page, "Reset Checkout");
  await page.getByRole("button", { name: "Charge $5.14" }).waitFor();
  await until(() => cardPayments(demo).at(-1)?.[0] === "canceled"); // the cashier doesn't wait for that
  // The first was given up with Back. The second is 514 + 100 for the tip, and stands once
  // although its sale was sent again. The third was undone by the reset.
  expect(cardPayments(demo)).toEqual([
    ["canceled", 514],
    ["succeeded", 614],
    ["canceled", 514],
  ]);
  expect(errors).toEqual([]);
  await close();
});

test("a Bluetooth reader is connected while it is switched on, and leaves payments to the internet reader", async () => {
  const { page, context, demo, errors, close } = await openApp();
  const { db, cardReaders, devices } = demo.office;
  const handheld = cardReaders.find(({ TYPE }) => TYPE === "BLUETOOTH")!;
  // The handheld belongs to the register whose device came last, the one that this page has just
  // signed in. The page is then reloaded, which asks for the PIN again.
  db.change(() => cardReaders.put({ ...handheld, TARGET_DEVICE_ID: devices.list().at(-1)!.ID }));
  await page.reload();
  await typePin(page);
  await page.getByText("Connected (85%)").waitFor();
  // The Bluetooth reader is connected by now, yet chargeLatte returns only once the internet
  // reader has been given the payment.
  (await chargeLatte(page, demo)).tap("tipping");
  await page.getByText("ORDER COMPLETE").waitFor();

  const counter = await context.newPage();
  await counter.goto(`${demo.url}/reader`);
  await tap(counter, "Switch off");
  // "Connected (85%)" contains this word too: without `exact` the wait would be over before the
  // reader is off.
  await page.getByText("Connected", { exact: true }).waitFor();
  await tap(counter, "Switch on");
  await page.getByText("Connected (85%)").waitFor();
  expect(errors).toEqual([]);
  await close();
});
