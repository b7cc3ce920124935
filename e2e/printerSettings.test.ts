/*
 * Drives the printer screens in a browser, and judges the outcome by what the demo's printers have
 * received and by the texts of the pictures that a page has drawn. Each test opens the app, sets
 * up a printer through its dialogs, makes a sale, and compares the slips with the filters and
 * options chosen before. The printers list their newest slip first, so index 0 is the latest.
 * Watching the pictures has to begin before the print in question, and lasts only as long as that
 * page stays loaded.
 */
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { inkOf, pictureOn } from "../tests/paper";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { sell } from "./paySteps";
import { save, watchPictures } from "./printerSteps";
import { openPage, openSettings } from "./settingsSteps";
import { choose, dismissAlert, enter, newestDevice, openScreen, restart, see, tap, turn } from "./steps";

const { latte, cookie, cappuccino } = exampleProducts;

test("a template prints on a printer that another device hosts, and its drawer opens from here", async () => {
  const host = await openApp();
  const { demo } = host;
  // This has to come before the second app opens: from then on the newest device is no longer the
  // host.
  demo.office.devices.put({ ...newestDevice(demo), NAME: "Patio Tablet" });
  const { page, errors, close } = await openApp({ demo });
  const patio = demo.printers[3]!;
  const pictured = await watchPictures(host.page);
  await openSettings(host.page, "Printer Settings");
  await openSettings(page, "Printer Settings");
  await see(page, "Cup Slip - MAKE");
  await see(page, "$7.72"); // the sample's subtotal

  await page.getByRole("button", { name: "Add Printer" }).first().click();
  await tap(page, "Save");
  await see(page, "IP Address is required");
  await page.getByLabel("Printer Name", { exact: true }).fill("Patio");
  await page.getByLabel("IP Address").fill(patio.address);
  await page.getByRole("radio", { name: "Patio Tablet" }).click();
  // Just one request is refused, so the first Save ends in "Not Saved" and the next one goes
  // through with what was typed.
  demo.faults.add({ kind: "refuse", path: "receipts/printers", count: 1 });
  await tap(page, "Save");
  await see(page, "Not Saved");
  await tap(page, "Continue");
  // Two quick presses must still make a single printer, which the length of the office's list
  // shows below.
  await page.getByRole("button", { name: "Save" }).dblclick();
  await see(host.page, patio.address);

  await tap(page, "Add Device");
  await page.getByRole("radio", { name: "Café Receipt" }).click();
  await page.getByRole("radio", { name: "Patio" }).click();
  await tap(page, /^Setup Toggles/);
  await tap(page, "Categories");
  await page.getByPlaceholder("Search").last().fill("coff");
  await page.getByRole("checkbox", { name: "Coffee", exact: true }).click();
  await page.keyboard.press("Escape");
  await save(page, "Filter Options");
  await save(page, "Device Printer Setup");
  await tap(page, "Add Drawer");
  await save(page, "Printer Drawer Setup");
  await host.page.getByRole("button", { name: "Edit Patio, Journey Register" }).waitFor();
  expect(demo.office.receiptPrinters.list()).toHaveLength(1);

  await openScreen(page, "Register");
  await page.getByText(latte.NAME, { exact: true }).first().click();
  await tap(page, /^Add \$/);
  await page.getByText("Bakery", { exact: true }).first().click();
  await page.getByText(cookie.NAME, { exact: true }).first().click();
  for (const button of [/^Charge \$/, "To Go", "Cash", "$20.00"]) await tap(page, button);
  // Counts only what was cut off, so that a slip which merely opens the drawer can't pass for a
  // receipt.
  const papers = () => patio.slips.filter(({ CUT }) => CUT);
  await until(() => papers().length === 1 && patio.slips.some(({ DRAWER }) => DRAWER));
  await tap(page, "Print");
  await until(() => papers().length === 2);
  // The pictures are read from the host's page although the sale was made on the other one, as the
  // host does the drawing. With the filter on Coffee the latte is there and the cookie is not, and
  // the reprint has the same texts.
  const [first, second] = await pictured();
  expect([first?.includes(latte.NAME), first?.includes(cookie.NAME), second]).toEqual([true, false, first]);
  const picture = pictureOn(papers()[0]!);
  // A height of 170 keeps the top of the paper only, so the ink measured is the logo's and not
  // that of the lines below. The 57 stands for edges that add up to 565 at least and less than
  // 575: a centre between 282.5 and 287.5, next to the middle (288) of a picture 576 wide.
  const logo = inkOf({ ...picture, height: 170 });
  expect([picture.width, Math.round((logo.left + logo.right) / 10), logo.bottom - logo.top > 120]).toEqual([
    576,
    57,
    true,
  ]);
  expect([...errors, ...host.errors]).toEqual([]);
  await close();
  await host.close();
});

test("a legacy printer is added, and the next kitchen ticket follows its filters; a PIN guards the page", async () => {
  const { page, demo, errors, close } = await openApp();
  const patio = demo.printers[3]!;
  const [first] = demo.office.printers.list();
  // Changed at the office while the app is already running, so the page can't pass with a name it
  // read at its start.
  demo.office.printers.put({ ...first!, NAME: "Renamed elsewhere" });
  await openSettings(page, "Printer Settings");
  await see(page, "Renamed elsewhere");
  await tap(page, "Add Printer");
  await page.getByLabel("Printer Label").fill("Patio");
  await page.getByLabel("Local IP Address").fill(patio.address);
  await choose(page, "Host Device", "Journey Register");
  await save(page, "New Printer", "Add");
  await until(() => patio.slips[0]?.TEXT.includes("Printer Setup"));

  await tap(page, /^Edit Patio/);
  await turn(page, "Print When Order is Placed");
  await turn(page, "Default Print Make Tickets");
  // Bakery is chosen only to be removed again. Coffee remains, which is why the slip of the sale
  // below has the latte and no cookie.
  await choose(page, "Select Category(s)", "Bakery");
  await choose(page, "Select Category(s)", "Coffee");
  await tap(page, "Remove Bakery");
  await save(page, "Printer Instance Settings");
  await tap(page, "Global Printer Settings");
  await turn(page, "Make receipts ignore modifier name");
  // Without a count, this fault holds until mend() takes it back. The first Save therefore reaches
  // only some printers and has to say so, and the second can finish the job.
  const mend = demo.faults.add({ kind: "unreachable", path: "partner/printers/12" });
  await tap(page, "Save");
  await see(page, /saved on 1 of 8 printers, and not on Kitchen/);
  await tap(page, "Continue");
  mend();
  await save(page, "Global Printer Settings");
  await see(page, /^Please restart Front Register, Bar Register, Kitchen Screen\./);
  await tap(page, "Continue");
  await sell(demo, newestDevice(demo), [exampleLine(latte), exampleLine(cookie)]);
  // The first slip was the one from the setup, so the kitchen ticket is the second.
  await until(() => patio.slips.length === 2);
  expect(patio.slips[0]!.TEXT).toContain(latte.NAME);
  expect(patio.slips[0]!.TEXT).not.toMatch(/Cookie|Size/);

  await enter(page, "Printer Screen Pin Protect", "0815");
  await dismissAlert(page, "Pin Saved");
  // The PIN is asked for on entering the page, so the test has to leave it first.
  await openPage(page, "Label Printers");
  await openPage(page, "Printer Settings");
  // As numbers 815 and 0815 would be equal. The PIN has to be compared as text, with its leading
  // zero.
  await enter(page, "Settings Pin", "815");
  await dismissAlert(page, "Pin Invalid");
  await openPage(page, "Printer Settings");
  await enter(page, "Settings Pin", "0815");
  await until(async () => (await page.getByLabel("Printer Screen Pin Protect").inputValue()) === "0815");
  expect(errors).toEqual([]);
  await close();
});

test("a label printer is found and set up; its labels come in order, also after it was off and the app restarted", async () => {
  const { page, demo, errors, close } = await openApp();
  const [cups, stock] = demo.labelPrinters;
  // One printer that refuses must not keep the other from being found and from printing its test.
  await stock!.setState("refusing");
  await openSettings(page, "Label Printers");
  await tap(page, "Add Label Printer");
  await tap(page, "Test Print");
  await until(() => cups!.slips[0]?.TEXT === "62 × 29 mm");
  await tap(page, `${cups!.address} - QL-820NWB`);
  await page.getByLabel("Name Printer").fill("Cups");
  await choose(page, "Select Device", "Journey Register");
  for (const option of ["Print Ticket For Each Product", "Auto Cut After Each Label", "Rotate label content"])
    await turn(page, option);
  await choose(page, "Select a label size", "Die Cut 29mm x 90mm");
  await tap(page, "Setup Printer");
  await tap(page, "Test Connection");
  await dismissAlert(page, "Printer is Online");

  await cups!.setState("refusing");
  // A quantity of 2 gives two labels, each marked (x2), and the cappuccino gives one: hence "1 of
  // 3" to "3 of 3".
  const two = exampleLine(latte, { QUANTITY: 2, SELECTIONS: [] });
  const { TICKET_NUMBER } = await sell(demo, newestDevice(demo), [
    two,
    exampleLine(cappuccino, { NOTES: "Extra hot" }),
  ]);
  const notice = `Cups did not print the labels of #${TICKET_NUMBER}`;
  await see(page, notice);
  await restart(page);
  await cups!.setState("online");
  // Comes after the restart, because a newly loaded page has lost the patched serializer and its
  // list, and before the press that draws the labels.
  const pictured = await watchPictures(page);
  await tap(page, "Print again");
  await page.getByText(notice).waitFor({ state: "detached" });
  expect((await pictured()).map((text) => text.split("\n").slice(0, 3))).toEqual([
    ["Item (1 of 3)", `Ada (${TICKET_NUMBER})`, "(x2) Latte"],
    ["Item (2 of 3)", `Ada (${TICKET_NUMBER})`, "(x2) Latte"],
    ["Item (3 of 3)", `Ada (${TICKET_NUMBER})`, expect.stringContaining("Cappuccino - ")],
  ]);
  // Leaves out the oldest slip, the test print at 62 × 29 mm from before a size was chosen.
  // Exactly three have to remain, so a label printed twice would fail here too.
  expect(cups!.slips.slice(0, -1)).toMatchObject(Array(3).fill({ TEXT: "29 × 90 mm", CUT: true }));
  const ink = inkOf(pictureOn(cups!.slips[0]!));
  expect(ink.bottom - ink.top).toBeGreaterThan(ink.right - ink.left); // its lines run along the label
  expect(errors).toEqual([]);
  await close();
});
