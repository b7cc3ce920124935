/*
 * Checks how the app starts, restarts and comes back to the front: without a connection, with much
 * to remember, after an ended sign-in, for an update, after a crash and beside a second tab. What
 * the browser has saved carries over a reload, so some tests first poll it through lengthOf before
 * they cut the connection or restart. Outages and updates are set on the demo server, and comeBack
 * makes the app take notice of them.
 */
import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { signIn, typeInto, typePin } from "./signIn";
import { dismissAlert, press, restart, see, tap, watchRequests } from "./steps";

/** As when the tablet is taken up again. */
const comeBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));

/** How many letters the page has saved under this name. */
const lengthOf = (name: string) => `new Promise((done) => {
  const opening = indexedDB.open("saved-${name}");
  opening.onsuccess = () => {
    const read = opening.result.transaction("texts").objectStore("texts").get(0);
    read.onsuccess = () => {
      opening.result.close();
      done(read.result?.length ?? 0);
    };
  };
})`;

test("a restart without a connection brings up the register behind its lock, and it connects by itself later", async () => {
  const { page, demo, errors, close } = await openApp();
  // until repeats while the length is 0. If the reload came before this was saved, the lock would
  // have nothing to check a PIN against while offline.
  await until(() => page.evaluate(lengthOf("management"))); // who may open the lock
  const outage = demo.faults.add({ kind: "unreachable", path: "*" });
  await page.reload();
  await page.getByText("Latte").first().waitFor();
  await page.getByText("Offline", { exact: true }).waitFor();
  await typePin(page);
  await tap(page, "Saved tickets");
  await see(page, /^You are offline. The saved tickets show/);
  await page.keyboard.press("Escape");
  await press(page, "Lock");
  const { PIN } = exampleEmployees.manager;
  // Half the PIN is typed before the connection returns and the rest at the end. The lock then
  // opens only if the first two digits have outlived the reconnecting.
  await typeInto(page, "Employee pin", () => PIN.slice(0, 2));
  outage();
  await comeBack(page);
  await page.getByText("Online", { exact: true }).waitFor();
  const allAnswered = watchRequests(page);
  // Listens before the sockets are cut, since the app asks for the tickets anew when it
  // reconnects.
  const isFollowed = page.waitForRequest(/\/api\/tickets$/);
  demo.dropSockets();
  await isFollowed;
  await allAnswered(); // the lock is asked for again, and keeps what is typed
  await typePin(page, PIN.slice(2));
  expect(errors).toEqual([]);
  await close();
});

test("a register that has 5000 texts to remember starts again", async () => {
  const { page, demo, errors, close } = await openApp({ signedIn: false });
  demo.office.db.change(() => {
    for (let ID = 10_000; ID < 15_000; ID++) {
      const text = { ID, PHONE: "12065550100", NAME: null, CONTENT: `Text ${ID}`, USER_TEXT: 1 } as const;
      demo.office.supportTexts.put({ ...text, DATE_CREATED: Date.now(), DATE_CLOSED: null });
    }
  });
  await signIn(page, demo);
  // 500,000 letters are 100 for each of the 5000 texts, so the restart comes once the bulk of them
  // is saved and has to be read back.
  await until(async () => (await page.evaluate<number>(lengthOf("shop"))) > 500_000);
  await restart(page);
  expect(errors).toEqual([]);
  await close();
});

test("an ended sign-in locks nobody out, and leads to the landing page at the next start", async () => {
  const { page, demo, close } = await openApp();
  demo.expireSessions();
  await page.getByText("Cashier:").click();
  await page.getByRole("button", { name: "Lock Device" }).click();
  await typePin(page);
  await page.reload();
  await page.getByRole("button", { name: "Login" }).waitFor();
  await close();
});

test("a mandatory update blocks the register and installs once it has arrived", async () => {
  const { page, demo, close } = await openApp();
  // A locator searches anew at each use, so this one serves for both offers and after the app has
  // started again.
  const offer = page.getByRole("button", { name: "Tavero Update" });
  demo.updates.offer({ mandatory: false, download: "failing" });
  await comeBack(page);
  await offer.click();
  await dismissAlert(page, "Update Not Installed");
  await page.getByRole("button", { name: "Dismiss update" }).click();
  await offer.waitFor({ state: "detached" });

  demo.updates.offer({ mandatory: true });
  await comeBack(page);
  await page.getByText("Tavero Update Required - Click to Install").waitFor();
  const isCovered = await page
    .getByRole("button", { name: "Menu" })
    .first()
    .evaluate((button) => {
      // Asks what lies on top 9 pixels inside the button's corner. If that is neither the button
      // nor something within it, a tap there would not reach the menu.
      const { x, y } = button.getBoundingClientRect();
      return !button.contains(document.elementFromPoint(x + 9, y + 9));
    });
  expect(isCovered).toBe(true);
  await offer.click();
  await page.getByText("Enter Employee Pin").waitFor(); // started anew
  await offer.waitFor({ state: "detached" });
  await close();
});

test("a screen that can't be drawn gives way to an apology, and a reload brings the register back", async () => {
  const { page, close } = await openApp();
  await page.route("**/employees/device/pin", (route) =>
    route.fulfill({ json: { success: true, data: { ID: 1, FULL_NAME: null } } }),
  );
  await page.reload();
  await page.getByText("Online", { exact: true }).waitFor();
  // typePin would wait in vain for the register to show its employee, so the PIN is just typed.
  await typeInto(page, "Employee pin", () => "1234");
  await page.getByText("Oops, looks like something went wrong!").waitFor();
  await page.getByLabel("Description").fill("I was selling a latte");
  await page.unrouteAll();
  await page.getByRole("button", { name: "Reload" }).click();
  await page.getByText("Enter Employee Pin").waitFor();
  await close();
});

test("a second tab doesn't run the app until it takes over, and then the first one stops", async () => {
  const { page, context, demo, errors, close } = await openApp();
  const second = await context.newPage();
  await second.goto(demo.url);
  await see(second, "The app is open in another tab");
  await restart(page); // it keeps the app
  await tap(second, "Use It Here");
  await typePin(second);
  await see(page, "The app is open in another tab");

  // Storage belongs to an origin, so under another host name the app finds nothing saved and
  // starts at Login.
  await page.goto(`http://kitchen.localhost:${demo.port}`); // another tablet
  await see(page, "Login");
  expect(errors).toEqual([]);
  await close();
});

test("a reloaded tab starts by itself, however long its former page takes to let go", async () => {
  const { page, context, demo, close } = await openApp();
  await page.goto("about:blank");
  const former = await context.newPage();
  await former.goto(new URL("icon.svg", demo.url).href);
  // The picture's page shares the app's origin without running the app. It opens the database with
  // the current time as version and keeps the connection, so an open with a higher version has to
  // wait. Closing the tab ends that, and the app starts without a tap.
  await former.evaluate(`new Promise((resolve) => {
    globalThis.held = Object.assign(indexedDB.open("running-app", Date.now()), { onsuccess: () => resolve() });
  })`);
  await page.goto(demo.url);
  await page.getByText("The app is open in another tab").waitFor();
  await former.close();
  await typePin(page);
  await close();
});

test("an error report that is made without a connection is sent later", async () => {
  const { page, context, demo, close } = await openApp({ signedIn: false });
  await see(page, "Login");
  await context.setOffline(true);
  // Waits until the page is really offline: the fetch gives false while it succeeds and true once
  // it fails. With no-store the cache can't answer in place of the network.
  await until(() =>
    page.evaluate(() =>
      fetch("/", { cache: "no-store" }).then(
        () => false,
        () => true,
      ),
    ),
  );
  const failed = page.waitForEvent("requestfailed", (request) => request.url().endsWith("/errors"));
  await page.evaluate(() => reportError(new Error("Made offline")));
  // The first sending has to fail before the connection returns, or the report could go out at
  // once and the later sending would not be tested.
  await failed;
  await context.setOffline(false);
  await until(() => demo.office.reports.find(({ REPORT }) => REPORT.message === "Made offline"));
  await close();
});
