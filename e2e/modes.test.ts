import type { Page } from "playwright-core";
import { openApp } from "./harness";
import { openSettings } from "./settingsSteps";
import { typePin } from "./signIn";
import { choose, openScreen, see, tap, turn } from "./steps";

async function typeExitPin(page: Page, pin: string) {
  await page.getByRole("button", { name: "Exit" }).click();
  await page.getByRole("textbox").fill(pin);
  await page.getByRole("button", { name: "Submit" }).click();
}

test("a self-order stand starts as one until staff leave it with their PIN, or the back office removes it", async () => {
  const { page, demo, errors, close } = await openApp();
  await openSettings(page, "Kiosk");
  await page.getByLabel("Kiosk Exit Pin").fill("47x11"); // and no submit key
  await tap(page, "Enter Kiosk Mode");
  await typeExitPin(page, "1111");
  await page.getByText("Pin is invalid").waitFor();
  await page.getByRole("textbox").fill("4711");
  await page.getByRole("button", { name: "Submit" }).click();
  await typePin(page);

  demo.faults.add({ kind: "refuse", path: "kiosk", error: "DEVICE_INVALID" });
  await openSettings(page, "Kiosk");
  await tap(page, "Enter Kiosk Mode");
  await page.getByRole("button", { name: "Login" }).waitFor();
  await page.reload();
  await page.getByRole("button", { name: "Login" }).waitFor();
  expect(errors).toEqual([]);
  await close();
});

test("a customer display shows what its register is about to charge", async () => {
  const { page, demo, errors, close } = await openApp();
  const register = demo.office.devices.list().at(-1)!;
  demo.office.devices.put({ ...register, NAME: "Window" });
  await openSettings(page, "Front Facing Displays");
  await turn(page, "Host Device");

  const { page: display, close: closeDisplay } = await openApp({ demo });
  await openSettings(display, "Front Facing Displays");
  await tap(display, "Make Display");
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
