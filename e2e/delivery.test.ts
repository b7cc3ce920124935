import type { Page } from "playwright-core";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import type { TicketRecord } from "@/records/tickets";
import { seedDeliveries } from "../demo/seed/deliveries";
import { type Demo, startDemo } from "../demo/server";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { openPage, openSettings } from "./settingsSteps";
import { choose, dialog, openScreen, placeOf, see, tap } from "./steps";

const { manager, barista } = exampleEmployees;

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
  seedDeliveries(demo.office);
});
afterEach(() => demo.close());

async function openDispatch(options: Parameters<typeof openApp>[0] = {}) {
  const app = await openApp({ demo, ...options });
  await openScreen(app.page, "Delivery");
  await see(app.page, "Past Due");
  return app;
}

const select = (page: Page, name: string) => page.getByRole("checkbox", { name }).click();
const orderOf = (name: string) => demo.office.tickets.find(({ NAME }) => NAME === name)!;
/** A register reads the orders again now and then: an event alone would be undone. */
const change = (ticket: TicketRecord) => demo.tell("TICKET_UPDATE", demo.office.tickets.put(ticket));
const mapOf = (page: Page) => page.getByRole("region", { name: "Map" });

async function submitPin(page: Page, button: string, pin: string) {
  await tap(page, button);
  await page.getByLabel("Enter employee pin").fill(pin);
  await tap(page, "Submit");
}

test("a group goes out with a driver and is delivered, while a second dispatcher follows", async () => {
  const [{ page, errors, close }, second] = [await openDispatch(), await openDispatch()];
  const refunded = orderOf("Jonas Voss");
  const PAYMENT_INTENT = { ...refunded.PAYMENT_INTENT, DATE_REFUNDED: Date.now() };
  change({ ...refunded, PAYMENT_INTENT });
  await see(page, "Refunded");
  await select(second.page, "Hugo Rana");
  await select(page, "Hugo Rana");
  await select(page, "Ida Stone");
  await tap(page, /^Group$/);
  await page.getByLabel("Name new group:").fill("Maple");
  demo.faults.add({ kind: "refuse", path: "delivery/group/*", count: 1 });
  await tap(page, "Submit");
  await see(page, "We had an internal error, contact support");
  await tap(page, "Continue");
  await tap(page, "Submit");
  await see(second.page, "Un-Group");
  expect(demo.office.deliveryGroups.list()).toHaveLength(1);

  await choose(page, "View", "Un-assigned Group");
  await tap(page, "Assign Maple");
  await choose(page, "Click to select", barista.FULL_NAME);
  demo.faults.add({ kind: "refuse", path: "delivery/run/*", count: 1 });
  await tap(page, "Submit");
  await tap(page, "Continue");
  await tap(page, "Submit"); // the group is gone: only the run is left to start
  await see(second.page, /^On Run - ETA/);
  await see(second.page, "2 Deliveries");
  await second.page.getByRole("button", { name: "Clear" }).waitFor({ state: "detached" }); // its selection is on the road

  await tap(second.page, barista.FULL_NAME);
  await see(second.page, "Hugo Rana - 124 Maple Avenue");
  const { DELIVERY, ...moved } = orderOf("Hugo Rana");
  const ADDRESS = { ...DELIVERY!.ADDRESS, LINE_ONE: "7 Quay Lane" };
  change({ ...moved, DELIVERY: { ...DELIVERY!, ADDRESS } });
  await see(second.page, "Hugo Rana - 7 Quay Lane");
  await demo.ask("POST", `tickets/${orderOf("Ida Stone").ID}/void`);
  await see(second.page, "Tickets (1)");
  await tap(second.page, "End Run");
  await choose(page, "View", "Delivered Today");
  await page.getByRole("checkbox", { name: "Hugo Rana" }).waitFor();
  await tap(page, barista.FULL_NAME);
  await see(page, "Runs (2)");
  await dialog(page).getByRole("button", { name: barista.FULL_NAME }).last().click();
  await see(page, "Tickets (1)"); // what was cancelled on the way stays off the run
  expect([...errors, ...second.errors]).toEqual([]);
  await Promise.all([close(), second.close()]);
});

test("a driver's bank comes out of a drawer, and goes back with the cash from the doors", async () => {
  await demo.changeSettings({ DRIVER_BANKING: "1" });
  const { page, errors, close } = await openDispatch({ viewport: { width: 1024, height: 768 } });
  const { ID, AMOUNT_EXPECTED } = demo.office.drawers.list()[0]!;
  const inDrawer = () => demo.office.drawers.get(ID)!.AMOUNT_EXPECTED! - AMOUNT_EXPECTED!;
  await submitPin(page, "+ Add Driver", manager.PIN);
  await see(page, /^In Store - Clocked in/);
  expect(inDrawer()).toBe(-2000);

  await select(page, "Jonas Voss");
  await tap(page, /^Assign$/);
  await choose(page, "Click to select", manager.FULL_NAME);
  await tap(page, "Submit");
  for (const step of ["Start Run", "End Run"]) {
    await page.getByRole("dialog").waitFor({ state: "detached" });
    await tap(page, manager.FULL_NAME);
    await tap(page, step);
  }
  await page.getByRole("dialog").waitFor({ state: "detached" });

  const { TOTAL } = orderOf("Jonas Voss").PAYMENT_INTENT;
  const earned = 400 + 200 + 83; // the tip; the zone's pay, and its pay for 2.07 miles
  await submitPin(page, "- Remove Driver", manager.PIN);
  const dollars = (cents: number) => `$${(cents / 100).toFixed(2)}`;
  await see(page, `Also collect ${dollars(TOTAL)} paid at the door: ${dollars(TOTAL + 2000 - earned)} in all.`);
  await tap(page, `Pay Back ${dollars(2000 - earned)}`);
  await page.getByLabel("Enter Manager Pin").fill(manager.PIN);
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  expect(inDrawer()).toBe(TOTAL - earned);
  expect(orderOf("Jonas Voss").PAYMENT_INTENT.AMOUNT_PAYED).toBe(TOTAL);
  expect(errors).toEqual([]);
  await close();
});

test("the map has its tiles under the right marker, and leads to the tickets", async () => {
  const { page, errors, close } = await openApp({ demo });
  await openScreen(page, "Delivery");
  const home = await placeOf(mapOf(page).getByRole("button", { name: exampleLocation.NAME }));
  const foot = { x: home.x + home.width / 2, y: home.y + home.height };
  const tiles = await mapOf(page).locator("img").all();
  const boxes = await Promise.all(tiles.map(async (tile) => ({ tile, ...(await placeOf(tile)) })));
  const under = boxes.find(
    ({ x, y, width }) => foot.x >= x && foot.x < x + width && foot.y >= y && foot.y < y + width,
  )!;
  await under.tile.waitFor(); // only a picture that can be drawn shows
  const [zoom, column, row] = (await under.tile.getAttribute("src"))!.match(/\d+/g)!.slice(-3).map(Number);
  const share = (tile: number, within: number) => (tile + within / under.width) / 2 ** zoom!;
  const latitude = (Math.atan(Math.sinh(Math.PI * (1 - 2 * share(row!, foot.y - under.y)))) * 180) / Math.PI;
  expect(latitude).toBeCloseTo(Number(exampleLocation.LATITUDE), 2);
  expect(share(column!, foot.x - under.x) * 360 - 180).toBeCloseTo(Number(exampleLocation.LONGITUDE), 2);

  // Turned just before it closes, the map has nothing more to tell.
  await page.setViewportSize({ width: 1024, height: 768 });
  await tap(page, "Delivery Settings");
  await tap(page, /^Back$/);
  await tap(page, "Delivery Settings");
  await tap(page, /Hugo Rana.* (am|pm)/s); // its ticket takes the place of the settings
  await see(page, "Order Info");
  await tap(page, /^Back$/);

  await mapOf(page).getByRole("button", { name: "Hugo Rana" }).click();
  await tap(page, "Click to view tickets");
  await page.getByRole("dialog").getByRole("button", { name: "Ida Stone" }).click();
  await see(page, "Avocado Toast");
  await tap(page, /^Back$/);
  const cancelled = mapOf(page).getByRole("button", { name: "Gwen Lowe" });
  await cancelled.waitFor();
  change({ ...orderOf("Gwen Lowe"), DATE_VOIDED: Date.now() });
  await cancelled.waitFor({ state: "detached" });
  expect(errors).toEqual([]);
  await close();
});

test("a zone is created and drawn without tiles, and mobile ordering is paused", async () => {
  const { page, context, errors, close } = await openApp({ demo });
  await context.route("**/maps/tiles/**", (route) => route.abort());
  await openSettings(page, "Delivery Options");
  await tap(page, "Add Delivery Zone");
  await tap(page, /^Create$/);
  await see(page, "Zone name is required");
  await page.getByLabel("Zone name").fill("Gull Point");
  for (const amount of ["15", "3.5", "0", "0", "2"]) {
    await page.keyboard.press("Enter");
    await page.keyboard.type(amount);
  }
  await page.getByRole("button", { name: "Create", exact: true }).dblclick();
  await tap(page, "Edit Points of Gull Point");
  for (const [x, y] of [
    [120, 40],
    [260, 40],
  ] as const)
    await mapOf(page).click({ position: { x, y } });
  await tap(page, /^Save$/);
  await see(page, "Tap at least three corners of Gull Point on the map.");
  await tap(page, /^Continue$/);
  await mapOf(page).click({ position: { x: 200, y: 160 } });
  await tap(page, /^Save$/);
  await until(() => demo.office.deliveryZones.list().at(-1)!.POINTS.length === 3);
  expect(demo.office.deliveryZones.list().slice(2)).toMatchObject([{ NAME: "Gull Point", DELIVERY_FEE: 350 }]);

  await openPage(page, "Mobile Ordering");
  await page.getByRole("switch", { name: "Disable Mobile Ordering" }).click();
  await page.getByLabel("Disabled Message").fill("Back at two");
  await page.keyboard.press("Enter");
  await until(() => demo.office.settings.get(exampleLocation.ID)!.SETTINGS.MOBILE_ORDERS_DISABLED_MESSAGE);
  await openScreen(page, "Tickets");
  await see(page, "Mobile Off");
  expect(errors).toEqual([]);
  await close();
});
