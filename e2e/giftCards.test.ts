import { exampleEmployees } from "@/records/examples";
import { openApp } from "./harness";
import { payCash } from "./paySteps";
import { allClosed, openScreen, see, tap } from "./steps";

test("gift cards are sold, found, reloaded through the cart and added to behind a PIN", async () => {
  const { page, demo, errors, close } = await openApp({ viewport: { width: 1024, height: 768 } });
  const sell = () => page.getByText("Sell a physical or digital gift card.").click();
  const pay = async (total: string) => {
    await tap(page, `Charge ${total}`);
    await tap(page, "To Go");
    await payCash(page);
    await tap(page, "New Order");
  };
  await tap(page, /Discounts|Special|Custom/i);
  await sell();
  await page.getByLabel("Gift Card Numbers").fill("7000-0001");
  await tap(page, "Scan Card");
  await see(page, /This browser has no camera/);
  await tap(page, "Back");
  await see(page, "7000-0001");
  await page.getByLabel("Gift Card Numbers").fill("70000002");
  await page.getByRole("button", { name: "$25.00" }).click({ delay: 400 }); // the list grows above the finger
  await tap(page, /^Scheduled Send/);
  const days = page.getByLabel(/^\w+ \d+, \d+$/);
  await days.last().click(); // it is still to come
  await tap(page, "Confirm");
  await tap(page, /^Add$/);
  await allClosed(page);
  await sell();
  await page.getByLabel("Recipient Phone").fill("4155559876");
  await page.getByLabel("Recipient Name").fill("Nils Berg");
  await page.getByLabel("Custom amount").fill("1250");
  await page.getByRole("radio", { name: "Card picture 3" }).click();
  await tap(page, /^Add$/);
  await allClosed(page);
  await tap(page, /Gift Card.*\$12\.50/);
  await page.getByLabel("Gift Card Note").fill("Happy birthday");
  await tap(page, /^Save$/);
  await pay("$62.50");
  const sold = demo.office.giftCards.list().slice(-3);
  expect(sold.map(({ PAN_ID, FULL_NAME, BALANCE, LOGO }) => [PAN_ID ?? FULL_NAME, BALANCE, LOGO])).toEqual([
    ["70000001", 2500, "giftcard1.png"],
    ["70000002", 2500, "giftcard1.png"],
    ["Nils Berg", 1250, "giftcard3.png"],
  ]);
  expect(sold.map(({ DATE_SCHEDULED }) => Number(DATE_SCHEDULED) > Date.now())).toEqual([true, true, false]);
  expect(await (await fetch(`${demo.url}/messages`)).text()).toMatch(/\$12\.50 gift card.*Happy birthday/s);

  demo.faults.add({ kind: "refuse", path: "cards", count: 1 });
  await openScreen(page, "Gift Cards");
  await see(page, "The list could not be loaded.");
  await tap(page, "Try Again");
  await page.getByPlaceholder("View all digital and physical gift cards.").fill("7000 0002");
  await see(page, "Active Cards (1)");
  await tap(page, /70000002/);
  await tap(page, "Reload Balance");
  await page.getByLabel("Reload Amount").fill("100000");
  await tap(page, /^Reload$/);
  await pay("$1000.00");

  await openScreen(page, "Gift Cards");
  await see(page, "Card Reload");
  await tap(page, "Update Balance");
  await page.getByLabel("Enter Employee Pin").fill(exampleEmployees.cook.PIN);
  await tap(page, "Submit");
  await see(page, "You do not have permission to add to a gift card!");
  // A PIN that passes after its dialog was left opens nothing.
  const release = demo.faults.add({ kind: "hold", path: "permissions/*" });
  await page.getByLabel("Enter Employee Pin").fill(exampleEmployees.manager.PIN);
  await tap(page, "Submit");
  await page.keyboard.press("Escape");
  await allClosed(page);
  const answer = page.waitForResponse(/checkadmin/);
  release();
  await (await answer).finished();
  await tap(page, "Update Balance");
  await page.getByLabel("Enter Employee Pin").fill(exampleEmployees.manager.PIN);
  await tap(page, "Submit");
  await page.getByLabel("Add Amount").fill("500");
  demo.faults.add({ kind: "lose", method: "PATCH", path: "cards/*" });
  await tap(page, /^Save$/);
  await tap(page, "Yes");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(demo.office.giftCards.get(sold[1]!.ID)?.LOGS.map(({ AMOUNT }) => AMOUNT)).toEqual([2500, 100_000, 500]);
  await tap(page, String(demo.office.tickets.list()[0]!.ID));
  await see(page, "#101 Register Order");
  expect(errors).toEqual([]);
  await close();
});
