/*
 * Puts a customer's phone and two registers on one demo and passes a message each way. Opening the
 * thread on one register has to clear it from the unread list of the other. The draft begun for
 * one customer must not show in another's thread, and must still be there for sending on return.
 */
import { until } from "../tests/until";
import { openApp } from "./harness";
import { see, tap } from "./steps";

test("a customer writes, one register answers, and both follow; a draft stays with its thread", async () => {
  const one = await openApp();
  const { demo } = one;
  const other = await openApp({ demo });
  const phone = await one.context.newPage();
  await phone.goto(`${demo.url}/messages`);
  await phone.getByLabel("Your message").fill("Is the terrace open?");
  await tap(phone, "Send");

  // The phone's page was opened in the same browser context as the first register and lies in
  // front of it until now.
  await one.page.bringToFront();
  for (const { page } of [one, other]) {
    await page.getByRole("button", { name: "Menu" }).last().click();
    await page.getByRole("button", { name: /^Messages/ }).click();
    await page.getByLabel("1 unread").waitFor();
  }
  const { page } = one;
  const field = page.getByPlaceholder("Enter message to send to customer");
  await tap(page, /June Abara/);
  await other.page.getByRole("button", { name: /June Abara/ }).waitFor({ state: "detached" });
  await field.fill("It is, until six.");
  await page.getByPlaceholder("Search for a name or number").fill("555-0163");
  await tap(page, /Omar Haddad/);
  await see(page, "I think I left a green scarf at the window table.");
  // The field is the same for both threads, so the text meant for June has to be gone from it in
  // Omar's.
  expect(await field.inputValue()).toBe("");
  await tap(page, "Clear search");
  await page.getByRole("tab", { name: "Read", exact: true }).click();
  await tap(page, /June Abara/);
  // The message reaches the back office but its answer is lost, once. Together with the double
  // click below this gives two chances to send it twice, and exactly one text may be stored.
  demo.faults.add({ kind: "lose", path: "support/text/noorder", count: 1 });
  await page.getByRole("button", { name: "Send", exact: true }).dblclick();
  await until(async () => (await field.inputValue()) === ""); // it has arrived: sent again, it would come twice

  await other.page.getByRole("tab", { name: "Read", exact: true }).click();
  for (const each of [page, other.page, phone]) await see(each, "It is, until six.");
  expect(demo.office.supportTexts.filter(({ CONTENT }) => CONTENT === "It is, until six.")).toHaveLength(1);
  expect([...one.errors, ...other.errors]).toEqual([]);
  await other.close();
  await one.close();
});
