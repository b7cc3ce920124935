/*
 * Pairs two registers, one as host and one as its customer display, and checks that a sale started
 * on the first appears on the second.
 */
import { openApp } from "./harness";
import { openSettings } from "./settingsSteps";
import { choose, openScreen, see, tap, turn } from "./steps";

test("a customer display shows what its register is about to charge", async () => {
  const { page, demo, errors, close } = await openApp();
  // The last device is the first register only as long as the second has not been opened. It is
  // renamed so that the two can be told apart in the host list.
  const register = demo.office.devices.list().at(-1)!;
  demo.office.devices.put({ ...register, NAME: "Window" });
  await openSettings(page, "Front Facing Displays");
  await turn(page, "Host Device");

  const { page: display, close: closeDisplay } = await openApp({ demo });
  await openSettings(display, "Front Facing Displays");
  await tap(display, "Make Display");
  // "Journey Register" is the display's own name, so this first choice has to be refused. "Window"
  // is the other register.
  await choose(display, "Host Device", "Journey Register");
  await tap(display, "Save");
  await tap(display, "Edit display of Journey Register");
  await see(display, "Cannot Enter Front Facing Mode if Host Device is this Device");
  await choose(display, "Host Device", "Window");
  await tap(display, "Enter into Front Facing Mode");
  await display.getByText("Connecting to Point of Sale").waitFor();

  await openScreen(page, "Register");
  await page.getByText("Espresso", { exact: true }).first().click();
  await display.getByText("TOTAL AMOUNT").waitFor();
  expect(errors).toEqual([]);
  await closeDisplay();
  await close();
});
