/*
 * Finds, attaches, creates and edits patrons, during a sale and from the list of patrons. The
 * tests compare what the screen says with the patrons the demo has stored, because a lost or late
 * answer can make the two differ. Faults are set just before the request they are to hit, and held
 * answers are let go at a chosen moment. The last test looks only at the requests for further
 * pages of the list.
 */
import type { Page } from "playwright-core";
import { newcomers } from "../demo/seed/customers";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { chargeLattes, payCash } from "./paySteps";
import { newestDevice, openScreen, placeOf, see, tap, untilDrawn } from "./steps";

const { june, priya } = newcomers;

async function searchPatron(page: Page, link: string | RegExp, text: string) {
  await tap(page, link);
  await page.getByRole("tab", { name: "Attach Patron" }).click();
  // Types key by key, so the search runs along with the typing as it does for a person.
  await page.getByLabel("Phone, email or name").pressSequentially(text);
}

test("a regular is attached, pays, and finds the order in a profile that can be added to", async () => {
  const { page, demo, errors, close } = await openApp();
  await chargeLattes(page);
  await searchPatron(page, "+ Patron or Name", "wren.calloway@example.com");
  await page.keyboard.press("Enter");
  await see(page, "64 points");
  // Priya scans her code while Wren is attached, and has to take Wren's place on the order.
  demo.customer(priya.PHONE!).scanAt(newestDevice(demo));
  await tap(page, /Priya Nair/);
  await page.getByRole("tab", { name: "Attach Patron" }).click();
  // The order can change hands again: Priya is unlinked, June is found by a part of her name, and
  // the payment counts for June.
  await tap(page, "Unlink Patron");
  await page.getByLabel("Phone, email or name").fill("june ab");
  await tap(page, /June Abara/);
  await payCash(page);
  await see(page, "June Abara - 184 points");
  expect(await page.getByText("Join our text marketing program!").count()).toBe(0); // she has
  await tap(page, "New Order");

  await openScreen(page, "Patrons");
  await tap(page, /June Abara/);
  await tap(page, "Edit Patron Info");
  const elsewhere = { FULL_NAME: "June Abara-Lind", POINTS: 200 }; // since the profile was loaded
  // Changes the stored patron while the open profile still shows the old name and points.
  demo.office.patrons.put({ ...demo.office.patrons.get(june.ID)!, ...elsewhere });
  await page.getByLabel("Internal Patron Notes").fill("Decaf");
  // Holds the answer to the first save, so that the dialog can be cancelled and opened again
  // before it comes.
  const answer = demo.faults.add({ kind: "hold", method: "PATCH", path: "device/patron/*" });
  await tap(page, "Save");
  await tap(page, "Cancel");
  await tap(page, "Edit Patron Info");
  await page.getByLabel("Internal Patron Notes").fill("Decaf from now on");
  // The late answer must neither close the new dialog nor replace "Decaf from now on", which the
  // second save still has to send.
  answer(); // it belongs to the dialog as it was opened before
  await see(page, "Decaf");
  await tap(page, "Save");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // The name and points set elsewhere are still there, so saving the notes must not write back the
  // older values that the profile had loaded.
  expect(demo.office.patrons.get(june.ID)).toMatchObject({ ...elsewhere, NOTES: "Decaf from now on" });

  await tap(page, "Add card +");
  await page.getByLabel("Enter Card").fill("4242424242424242");
  await page.getByLabel("Card Expiration").fill("1299");
  await page.getByLabel("Card CVC").fill("737");
  await tap(page, /^Add$/);
  await see(page, "**** **** **** 4242");
  await tap(page, "Attach card +");
  // The search takes the last eight digits, here 1234 5671 of 6006 4900 1234 5671.
  await page.getByPlaceholder("Search by last 8 digits").fill("12345671");
  await tap(page, /6006 4900 1234 5671/);
  await see(page, "6006490012345671");
  await tap(page, "Add address +");
  await page.getByLabel("Street Address").fill("12 Cann");
  await tap(page, /^12 Cannery Street/);
  demo.faults.add({ kind: "refuse", path: "addresses/*", count: 1 });
  await tap(page, "Confirm");
  await see(page, "Address Not Saved");
  // Escape closes only the message. The address dialog beneath it stays open with the address, so
  // confirming again is enough.
  await page.keyboard.press("Escape");
  // Looked up inside the address dialog, so that no other "Confirm" on the page is taken for it.
  await page.getByRole("dialog", { name: "Patron Address" }).getByRole("button", { name: "Confirm" }).click();
  await see(page, "12 Cannery Street");
  await tap(page, /View Transaction/);
  await see(page, "#101 June Abara");
  expect(errors).toEqual([]);
  await close();
});

test("strangers sign up, before they pay and after it, once each", async () => {
  const { page, demo, errors, close } = await openApp({ viewport: { width: 1024, height: 768 } });
  // Counted before anybody signs up, so that slice(known) further down gives just the patrons this
  // test has added.
  const known = demo.office.patrons.list().length;
  await chargeLattes(page);
  await searchPatron(page, "+ Patron or Name", "4155559876");
  await page.keyboard.press("Enter");
  await tap(page, "Add Order Name");
  await see(page, "Name is required");
  await page.getByLabel("Customer Name").fill("Nils Berg");
  // The patron is stored but the answer is lost, and the app reports "Customer Not Created".
  // Trying again must lead to that same patron and not to a second one.
  const mend = demo.faults.add({ kind: "lose", method: "POST", path: "terminal/patron" });
  await tap(page, "Add Order Name");
  await see(page, "Customer Not Created");
  mend();
  await page.keyboard.press("Escape");
  await tap(page, "Add Order Name");
  await tap(page, /Nils Berg/);
  await page.getByRole("tab", { name: "Attach Patron" }).click();
  await tap(page, "View Patron");
  await see(page, "No Orders");
  await tap(page, "Back");
  await page.keyboard.press("Escape");
  await payCash(page);
  await see(page, "Nils Berg - 4 points");
  await tap(page, "New Order");

  await chargeLattes(page);
  await payCash(page);
  await tap(page, /claim/i);
  await page.getByRole("textbox").fill("4155559877");
  await tap(page, /^Claim$/);
  await tap(page, "Skip Naming");
  await see(page, "Unnamed Patron - 4 points");
  // The claim made after paying reaches the ticket a little later, so the test waits until no
  // ticket is without an account before it compares the points.
  await until(() => demo.office.tickets.list().every(({ ACCOUNT_ID }) => ACCOUNT_ID));
  const added = demo.office.patrons.list().slice(known);
  expect(added.map(({ PHONE, POINTS }) => [PHONE, POINTS])).toEqual([
    ["14155559876", 4],
    ["14155559877", 4],
  ]);

  await tap(page, "New Order");
  await openScreen(page, "Patrons");
  const rowOf = (name: RegExp) => page.getByRole("button", { name });
  // The newest patron stands at the top, and this is where the row of the next one has to appear.
  const top = await placeOf(rowOf(/555-9877/));
  await tap(page, "Create a Patron");
  await page.getByLabel("Enter Full Name").fill("Zoe Lind");
  await page.getByLabel("Enter Phone Number").fill("4155559878");
  await page.getByRole("switch", { name: "Add Birthday" }).click();
  await tap(page, "Confirm");
  await tap(page, "Create Patron");
  await see(page, "No Orders");
  // Equal heights mean that Zoe's row took the top place in sight, without having to scroll up to
  // her.
  await untilDrawn(rowOf(/Zoe Lind/), ({ y }) => y === top.y); // and not above the list's edge
  // Her profile goes while somebody else is looked for, and stays chosen.
  await page.getByPlaceholder("Search for a patron name or number").fill("4155559879");
  await page.keyboard.press("Enter");
  await tap(page, "Create a Patron");
  await page.getByLabel("Enter Full Name").fill("Ida Lind");
  await page.getByLabel("Enter Phone Number").fill("4155559879");
  await tap(page, "Create Patron");
  await page.getByRole("heading", { name: "Ida Lind" }).waitFor();
  expect(errors).toEqual([]);
  await close();
});

test("the list of patrons asks for no more behind the register, and pages on when it is back in front", async () => {
  const { page, close } = await openApp();
  // The first row that is visible and not selected. It stands for the list having loaded and later
  // gives the mouse a place over it.
  const row = page.locator("[aria-selected=false]").filter({ visible: true }).first();
  await openScreen(page, "Patrons");
  await row.waitFor();
  await openScreen(page, "Register");
  // Starts empty after the list has loaded once, so it gathers only the requests for pages made
  // from here on.
  const pages: string[] = [];
  page.on("request", (request) => /\/patrons\/\d+/.test(request.url()) && pages.push(request.url()));
  await chargeLattes(page);
  await payCash(page);
  await tap(page, "New Order");
  // A whole sale has passed with the list hidden behind the register. If the hidden list took its
  // end for being in sight, it would have gone on loading.
  expect(pages).toEqual([]);

  await openScreen(page, "Patrons");
  // The wheel needs the mouse over the list, and the sale has left it elsewhere.
  await row.hover();
  // Scrolls 1000 pixels with each try until more than two pages have been asked for, so one page
  // loaded on returning is not enough.
  await until(async () => {
    await page.mouse.wheel(0, 1000);
    return pages.length > 2;
  });
  await close();
});
