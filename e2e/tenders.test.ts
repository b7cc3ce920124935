/*
 * Pays for lattes in a real page against a demo office, and checks both what the register says and
 * which payments the office has recorded. The first test splits one bill among several tenders,
 * the second keys cards without a connection and sends them after a restart, and the third takes a
 * card through three kinds of reader. Amounts are typed and recorded in cents but shown in
 * dollars. Each test opens its own app, and ends by checking that the page met no errors before
 * closing it.
 */
import { exampleReader } from "@/records/examples/devices";
import { testCards } from "../demo/counter/keyedCards";
import type { Demo } from "../demo/server";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { chargeLattes, keyIn, lastPayments, payCash, setDevice, splitOff } from "./paySteps";
import { dismissAlert, newestDevice, openCompanionLink, restart, see, tap } from "./steps";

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
  // Typed in cents: $20.00 is more than the bill, so it is refused and the whole $13.86 stays
  // open.
  await splitOff(page, "2000");
  await see(page, "Only $13.86 is left to pay.");
  await splitOff(page, "100");
  await payCash(page);
  await see(page, "Remainder $12.86");
  await page.getByRole("button", { name: "Back", exact: true }).last().dblclick(); // which takes that payment back, and says so
  await dismissAlert(page, "$1.00 in cash");
  await tap(page, "Split");
  // With the first dollar taken back, $13.86 less $3.00 leaves $10.86.
  await splitOff(page, "300");
  await payCash(page);

  await tap(page, "Remainder $10.86");
  await tap(page, "Gift Card");
  // The eight digits are the end of the card's number, and the tap picks the full one. The card
  // pays $5.00, all it has: $10.86 becomes $5.86.
  await page.getByLabel("Card number").fill("12345689");
  await tap(page, "6006 4900 1234 5689");
  await tap(page, "Yes");

  await tap(page, "Remainder $5.86");
  await tap(page, "Manual Card");
  // The last digit is one too low, so the number fails its checksum.
  await keyIn(page, "4242424242424241");
  await see(page, "Card Error");
  await page.keyboard.press("Escape");
  await keyIn(page, testCards.tight.number);
  await tap(page, "(20%)");
  await see(page, "Error Code: insufficient_funds");
  await tap(page, "Retry Payments");
  await tap(page, "Manual Card");
  await keyIn(page, testCards.good.number);
  // 20% of $5.86 is $1.17, which makes the keyed card's payment $7.03.
  await tap(page, "$1.17 (20%)");
  await see(page, "Remaining Gift Card Balance $0.00");
  // The dollar that was taken back is missing here, and so are the refused cards. The sum, 1503,
  // is the bill of 1386 and the tip of 117.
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
  // Collects the body of every request except those to the card processor, which are left out of
  // the search for card numbers.
  page.on("request", (request) => request.url().includes("/processor/") || said.push(request.postData() ?? ""));
  page.on("console", (message) => said.push(message.text()));
  // The page has to be connected, and the office must list a crypt, before the line is cut.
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
  // Taken while both payments still wait on the device, so that the search below covers what is
  // stored there, IndexedDB included.
  said.push(JSON.stringify(await context.storageState({ indexedDB: true })));

  await context.setOffline(false);
  await restart(page);
  await tap(page, /offline/i);
  await tap(page, "Process Orders");
  await tap(page, "Yes");
  await page.getByText("Error Your card was declined.").waitFor();
  // Two sales of $5.14 were keyed, and only the good card's is recorded, once.
  expect(lastPayments(demo)).toEqual([["CARD_NOT_PRESENT", 514]]);
  // Shows that the sealed cards were among what was collected. Without it, the next check would
  // also pass if nothing had been caught.
  expect(said.join()).toContain("CARD_CRYPT");
  expect(said.join()).not.toMatch(/4242 ?4242|4000 ?0000|"cvc/);
  expect(errors).toEqual([]);
  await close();
});

/** The customer's side of a register, through the Card Reader page's forms: beside a second tab, the app's taps crawl. */
function customerAt(demo: Demo, device: number) {
  const shows = async (text: string) =>
    (await (await fetch(`${demo.url}/reader?device=${device}`)).text()).includes(text);
  const send = (form: string, fields = {}) =>
    fetch(`${demo.url}/demo/reader/${form}`, {
      method: "POST",
      body: new URLSearchParams({ device: String(device), ...fields }),
    });
  // Looks for the price of one latte, so it only works for a sale of that amount without a tip.
  return { isAsked: () => shows("<b>$5.14</b>"), send };
}

test("a handheld, a front reader and a companion: Back in the middle, a declined card, then a good one", async () => {
  const { page, demo, errors, close } = await openApp();
  const { ID } = newestDevice(demo);
  const { cardReaders, intents } = demo.office;
  const handheld = cardReaders.find(({ TYPE }) => TYPE === "BLUETOOTH")!;
  const customer = customerAt(demo, ID);
  /** `leave` ends the first attempt, once the reader waits. */
  const pay = async (
    reader: "handheld" | "front",
    leave: (act: (gesture: string) => Promise<void>) => Promise<unknown>,
  ) => {
    const hold = async (gesture: string) => {
      await until(customer.isAsked);
      await customer.send(reader, { gesture, serial: handheld.SERIAL_NUMBER });
    };
    const before = intents.list().length;
    await chargeLattes(page);
    await tap(page, /^Card$/);
    await until(customer.isAsked);
    await leave(hold);
    // The first request has to be gone from the reader, or the next gesture could answer that one
    // instead of the second.
    await until(async () => !(await customer.isAsked()));
    await tap(page, /^Card$/);
    await hold("declined");
    await see(page, "Card Declined");
    await hold("overcapture");
    await tap(page, "No Tip");
    await tap(page, "New Order");
    // Only the intents made by this call. The attempt that was left is canceled; the declined card
    // and the good one share the second intent, so there are two and not three.
    const made = intents.list().slice(before);
    expect(made.map(({ status }) => status)).toEqual(["canceled", "succeeded"]);
  };

  // Ties the handheld to this register and takes the Wi-Fi reader away. The restart comes after
  // both.
  cardReaders.put({ ...handheld, TARGET_DEVICE_ID: ID });
  setDevice(demo, { WIFI_READER: null });
  await restart(page);
  await page.getByText("Connected (85%)").waitFor();
  await pay("handheld", async (act) => {
    await act("fumbled");
    await see(page, "Card Removed too Early. Please Insert or Tap again.");
    await tap(page, "Back");
  });

  cardReaders.put({ ...exampleReader, ID: 90, MODE: "FRONT", TARGET_DEVICE_ID: ID });
  setDevice(demo, { FRONT_FACING_READER: "1", CARD_READER_V2: "0" });
  await restart(page);
  // Leaves without any gesture: `pay` has already waited until the reader asks for the amount.
  await pay("front", () => tap(page, "Back"));

  setDevice(demo, { FRONT_FACING_READER: "0", CARD_READER_V2: "1" });
  await openCompanionLink(page, demo);
  await customer.send("connect");
  // Here the customer ends the attempt at the reader, and Escape closes the message on the
  // register.
  await pay("front", async (act) => {
    await act("cancel");
    await see(page, "Payment has been cancelled by the Card Reader");
    await page.keyboard.press("Escape");
  });
  expect(errors).toEqual([]);
  await close();
});
