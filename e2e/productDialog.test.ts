/*
 * Tries the dialog in which a product's options are chosen: its prices from the tile to the cart
 * and back, its opening by a long press, and its layout on a small screen. The tests work through
 * the page as a cashier would, except that the last one first changes the product and the settings
 * at the demo's office and then restarts the app to have them read.
 */
import { exampleProducts } from "@/records/examples/products";
import { openApp } from "./harness";
import { setDevice, setLocation } from "./paySteps";
import { placeOf, restart, settle, untilDrawn } from "./steps";

test("a cashier sells a latte with oat milk, makes it two large ones, and takes them off again", async () => {
  const { page, errors, close } = await openApp();
  const press = (name: string | RegExp) => page.getByRole("button", { name }).first().click();
  const choose = (name: string) => page.getByRole("checkbox", { name, exact: true }).click();
  await press("Latte");
  await choose("Oat Milk");
  // Each price follows from the choices: 5.55 with oat milk, then 1.40 more for the large size
  // makes 6.95, and two of them 13.90.
  await press("Add $5.55");
  await press(/Latte \$5.55/); // in the cart
  await choose("Large");
  await press("More Quantity");
  await page.getByLabel("Custom Notes").fill("extra hot");
  await press("Update $13.90");
  await press(/Latte \$13.90.* extra hot/);
  await press("Remove");
  await page.getByText("Start by adding items to order").waitFor();
  expect(errors).toEqual([]);
  await close();
});

test("letting go of a long press taps nothing in the dialog that it has opened", async () => {
  const { page, context, close } = await openApp();
  // The finger has to stay down until the dialog is there, so the touch is sent in two halves over
  // the browser's debugging protocol.
  const touch = await context.newCDPSession(page);
  await touch.send("Emulation.setTouchEmulationEnabled", { enabled: true });
  const { x, y } = await placeOf(page.getByRole("button", { name: "Latte", exact: true }));
  // Listens in the capture phase, so a click is noted in the title even if a handler further down
  // stops it.
  await page.evaluate(() =>
    document.addEventListener("click", () => Object.assign(document, { title: "Tapped" }), true),
  );
  await touch.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [{ x: x + 20, y: y + 20 }] });
  await page.getByRole("dialog").waitFor();
  await touch.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  // A click that follows the release late would otherwise be missed, and the test would pass too
  // early.
  await settle(page);
  expect(await page.title()).not.toBe("Tapped");
  await close();
});

test("on a small tablet, narrow tiles keep their words whole and the tabbed dialog has room for its options", async () => {
  const { page, demo, close } = await openApp({ viewport: { width: 1024, height: 768 } });
  const { products } = demo.office;
  const latte = products.get(exampleProducts.latte.ID)!;
  // Three presets with IDs of their own, made from a single discount of the croissant, help to
  // fill the dialog.
  const presets = [1, 2, 3].map((ID) => ({ ...exampleProducts.croissant.PRODUCT_DISCOUNTS![0]!, ID, DISCOUNT_ID: ID }));
  products.put({ ...latte, VARIABLE: 1, PRODUCT_DISCOUNTS: presets });
  setDevice(demo, { PRODUCT_MODAL_V2_ENABLED: "1" });
  setLocation(demo, { REGISTER_COLUMNS: "7" });
  await restart(page);
  const tile = page.getByRole("button", { name: "Macchiato", exact: true });
  await untilDrawn(tile, ({ width }) => width < 80);
  await untilDrawn(tile.getByText("Macchiato"), ({ height }) => height < 24); // one line

  await page.getByRole("button", { name: "Latte", exact: true }).click();
  await page.getByLabel("Variable Price").waitFor();
  const option = await placeOf(page.getByRole("checkbox", { name: "Large" }));
  const notes = await placeOf(page.getByLabel("Custom Notes"));
  // The notes must start more than one option's height below the top of "Large". With an option 40
  // high at 300, that means below 340, so they don't cover it.
  expect(notes.y - option.y).toBeGreaterThan(option.height);
  await close();
});
