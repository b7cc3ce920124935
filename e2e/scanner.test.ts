import type { Page } from "playwright-core";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { typeInto, typePin } from "./signIn";
import { allClosed, see, tap } from "./steps";

/** Types as a scanner does, without waiting for the page after each key, and ends as most do. */
async function scan(page: Page, code: string) {
  const session = await page.context().newCDPSession(page);
  const keys = [
    ...[...code].map((key) => ({ key, text: key })),
    { key: "Enter", text: "\r", windowsVirtualKeyCode: 13 },
  ];
  const types = ["keyDown", "keyUp"] as const;
  await Promise.all(
    keys.flatMap((key) => types.map((type) => session.send("Input.dispatchKeyEvent", { type, ...key }))),
  );
  await session.detach();
}

test("a scanned product is sold, an unknown code is given to one, and a sale being paid stays as it is", async () => {
  const { page, demo, errors, close } = await openApp();
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
  await press("Espresso"); // one tap sells it; the scanner's Enter mustn't press it again
  await scan(page, "50100001");
  await page.getByText("Charge $7.80").waitFor();

  await page.getByPlaceholder("Search").click();
  await scan(page, "50100001"); // only a search
  await page.getByText("No products found").waitFor();
  await press("Clear search");
  await page.locator("body").click({ position: { x: 640, y: 5 } });

  await scan(page, "4006381333931");
  await page.getByText("Barcode not Found").waitFor();
  await scan(page, "4006381333931"); // once more, to be sure
  await press("Confirm");
  demo.faults.add({ kind: "refuse", path: "products/*", count: 1 });
  await press("Product");
  await page.getByPlaceholder("Search for a product").fill("mug");
  await page.getByRole("radio", { name: "Marigold Mug" }).click();
  await press("Confirm");
  await page.getByText("Barcode Not Saved").waitFor();
  await press("Continue");
  await press("Confirm");
  await page.getByText(/^Charge \$25/).waitFor();
  expect(demo.office.products.find(({ BARCODE }) => BARCODE === "4006381333931")?.NAME).toBe("Marigold Mug");

  await page.getByText(/^Charge/).click();
  await press("To Go");
  await press("Cash");
  await scan(page, "50100001");
  await page.getByText("Not Added").waitFor();
  await press("Continue");
  await press("Back");
  await press("Gift Card");
  await press("Scan Card");
  const camera = page.getByRole("button", { name: "Switch camera" });
  await camera.waitFor();
  await page.keyboard.press("Escape"); // the tablet's back button: the camera goes, and the step behind it stays
  await camera.waitFor({ state: "detached" });
  await press("Scan Card");
  await camera.waitFor();
  await scan(page, "50100001"); // whatever it is, it was asked for as a card
  await until(async () => (await page.getByLabel("Card number").inputValue()) === "50100001");
  expect(errors).toEqual([]);
  await close();
});

test("the one lock keeps the keys, and nothing is scanned behind it", async () => {
  const { page, demo, errors, close } = await openApp();
  const field = page.locator('input[aria-label="Employee pin"]');
  await page.getByText("Cashier:").click();
  await tap(page, "Lock Device");
  demo.dropSockets();
  await until(() => demo.connectedSockets() === 0);
  await until(() => demo.connectedSockets() === 1);
  await see(page, "Online");

  for (const code of ["50100001", "4006381333931"]) {
    // As if the field had lost them.
    await page.evaluate((keys) => {
      (document.activeElement as HTMLElement).blur();
      for (const key of keys) dispatchEvent(new KeyboardEvent("keydown", { key }));
    }, code);
    await typeInto(page, "Employee pin", () => "9999");
    await see(page, /Could not find an employee/);
    await page.keyboard.press("Enter");
    await page.keyboard.press("Tab");
    await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 150))); // a scan ends with a silence
  }
  expect(await field.count()).toBe(1);
  await typePin(page);
  await see(page, "Start by adding items to order");
  await allClosed(page);
  expect(errors).toEqual([]);
  await close();
});
