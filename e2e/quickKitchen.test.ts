import type { Page } from "playwright-core";
import { exampleLine } from "@/records/examples/tickets";
import { merge } from "@/store/changeList";
import { hexToRgb } from "@/values/colors";
import { inCash, sell } from "../tests/pastSales";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { setDevice, setLocation } from "./paySteps";
import { choose, hold, newestDevice, openScreen, restart, see, tap } from "./steps";

async function openStation(page: Page, cards: string) {
  await openScreen(page, "Tickets");
  await see(page, "Choose how many tickets this screen shows");
  await tap(page, "Number of Tickets");
  await choose(page, "Select Number of Tickets", cards);
  await tap(page, "Back");
}

const card = (page: Page, name: string) => page.getByRole("group").filter({ hasText: name });
const line = (page: Page, name: string, product: string) => card(page, name).getByRole("checkbox", { name: product });
const footer = (page: Page, name: string) => card(page, name).getByRole("button", { name: /^Complete / });

test("two stations claim and complete lines, and the expo screen hands the orders out", async () => {
  const bar = await openApp();
  const { demo } = bar;
  const expo = await openApp({ demo, viewport: { width: 768, height: 1024 } });
  const { SETTINGS } = demo.office.deviceSettings.get(newestDevice(demo).ID)!;
  setLocation(demo, { QUICK_KDS_FORMAT: "1" });
  setDevice(demo, { TICKET_EXPO_SCREEN: "1" });
  demo.tell("SETTING_UPDATE", { QUICK_KDS_FORMAT: "1" });
  await restart(expo.page);
  await Promise.all([openStation(bar.page, "4"), openStation(expo.page, "8")]);
  const ada = await sell(demo, [inCash], { NAME: "Ada" });
  await sell(demo, [], { NAME: "Ben" }).then(({ ID }) => demo.ask("POST", `tickets/${ID}`, {}));

  // The bar started before the other station was set up, and learns its colour all the same.
  const color = `rgba(${hexToRgb(String(SETTINGS.DEVICE_COLOR)).replaceAll(",", ", ")}, 0.4)`;
  const cookie = (page: Page) => line(page, "Ada", "Cookie");
  const turnsColored = (page: Page) =>
    until(async () => (await cookie(page).evaluate((row) => getComputedStyle(row).backgroundColor)) === color);
  await hold(cookie(expo.page), () => turnsColored(expo.page));
  for (const { page } of [bar, expo]) {
    await turnsColored(page);
    expect(await cookie(page).isChecked()).toBe(false); // a long press is no tap
  }

  // The card is gone at once. It comes back with what was done meanwhile.
  demo.faults.add({ kind: "refuse", path: "tickets/*/lines", count: 1 });
  await bar.page.route(
    "**/lines",
    async (route) => {
      await see(bar.page, "Received (1)");
      const { ID } = ada.ITEMS[1]!;
      const now = demo.office.tickets.get(ada.ID)!;
      demo.office.tickets.put({ ...now, ITEMS: merge(now.ITEMS, { ID, DATE_COMPLETED: Date.now() }) });
      demo.tell("LINE_ITEMS_COMPLETED", { TICKET: ada.UNIQUE_ID, ITEMS: [ID] });
      await card(expo.page, "Ada").getByRole("checkbox", { checked: true }).waitFor();
      await route.continue();
    },
    { times: 1 },
  );
  await footer(bar.page, "Ada").click();
  await see(bar.page, "Ticket Not Completed");
  await tap(bar.page, "Continue");
  await card(bar.page, "Ada").getByRole("checkbox", { name: "Cookie", checked: true }).waitFor();
  await bar.page.waitForTimeout(700); // a tap right then would be meant for the card that lay there before
  await line(bar.page, "Ada", "Latte").click();
  await see(bar.page, "Received (1)");

  await card(expo.page, "Ada").getByRole("checkbox", { name: "Latte", checked: true }).waitFor();
  await footer(expo.page, "Ada").click();
  await see(expo.page, "Received (1)");
  // What isn't paid stays, and isn't made yet: a second press has to be meant.
  await footer(expo.page, "Ben").click();
  await see(expo.page, "Closed. 2 items are still being made.");
  await card(expo.page, "Ben").getByRole("button", { name: "Complete Ticket" }).click();
  await tap(expo.page, "Yes");
  await Promise.all([see(bar.page, "Received (0)"), see(expo.page, "Received (0)")]);

  // A second round is made, and handed out like the first.
  const ben = demo.office.tickets.find(({ NAME }) => NAME === "Ben")!;
  await demo.ask("PUT", `tickets/${ben.ID}`, { ITEMS: [...ben.ITEMS, exampleLine()], DISCOUNTS: [] });
  await footer(bar.page, "Ben").click();
  await Promise.all([see(bar.page, "Received (0)"), see(expo.page, "Received (1)")]);
  await footer(expo.page, "Ben").click();
  await see(expo.page, "Received (0)");

  // What the bar has completed comes back to it when the expo screen takes a line back.
  await sell(demo, [inCash], { NAME: "Cem" });
  const answered = bar.page.waitForResponse("**/lines");
  await footer(bar.page, "Cem").click();
  await answered;
  const made = card(expo.page, "Cem").getByRole("checkbox", { name: "Latte", checked: true });
  await made.waitFor();
  await expo.page.waitForTimeout(700); // a tap right then would be taken for that of another cook
  await made.click();
  await line(bar.page, "Cem", "Latte").click();
  await see(bar.page, "Received (0)");

  // What is closed while it is being made stays on the expo screen until the bar is done with it.
  await sell(demo, [inCash], { NAME: "Dee" });
  await footer(expo.page, "Dee").click();
  await card(expo.page, "Dee").getByText("Closed. 2 items are still being made.").waitFor();
  await footer(bar.page, "Dee").click();
  await Promise.all([see(bar.page, "Received (0)"), see(expo.page, "Received (1)")]);

  // "Complete All" hands out what is made already, too.
  const completeAll = async (meanwhile: () => Promise<unknown>) => {
    await tap(expo.page, /^More$/);
    await expo.page.getByRole("menuitem", { name: "Complete All" }).click();
    await meanwhile();
    await tap(expo.page, "Yes");
  };
  await completeAll(async () => {});
  await see(expo.page, "Received (0)");

  // It closes no order that has got more while the question stood there.
  const eve = await sell(demo, [], { NAME: "Eve" });
  await sell(demo, [], { NAME: "Flo" }).then(({ ID }) => demo.ask("POST", `tickets/${ID}`, {}));
  await demo.ask("POST", `tickets/${eve.ID}`, {});
  await see(expo.page, "Received (2)");
  await completeAll(async () => {
    const { ITEMS } = demo.office.tickets.get(eve.ID)!;
    await demo.ask("PUT", `tickets/${eve.ID}`, {
      ITEMS: [...ITEMS, exampleLine(undefined, { NAME: "Last" })],
      DISCOUNTS: [],
    });
    await expo.page.getByText("Last").waitFor({ state: "attached" });
  });
  await see(expo.page, "Received (1)");
  expect(demo.office.tickets.get(eve.ID)!.DATE_CLOSED).toBeNull();
  expect([...bar.errors, ...expo.errors]).toEqual([]);
  await expo.close();
  await bar.close();
});
