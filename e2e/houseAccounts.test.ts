import type { BillingAccount } from "@/records/customers";
import { openAccounts } from "../demo/seed/openAccounts";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { openScreen, see, tap } from "./steps";

test("an account is paid by card, by check and in cash, gets an invoice and a receipt, and is archived", async () => {
  const { page, demo, errors, close } = await openApp();
  openAccounts(demo.office);
  const dialog = page.getByRole("dialog");
  const closed = () => dialog.waitFor({ state: "detached" });
  const startPaying = async (tab: string, leftOut: number) => {
    await tap(page, "Pay Balance");
    await page.getByRole("tab", { name: tab }).click();
    for (let ticket = 1; ticket <= leftOut; ticket++) await page.getByRole("checkbox").nth(ticket).click();
  };
  await openScreen(page, "Billing Accounts");
  await tap(page, "New Billing Account");
  await page.getByLabel("Name", { exact: true }).fill("Seaside Printing");
  await page.getByLabel("Contact Phone").fill("4155550199");
  await page.getByLabel("Pin").fill("0077");
  await tap(page, "Create Billing Account");
  await tap(page, /Seaside Printing/);
  await see(page, "0077");

  const { data } = await demo.ask("GET", "billing");
  const { NAME, UNIQUE_ID, TICKETS, TOTAL } = (data as BillingAccount[]).find(({ ID }) => ID === 2)!;
  const SOURCES = [{ TYPE: "CHECK", AMOUNT: TOTAL, CONTENT: "377" }];
  await demo.ask("POST", `billing/${UNIQUE_ID}/process`, { TICKETS: TICKETS.map(({ ID }) => ID), SOURCES }); // elsewhere
  await page.getByRole("button", { name: new RegExp(`${NAME}.*\\$0\\.00`) }).waitFor();

  await page.getByPlaceholder("Search for a billing account").fill("harbor");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: /Seaside Printing/ }).waitFor({ state: "detached" });
  await tap(page, /Harbor Books/);
  await startPaying("Manual Card", 2);
  await page.getByLabel("Enter Card").fill("4242424242424242");
  await page.getByLabel("Card Expiration").fill("1299");
  await page.getByLabel("Card CVC").fill("737");
  await page.getByLabel("Enter Tip").fill("150");
  demo.faults.add({ kind: "refuse", path: "billing/*/process", count: 1 });
  await tap(page, /^Pay Balance \(/);
  await see(page, "Process Error");
  await tap(page, "OK");
  await tap(page, /^Pay Balance \(/);
  await closed();
  await tap(page, "Send Invoice");
  await page.getByRole("tab", { name: "Email Invoice" }).click();
  await page.getByLabel("Email", { exact: true }).click(); // a kind of field whose caret can't be moved
  await page.getByRole("tab", { name: "Text Invoice" }).click();
  const phone = page.getByLabel("Phone", { exact: true });
  await phone.fill("4"); // and left at that: the next number begins with the same digit
  await phone.blur();
  await phone.click();
  await page.keyboard.type("4155550123");
  expect(await phone.inputValue()).toBe("(415) 555-0123");
  await phone.blur();
  const chosen = await phone.evaluate((field) => {
    field.focus();
    field.dispatchEvent(new KeyboardEvent("keydown", { key: "4", bubbles: true }));
    document.execCommand("insertText", false, "4"); // typed before any timer
    return new Promise((resolve) => setTimeout(() => resolve(String(getSelection())), 50));
  });
  expect(chosen).toBe(""); // or the next digit would replace the first
  await page.keyboard.type("155550199"); // in place of the account's own number
  await dialog.getByRole("button", { name: "Send Invoice" }).click();
  await see(page, "Invoice Sent");
  await tap(page, "Invoice Sent");
  await page.getByRole("tab", { name: "Email Invoice" }).click();
  await page.getByLabel("Email", { exact: true }).click();
  await page.keyboard.type("books@example.com");
  await page.getByLabel("CC", { exact: true }).fill("ada@example.com, june@example.com");
  await dialog.getByRole("button", { name: "Send Invoice" }).click();
  await closed();
  const sentTo = demo.office.messages.list().map(({ TO }) => TO);
  expect(sentTo.slice(-4)).toEqual(["14155550199", "books@example.com", "ada@example.com", "june@example.com"]);

  await startPaying("Check", 1);
  await page.getByLabel("Check Number").fill("2210");
  await tap(page, /^Pay Balance \(/);
  await closed();
  await startPaying("Manual Card", 0);
  await page.getByLabel("Enter Tip").fill("900"); // it counts for a card only
  await page.getByRole("tab", { name: "Cash" }).click();
  await tap(page, /^Pay Balance \(/);
  await tap(page, "Yes");
  await see(page, "no pending tickets");
  const payoffs = demo.office.payoffs.list().slice(-3);
  expect(payoffs.map(({ PAYMENT, TOTAL }) => [PAYMENT.TYPE, PAYMENT.AMOUNT - TOTAL])).toEqual([
    ["CARD_NOT_PRESENT", 150],
    ["CHECK", 0],
    ["CASH", 0],
  ]);
  expect(demo.office.intents.list()).toHaveLength(1);

  await page
    .getByRole("button", { name: /View Payment/ })
    .nth(2)
    .click();
  await see(page, "Online Card - Visa 4242");
  await tap(page, "Send Receipt");
  await page.getByRole("tab", { name: "Email Receipt" }).click();
  demo.faults.add({ kind: "garble", path: "billing/payment/*/receipt", count: 1 });
  await dialog.getByRole("button", { name: "Send Receipt" }).click();
  await see(page, /^The receipt may have been sent/);
  await tap(page, "Continue");
  await dialog.getByRole("button", { name: "Send Receipt" }).click();
  await closed();
  expect(demo.office.messages.filter(({ TO }) => TO === "office@harborbooks.example.com")).toHaveLength(1);
  await tap(page, "Back");
  await tap(page, "Archive");
  await tap(page, "Yes");
  await see(page, "No Results");
  await until(() => demo.office.billings.get(1)?.DATE_ARCHIVED);
  expect(errors).toEqual([]);
  await close();
});
