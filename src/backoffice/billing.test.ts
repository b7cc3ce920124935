/*
 * Sends invoices to a demo back office whose faults lose, hold or refuse chosen requests, and
 * counts the messages that really went out. Each test has a fresh server with open accounts and a
 * register connected to it.
 */
import { openAccounts } from "../../demo/seed/openAccounts";
import { type Demo, startDemo } from "../../demo/server";
import { openRegister } from "../../tests/openRegister";
import { until } from "../../tests/until";
import { fetchAccounts, sendInvoice } from "./billing";
import { Unconfirmed } from "./sendOnce";

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo({ isPlain: true });
  openAccounts(demo.office);
  openRegister(demo);
});
afterEach(() => demo.close());

test("an invoice whose answer is lost isn't sent again, and one that is meant again is", async () => {
  const [, account] = await fetchAccounts(); // which had no invoice before
  const to = { EMAIL: "books@example.com", CC: null };
  const sent = () => demo.office.messages.filter((message) => message.TO === to.EMAIL).length;
  // The same object goes into all three tries: it carries what is still uncertain from one to the
  // next.
  const doubt = {};
  demo.faults.add({ kind: "lose", path: "billing/*/receipt", count: 1 });
  // The answer is lost, but the account then shows one invoice more, so this counts as sent.
  await sendInvoice(account!, to, doubt);
  expect(sent()).toBe(1);

  demo.faults.add({ kind: "lose", path: "billing/*/receipt", count: 1 });
  // The account is read before this try, and can't be read after it.
  demo.faults.add({ kind: "hold", method: "GET", path: "billing/*", count: 1, delay: 1 });
  demo.faults.add({ kind: "refuse", method: "GET", path: "billing/*", count: 1 });
  await expect(sendInvoice(account!, to, doubt)).rejects.toThrow(Unconfirmed);
  await sendInvoice(account!, to, doubt);
  // The first two tries each delivered one. The third found the second's invoice and sent nothing.
  expect(sent()).toBe(2);
});

test("an invoice that never arrives isn't taken for the one that somebody else gets at that moment", async () => {
  const [account] = await fetchAccounts();
  const release = demo.faults.add({ kind: "hold", method: "GET", path: "billing/*", count: 1 });
  const sending = sendInvoice(account!, { EMAIL: "books@example.com", CC: null }, {});
  // The fault leaves the list once it has caught the account's reading, so the other invoice goes
  // out while that is held.
  await until(() => demo.faults.list().length === 0);
  await demo.ask("POST", `billing/${account!.ID}/receipt`, { EMAIL: "sam@example.com" });
  demo.faults.add({ kind: "unreachable", method: "POST", path: "billing/*/receipt", count: 1 });
  release();
  // The invoice to the other address must not pass for this one.
  await expect(sending).rejects.toBeDefined();
});
