import type { Page } from "playwright-core";
import { exampleDevices, exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { seedStaffHistory } from "../demo/seed/staffHistory";
import { type Demo, startDemo } from "../demo/server";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { allClosed, choosePhoto, dialog, dismissAlert, givePin, openScreen, placeOf, press, see, tap } from "./steps";

const { manager } = exampleEmployees;
const latte = exampleLine(exampleProducts.latte);

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
  seedStaffHistory(demo.office);
});
afterEach(() => demo.close());

/** A latte, paid with a twenty. */
function sellForCash(register: { ID: number }) {
  const SOURCES = [{ TYPE: "CASH", AMOUNT: latte.TOTAL, AMOUNT_TIP: 0, CONTENT: 2000, ITEMS: [] }];
  const sale = { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS: [latte], DISCOUNTS: [], SOURCES };
  return demo.ask("POST", "tickets", sale, demo.signedIn(register));
}

async function submit(page: Page, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields)) await dialog(page).getByLabel(label, { exact: true }).fill(text);
  await press(page, "Submit");
}

const seeFigure = (page: Page, label: string, amount: string) =>
  page
    .getByText(label, { exact: true })
    .locator("..")
    .getByText(amount, { exact: true })
    .filter({ visible: true })
    .first()
    .waitFor();

test("a drawer is counted in, fed by two registers, closed, verified and printed: all agree to the cent", async () => {
  const [{ ID }] = (await demo.ask("GET", "cashboxManagement/active/all")).data;
  await demo.ask("PATCH", `cashbox/v2/${ID}`, { AMOUNT: 20_000, CASH_REMAINING: 0 });
  const { page, errors, close } = await openApp({ demo, viewport: { width: 1024, height: 768 } });
  await openScreen(page, "Cash");
  await tap(page, "New Drawer");
  await tap(page, "Till Modal");
  await page.getByLabel("$20", { exact: true }).fill("5");
  await page.getByRole("tab", { name: "Coins" }).click();
  await page.getByLabel("$0.25").fill("6");
  await tap(page, "Save");
  await submit(page, {});
  await seeFigure(page, "Starting Cash", "$101.50");
  const top = async (text: string) => (await placeOf(page.getByText(text, { exact: true }).first())).y;
  await allClosed(page);
  await until(async () => (await top("Open")) > (await top("Drawers")) + 40); // its row is in sight

  // The reply is lost: the dialog says so and stays, and the card behind it shows what was booked.
  await tap(page, "Pay in");
  demo.faults.add({ kind: "lose", method: "POST", path: "cashbox/v2/*", count: 1 });
  await submit(page, { "Enter Amount": "5.00" });
  await dismissAlert(page, "may have been recorded");
  await seeFigure(page, "Paid In/Out", "$5.00");
  await page.keyboard.press("Escape");
  await tap(page, "Pay out");
  await tap(page, "Take Photo");
  await choosePhoto(page);
  await see(page, "Photo Taken");
  await dialog(page).getByLabel("Enter Amount").fill("12.00");
  await dialog(page).getByLabel("Optional Notes").fill("Lemons");
  await dialog(page).getByRole("button", { name: "Submit" }).dblclick();
  await seeFigure(page, "Paid In/Out", "-$7.00");
  await allClosed(page);

  await tap(page, "Close drawer");
  for (const register of [exampleDevices.front, exampleDevices.bar]) await sellForCash(register);
  const expected = 10_150 - 700 + 2 * latte.TOTAL;
  const counted = ((expected - 1100) / 100).toFixed(2);
  await submit(page, { "Enter Amount in Drawer": counted, "Cash Remaining in Drawer (Drawer Reset)": "50.00" });
  await dismissAlert(page, "please enter a valid manager PIN");
  await submit(page, { "Employee PIN": manager.PIN });
  await see(page, "-$11.00"); // its row
  await seeFigure(page, "Deposit Amount", `$${((expected - 1100 - 5000) / 100).toFixed(2)}`);
  await allClosed(page);
  await tap(page, "Verify Amount");
  await submit(page, {});
  await seeFigure(page, "Verified Difference", "$0.00");
  await allClosed(page);
  await tap(page, "Print Report");
  const paper = () => demo.printers.flatMap(({ slips }) => slips).find(({ TEXT }) => TEXT.includes("Lemons"))?.TEXT;
  await until(paper);
  for (const amount of [counted, (expected / 100).toFixed(2), "101.50"]) expect(paper()).toContain(amount);
  const drawer = demo.office.drawers.list().at(-1)!;
  expect(drawer).toMatchObject({ AMOUNT_EXPECTED: expected, AMOUNT_VERIFIED: expected - 1100 });
  expect(demo.office.pictures.get(drawer.PAYINS[1]!.PICTURE!)?.CONTENT).toMatch(/^\/9j\//); // a JPEG

  await page.getByRole("tab", { name: "Tip Buckets" }).click();
  await tap(page, "Tip Bucket Payin");
  await submit(page, { "Enter Amount": "8.00", "Enter Employee Pin": manager.PIN });
  await dismissAlert(page, "Tip Bucket Confirmed");
  await tap(page, /\$8\.00/);
  await press(page, "Edit");
  demo.faults.add({ kind: "refuse", path: "tips/bucket/update/*" });
  await dialog(page).getByLabel("Amount").fill("15");
  await tap(page, "Save Amount");
  await dismissAlert(page, "changing this tip bucket");
  await seeFigure(page, "Amount", "$8.00");
  expect(errors).toEqual([]);
  await close();
});

test("a store bank goes through its five stages, and waits for the closing checklist", async () => {
  const { settings } = demo.office;
  const { ID, SETTINGS } = settings.get(exampleLocation.ID)!;
  settings.put({ ID, SETTINGS: { ...SETTINGS, ENABLE_STORE_BANKS: "1" } });
  const { page, errors, close } = await openApp({ demo });
  await openScreen(page, "Banks");
  await tap(page, "New Bank");
  await tap(page, "Select Template");
  await page.getByRole("radio", { name: "Both Registers" }).click();
  await tap(page, "Create Bank");
  await see(page, "To Open");
  for (const register of ["Front", "Bar"]) {
    await press(page, `Open ${register} Register`);
    await submit(page, {});
    await allClosed(page);
  }
  await see(page, "Open");
  await see(page, "Cannot Close");
  await sellForCash(exampleDevices.bar);
  await tap(page, "Pay Out");
  await submit(page, { "Enter Amount": "1.00" });
  await allClosed(page);
  await press(page, "Bar Register");
  await seeFigure(page, "Cash Sales", `$${(latte.TOTAL / 100).toFixed(2)}`);
  await press(page, "Back");

  await tap(page, "Complete Closing the Café");
  await tap(page, /^Closing the Café/);
  for (const task of ["Backflush the espresso machine", "Lock the back door"]) {
    await page.getByRole("checkbox", { name: task }).click();
    await givePin(page, "Enter employee pin", manager.PIN);
    await page.getByRole("checkbox", { name: task, checked: true }).waitFor();
  }
  await tap(page, "Complete Checklist");
  await tap(page, "Yes");
  await page.getByRole("img", { name: "Done" }).first().waitFor();

  await openScreen(page, "Banks");
  await tap(page, "Close Bank");
  await dialog(page).getByRole("button", { name: "Close Bank" }).click();
  await see(page, "To Close");
  for (const [register, cents] of [
    ["Front", 20_000],
    ["Bar", 20_000 + latte.TOTAL],
  ] as const) {
    await press(page, `Close ${register} Register`);
    await submit(page, {
      "Enter Amount in Drawer": String(cents),
      "Cash Remaining in Drawer (Drawer Reset)": "200.00",
    });
    await allClosed(page);
  }
  await see(page, "Deposit Needed");
  await tap(page, "Enter Deposit");
  await submit(page, { "Enter Deposit Amount": String(latte.TOTAL - 100 - 25) });
  await see(page, "Closed - -$0.25");
  await seeFigure(page, "Deposit Differential", "-$0.25");
  await allClosed(page);
  await tap(page, /^Closing Amount/);
  await tap(page, "Figures of Bar");
  await page.mouse.wheel(0, 900);
  expect(errors).toEqual([]);
  await close();
});
