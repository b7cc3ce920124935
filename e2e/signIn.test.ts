/*
 * Drives the app in a browser through sign-in, the set-up of a device, sign-out and a change of
 * location, against a demo server that can garble, hold back or lose its answers. Each test opens
 * an app of its own, takes its helpers from actions, and ends by expecting no collected errors. A
 * fault has to be added before the tap that sends the request, and the text that appears tells
 * when the next step may begin.
 */
import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { exampleSecondLocation } from "../demo/seed/accounts";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { openSettings } from "./settingsSteps";
import { signIn, typeInto, typePin } from "./signIn";
import { watchRequests } from "./steps";

const actions = (page: Page) => ({
  // The last match is taken because a dialog can bring a second button of the same name. With a
  // pattern, exact has no effect.
  tap: (name: string | RegExp) => page.getByRole("button", { name, exact: true }).last().click(),
  see: (text: string) => page.getByText(text).last().waitFor(),
  async sendCodeTo(phone: string) {
    await page.getByLabel("Phone number").fill(phone);
    await page.keyboard.press("Enter");
  },
});

test("whoever can't sign in is told why, and can try again", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false });
  const { tap, see, sendCodeTo } = actions(page);
  // lastCode is read when typeInto calls the function, after the code field has the focus. Read
  // sooner, it could still be the code before.
  const typeCode = () => typeInto(page, "Code", () => demo.lastCode()!);
  await tap("Login");

  await sendCodeTo("41555");
  await see("Please input a valid phone number.");
  // Without a count the fault lasts until the returned function is called. Were it not lifted, the
  // next number would meet the same garbled answer instead of its own refusal.
  const lineIsDown = demo.faults.add({ kind: "garble", path: "login/initiate" });
  await sendCodeTo(demo.phone.slice(1));
  await see("We could not contact this phone. Try again later.");
  lineIsDown();
  await sendCodeTo("4155550136");
  await see("Phone number unsubscribed from text messages.");
  await tap("OK");

  await sendCodeTo("4155550135"); // an account without locations
  await typeCode();
  await see("You don't have permission to access this app");
  demo.faults.add({ kind: "garble", path: "login/initiate/email", count: 1 });
  await tap("Didn't receive token? Send via email.");
  await see("Email Sent!");
  await tap("OK");
  await see("We could not send the email. Try again later.");

  await typeInto(page, "Code", () => "000000"); // refused: back to the phone, for a new code
  await see("That code was not accepted. Please send a new one.");
  await page.getByLabel("Phone number").fill(demo.phone.slice(1));
  await tap("Send code");
  await typeCode();
  await see("Which location is this?");
  expect(errors).toEqual([]);
  await close();
});

test("an answer that comes after the user has gone back changes nothing", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false });
  const { tap, see, sendCodeTo } = actions(page);
  const phone = demo.phone.slice(1);
  // Holds back the next answer from this path and returns the step that lets it through. That step
  // listens for the response before releasing it, since a quick answer could otherwise pass
  // unnoticed, and ends once the body has arrived too. With count 1, a repeated request to the
  // same path isn't held.
  const hold = (path: string) => {
    const release = demo.faults.add({ kind: "hold", path, count: 1 });
    return async () => {
      const answer = page.waitForResponse(`**/api/${path}`);
      release();
      await (await answer).finished();
    };
  };
  await tap("Login");
  let answer = hold("login/initiate");
  await sendCodeTo(phone);
  await tap("Back");
  await answer();

  await tap("Login");
  await sendCodeTo(phone);
  answer = hold("login/complete");
  await typeInto(page, "Code", () => "000000");
  await tap("Back");
  await answer();

  await sendCodeTo(phone);
  await typeInto(page, "Code", () => demo.lastCode()!);
  await tap("Continue");
  await tap("New Device");
  await page.getByLabel("Device Name").fill("Terrace");
  const allAnswered = watchRequests(page);
  answer = hold("partner/cache*");
  // Back must come after this request is under way. If it came sooner, the one hold could be left
  // for the second set-up, which would then hang.
  const isAsked = page.waitForRequest("**/api/partner/cache*");
  await tap("Continue");
  await isAsked;
  await tap("Back");
  await answer();
  await allAnswered(); // while the rest is still loading, the same choice would be wanted again
  await tap("New Device");
  await page.getByLabel("Device Name").fill("Window");
  await tap("Continue");
  await typePin(page);
  await see("Window");
  expect(errors).toEqual([]);
  await close();
});

test("a set-up that fails half way goes on where it stopped", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false });
  const { tap, see, sendCodeTo } = actions(page);
  const devices = () => demo.office.devices.list().length;
  const before = devices();
  await tap("Login");
  await sendCodeTo(demo.phone.slice(1));
  await typeInto(page, "Code", () => demo.lastCode()!);
  await tap("Continue");

  demo.faults.add({ kind: "garble", path: "partner/devices/*", count: 1 });
  await tap("Existing Device");
  await see("Setup Failed");
  await tap("OK");
  await tap("Existing Device");
  await see("Choose an existing device name to setup this tablet.");
  await tap("Continue");
  await see(`Is ${demo.office.devices.list()[0]!.NAME} out of use?`);
  await tap("No");
  await tap("Back");

  await tap("New Device");
  await tap("Continue");
  await see("Please enter a name for this device");
  await page.getByLabel("Device Name").fill("Terrace");
  // The set-up reaches the server but its answer is lost, so the device exists while the app sees
  // a failure.
  demo.faults.add({ kind: "lose", path: "partner/setup", count: 1 });
  demo.faults.add({ kind: "garble", path: "partner/devices/*", skip: 1, count: 1 }); // nor is it known yet
  await tap("Continue");
  await see("Setup Failed");
  await tap("OK");
  demo.faults.add({ kind: "garble", path: "partner/cache*", count: 1 });
  await tap("Continue");
  await see("Setup Failed");
  await tap("OK");
  await tap("Continue");
  await see("Enter Employee Pin");
  // Continue was tapped three times with a valid name: the first answer was lost, the second try
  // stopped at the garbled cache, the third went through. One device more than before means that
  // the later tries took up the one already made.
  expect(devices()).toBe(before + 1);

  await page.keyboard.press("Escape"); // no way around the lock
  await page.mouse.click(10, 10);
  await typeInto(page, "Employee pin", () => "9999");
  await see("Could not find an employee with that pin.");
  // The PIN is typed without clearing the field, so this passes only if the refused 9999 is gone
  // from it.
  await typePin(page, exampleEmployees.barista.PIN);
  await see("Theo O.");
  expect(errors).toEqual([]);
  await close();
});

test("a sign-out says what is unsent, leaves nobody signed in, and gives the sales back later", async () => {
  const { page, context, demo, errors, close } = await openApp();
  const { tap, see } = actions(page);
  await context.setOffline(true);
  demo.dropSockets();
  await see("You are offline");
  await tap("Espresso");
  await tap(/^Charge/);
  await see("Offline Mode Warning");
  await tap("Confirm");
  await tap("To Go");
  await tap("Cash");
  await tap("Exact Amount");
  await tap("New Order");

  await tap("Menu");
  await tap("Settings");
  await tap("Log out");
  await see("1 sale has not been sent yet.");
  await tap("Yes");
  await page.getByRole("button", { name: "Login" }).waitFor();
  // The connection returns after the sign-out is complete. Earlier, the sale could be sent and
  // nothing would be left to give back.
  await context.setOffline(false);
  await page.reload();
  await signIn(page, demo);
  await see("tap to view (1)");
  expect(errors).toEqual([]);
  await close();
});

test("a register that moves to another location takes nothing of the former one along", async () => {
  const { page, demo, errors, close } = await openApp();
  const { tap, see } = actions(page);
  await tap("Espresso");
  await openSettings(page, "Advanced Settings");
  await tap("Crash App");
  await tap("Location");
  await page.getByRole("option", { name: exampleSecondLocation.NAME }).click();
  await tap("Continue");
  await tap("New Device");
  await page.getByLabel("Device Name").fill("Terrace");
  demo.faults.add({ kind: "garble", path: "partner/cache*", count: 1 });
  await tap("Continue");
  await see("Setup Failed");
  await tap("OK");
  await page.getByText("Internet Status:").waitFor({ state: "detached" }); // no register waits behind the set-up
  await until(() => demo.connectedSockets() === 0);

  await tap("Continue");
  await typePin(page);
  await see("Terrace");
  // Matches an amount that starts with 1 to 9, such as Charge $3.50, but not Charge $0.00, so it
  // waits until the espresso from the former location has left the cart.
  await page.getByRole("button", { name: /^Charge \$[1-9]/ }).waitFor({ state: "detached" });
  expect(errors).toEqual([]);
  await close();
});
