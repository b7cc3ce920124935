import { exampleReader } from "@/records/examples/devices";
import { testCards } from "../demo/counter/keyedCards";
import { openApp } from "./harness";
import { chargeLattes, keyIn, lastPayments, payCash, setDevice, splitOff } from "./paySteps";
import { newestDevice, restart, see, tap, until } from "./steps";

test("a bill with a coupon is split among cash, a gift card that runs out and a keyed card", async () => {
  const { page, demo, errors, close } = await openApp();
  await chargeLattes(page, 3);
  await tap(page, "+ Coupon & Promotions");
  await page.getByLabel("Coupon code").fill("OPENING");
  await page.keyboard.press("Enter");
  await see(page, "Coupon has expired");
  await page.getByLabel("Coupon code").fill("WELCOME10");
  await tap(page, /^Enter$/);
  await see(page, "(-$1.44) WELCOME10");

  await tap(page, "Split");
  await splitOff(page, "2000");
  await see(page, "Only $13.86 is left to pay.");
  await splitOff(page, "100");
  await payCash(page);
  await see(page, "Remainder $12.86");
  await tap(page, "Back"); // which takes that payment back
  await tap(page, "Split");
  await splitOff(page, "300");
  await payCash(page);

  await tap(page, "Remainder $10.86");
  await tap(page, "Gift Card");
  await page.getByLabel("Card number").fill("12345689");
  await tap(page, "6006 4900 1234 5689");
  await tap(page, "Yes");

  await tap(page, "Remainder $5.86");
  await tap(page, "Manual Card");
  await keyIn(page, "4242424242424241");
  await see(page, "Card Error");
  await page.keyboard.press("Escape");
  await keyIn(page, testCards.tight.number);
  await tap(page, "(20%)");
  await see(page, "Error Code: insufficient_funds");
  await tap(page, "Retry Payments");
  await tap(page, "Manual Card");
  await keyIn(page, testCards.good.number);
  await tap(page, "$1.17 (20%)");
  await see(page, "Remaining Gift Card Balance $0.00");
  expect(lastPayments(demo)).toEqual([
    ["CASH", 300],
    ["E_GIFT_CARD", 500],
    ["CARD_NOT_PRESENT", 703],
  ]);
  expect(errors).toEqual([]);
  await close();
});

test("cards that are keyed offline outlive a restart, pay once, and can be read nowhere", async () => {
  const { page, context, demo, errors, close } = await openApp();
  const said: string[] = [];
  page.on("request", (request) => request.url().includes("/processor/") || said.push(request.postData() ?? ""));
  page.on("console", (message) => said.push(message.text()));
  await until(() => demo.connectedSockets() && demo.office.crypts.list().length);
  await page.waitForLoadState("networkidle");
  await context.setOffline(true);
  demo.dropSockets();
  await page.getByText("You are offline").waitFor();
  for (const { number } of [testCards.good, testCards.declined]) {
    await page.getByRole("button", { name: "Latte", exact: true }).first().click();
    await tap(page, /^Add \$/);
    await tap(page, /^Charge \$/);
    await tap(page, "Confirm");
    await tap(page, "To Go");
    await tap(page, "Manual Card");
    await keyIn(page, number);
    await tap(page, "No Tip");
    await tap(page, "New Order");
  }
  said.push(JSON.stringify(await context.storageState({ indexedDB: true })));

  await context.setOffline(false);
  await restart(page);
  await tap(page, /offline/i);
  await tap(page, "Process Orders");
  await tap(page, "Yes");
  await page.getByText("Error Your card was declined.").waitFor();
  expect(lastPayments(demo)).toEqual([["CARD_NOT_PRESENT", 514]]);
  expect(said.join()).toContain("CARD_CRYPT");
  expect(said.join()).not.toMatch(/4242 ?4242|4000 ?0000|"cvc/);
  expect(errors).toEqual([]);
  await close();
});

test("a handheld, a front reader and a companion: Back in the middle, a declined card, then a good one", async () => {
  const { page, context, demo, errors, close } = await openApp();
  const { ID } = newestDevice(demo);
  const { cardReaders, intents } = demo.office;
  const customer = await context.newPage();
  /** `leave` ends the first attempt, once the reader waits. */
  const pay = async (leave: () => Promise<unknown> = () => tap(page, "Back")) => {
    const before = intents.list().length;
    await chargeLattes(page);
    await tap(page, /^Card$/);
    await see(customer, "$5.14");
    await leave();
    await customer.getByText("$5.14").waitFor({ state: "detached" });
    await tap(page, /^Card$/);
    await tap(customer, "Let the bank decline");
    await see(page, "Card Declined");
    await tap(customer, "Can be tipped later");
    await tap(page, "No Tip");
    await tap(page, "New Order");
    expect(
      intents
        .list()
        .map(({ status }) => status)
        .slice(before),
    ).toEqual(["canceled", "succeeded"]);
  };

  cardReaders.put({ ...cardReaders.find(({ TYPE }) => TYPE === "BLUETOOTH")!, TARGET_DEVICE_ID: ID });
  setDevice(demo, { WIFI_READER: null });
  await restart(page);
  await page.getByText("Connected (85%)").waitFor();
  await customer.goto(`${demo.url}/reader?device=${ID}`);
  await pay(async () => {
    await tap(customer, "Pull the card out early");
    await see(page, "Card Removed too Early. Please Insert or Tap again.");
    await tap(page, "Back");
  });

  cardReaders.put({ ...exampleReader, ID: 90, MODE: "FRONT", TARGET_DEVICE_ID: ID });
  setDevice(demo, { FRONT_FACING_READER: "1", CARD_READER_V2: "0" });
  await restart(page);
  await pay();

  setDevice(demo, { FRONT_FACING_READER: "0", CARD_READER_V2: "1" });
  await restart(page); // it reads the setting, and opens the link at the start after that
  await until(async () => demo.companionPort ?? (await restart(page)));
  await tap(customer, "Connect");
  await pay(async () => {
    await tap(customer, "Cancel");
    await see(page, "Payment has been cancelled by the Card Reader");
    await page.keyboard.press("Escape");
  });
  expect(errors).toEqual([]);
  await close();
}, 300_000);
