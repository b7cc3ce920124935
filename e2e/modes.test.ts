import type { Page } from "playwright-core";
import { openApp } from "./harness";
import { typePin } from "./signIn";

/** Starts the tablet again with other credentials, as the settings that change its mode do. */
async function startAs(page: Page, changed: object) {
  await page.evaluate((credentials) => {
    const saved = JSON.parse(localStorage.getItem("credentials")!);
    localStorage.setItem("credentials", JSON.stringify({ ...saved, ...credentials }));
  }, changed);
  await page.reload();
}

async function typeExitPin(page: Page, pin: string) {
  await page.getByRole("button", { name: "Exit" }).click();
  await page.getByRole("textbox").fill(pin);
  await page.getByRole("button", { name: "Submit" }).click();
}

test("a self-order stand starts as one until staff leave it with their PIN, or the back office removes it", async () => {
  const { page, demo, errors, close } = await openApp();
  await startAs(page, { kiosk: true });
  await typeExitPin(page, "1111");
  await page.getByText("Pin is invalid").waitFor();
  await page.getByRole("textbox").fill("647315");
  await page.getByRole("button", { name: "Submit" }).click();
  await page.getByText("Enter Employee Pin").waitFor();

  demo.faults.add({ kind: "refuse", path: "kiosk", error: "DEVICE_INVALID" });
  await startAs(page, { kiosk: true });
  await page.getByRole("button", { name: "Login" }).waitFor();
  await page.reload();
  await page.getByRole("button", { name: "Login" }).waitFor();
  expect(errors).toEqual([]);
  await close();
});

test("a customer display shows what its register is about to charge", async () => {
  const { page, demo, errors, close } = await openApp();
  const register = demo.office.devices.list().at(-1)!;
  demo.office.db.change(() => {
    const { SETTINGS } = demo.office.deviceSettings.get(register.ID)!;
    demo.office.deviceSettings.put({ ID: register.ID, SETTINGS: { ...SETTINGS, IS_FRONT_FACING_HOST_DEVICE: "1" } });
    demo.office.displays.put({ ID: "display", SECRET_ID: "secret", DEVICE_ID: register.ID, ENABLED: true });
  });
  const { page: display, close: closeDisplay } = await openApp({ demo });
  await startAs(display, { display: "display", secret: "secret" });
  await display.getByText("Connecting to Point of Sale").waitFor();

  await page.reload();
  await typePin(page);
  await page.getByText("Espresso", { exact: true }).first().click();
  await display.getByText("TOTAL AMOUNT").waitFor();
  expect(errors).toEqual([]);
  await closeDisplay();
  await close();
});
