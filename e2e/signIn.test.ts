import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { openApp } from "./harness";

const actions = (page: Page) => ({
  tap: (name: string) => page.getByRole("button", { name, exact: true }).last().click(),
  see: (text: string) => page.getByText(text).last().waitFor(),
  async sendCodeTo(phone: string) {
    await page.getByLabel("Phone number").fill(phone);
    await page.keyboard.press("Enter");
  },
  async typeCode(code: string) {
    await page.getByLabel("Code", { exact: true }).waitFor();
    await page.keyboard.type(code);
  },
});

test("whoever can't sign in is told why, and can try again", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false });
  const { tap, see, sendCodeTo, typeCode } = actions(page);
  await tap("Login");

  await sendCodeTo("41555");
  await see("Please input a valid phone number.");
  const lineIsDown = demo.faults.add({ kind: "garble", path: "login/initiate" });
  await sendCodeTo(demo.phone.slice(1));
  await see("We could not contact this phone. Try again later.");
  lineIsDown();
  await sendCodeTo("4155550136");
  await see("Phone number unsubscribed from text messages.");
  await tap("OK");

  await sendCodeTo("4155550135"); // an account without locations
  await typeCode(demo.lastCode()!);
  await see("You don't have permission to access this app");
  demo.faults.add({ kind: "garble", path: "login/initiate/email", count: 1 });
  await tap("Didn't receive token? Send via email.");
  await see("Email Sent!");
  await tap("OK");
  await see("We could not send the email. Try again later.");

  await page.keyboard.type("000000"); // refused: back to the phone, for a new code
  await page.getByLabel("Phone number").fill(demo.phone.slice(1));
  await tap("Send code");
  await typeCode(demo.lastCode()!);
  await see("Which location is this?");
  expect(errors).toEqual([]);
  await close();
});

test("a set-up that fails half way goes on where it stopped", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false });
  const { tap, see, sendCodeTo, typeCode } = actions(page);
  const devices = () => demo.office.devices.list().length;
  const before = devices();
  await tap("Login");
  await sendCodeTo(demo.phone.slice(1));
  await typeCode(demo.lastCode()!);
  await tap("Continue");

  demo.faults.add({ kind: "garble", path: "partner/devices/*", count: 1 });
  await tap("Existing Device");
  await see("Setup Failed");
  await tap("OK");
  await tap("Existing Device");
  await see("Choose an existing device name to setup this tablet.");
  await tap("Back");

  await tap("New Device");
  await page.getByLabel("Device Name").fill("Terrace");
  demo.faults.add({ kind: "garble", path: "partner/cache*", count: 1 });
  await tap("Continue");
  await see("Setup Failed");
  await tap("OK");
  await tap("Continue");
  await see("Enter Employee Pin");
  expect(devices()).toBe(before + 1);

  await page.keyboard.press("Escape"); // no way around the lock
  await page.keyboard.type("9999");
  await see("Could not find an employee with that pin.");
  await page.keyboard.type(exampleEmployees.barista.PIN);
  await see("Theo O.");
  expect(errors).toEqual([]);
  await close();
});

test("signing out leaves nothing behind, and says what is unsent", async () => {
  const { page, demo, errors, close } = await openApp();
  const { tap, see } = actions(page);
  await tap("Menu");
  await tap("Settings");
  await tap("Log out");
  await see("Are you sure you want to log out?");
  await tap("Yes");
  await see("The only software needed to run your restaurant");
  expect(demo.connectedSockets()).toBe(0);
  await page.reload();
  await page.getByRole("button", { name: "Login" }).waitFor();
  expect(errors).toEqual([]);
  await close();
});
