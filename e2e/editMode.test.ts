import type { Page } from "playwright-core";
import { exampleProducts } from "@/records/examples/products";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { field, hold, placeOf, press, restart, see, settle, untilDrawn } from "./steps";

const tile = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

/** Holds a tile and lets it go where another one is. */
async function drag(page: Page, name: string, target: string) {
  const { x, y, width, height } = await placeOf(tile(page, target));
  await hold(tile(page, name), async () => {
    await untilDrawn(tile(page, name), (lifted) => lifted.width > width + 2); // it is lifted
    await page.mouse.move(x + width / 2, y + height / 2, { steps: 10 });
    await untilDrawn(tile(page, target), (moved) => Math.abs(moved.x - x) > width / 2); // the other makes room
  });
}

test("a manager puts a category in order, and chooses what lies on a page of its own", async () => {
  const { page, demo, errors, close } = await openApp();
  const places = () => demo.office.products.filter(({ CATEGORY_ID }) => CATEGORY_ID === 5).map(({ SEQ }) => SEQ);
  await page.getByRole("tab", { name: "Bakery" }).click();
  await press(page, "Edit Mode");
  await page.getByRole("button", { name: "Exit", exact: true }).waitFor();
  await page.keyboard.type("50100001\n"); // a scan sells nothing here: the cart is empty at the end
  await drag(page, "Butter Croissant", "Pain au Chocolat");
  await page.getByPlaceholder("Search").fill("latte"); // what is found is no order to save
  await page.getByRole("button", { name: "Save order" }).waitFor({ state: "detached" });
  await press(page, "Clear search");
  demo.faults.add({ kind: "refuse", path: "products/seq", count: 1 });
  await press(page, "Save order");
  await page.getByText("Page Not Saved").waitFor();
  await press(page, "Continue");
  const release = demo.faults.add({ kind: "hold", path: "products/seq" });
  await press(page, "Save order");
  await page.getByRole("tab", { name: "Coffee", exact: true }).click(); // nobody waits for the answer
  await demo.ask("PATCH", `inventory/product/${exampleProducts.croissant.ID}`, { QUANTITY: 0 });
  await page.getByRole("tab", { name: "Bakery" }).click();
  const soldOut = page.getByText("Out of Stock");
  await until(async () => (await soldOut.count()) === 2);
  const answer = page.waitForResponse("**/products/seq");
  release();
  await answer;
  await settle(page);
  expect([places(), await soldOut.count()]).toEqual([[3, 1, 2, 4, 5, 6, 7, 8, 9], 2]);

  await page.getByRole("tab", { name: "Favorites" }).click();
  await press(page, "Choose products");
  await press(page, "Espresso");
  await press(page, "Save Changes");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await drag(page, "Espresso", "Latte");
  await press(page, "Save order");
  await page.getByRole("button", { name: "Save order" }).waitFor({ state: "detached" });
  await press(page, "Exit");
  await page.getByText("Start by adding items to order").waitFor();
  await restart(page);
  await page.getByRole("tab", { name: "Favorites" }).click();
  expect((await placeOf(tile(page, "Espresso"))).x).toBeLessThan((await placeOf(tile(page, "Latte"))).x);
  expect(errors).toEqual([]);
  await close();
});

test("edit mode opens without a connection, and sorts once there is one", async () => {
  const { page, context, errors, close } = await openApp();
  await page.getByRole("tab", { name: "Coffee", exact: true }).click();
  await context.setOffline(true);
  await press(page, "Edit Mode");
  await see(page, /^Press items to edit them/);
  await press(page, "Latte");
  await field(page, "Product Name").fill("Caffè Latte"); // its sizes have the prices
  await press(page, "Save Product");
  await see(page, "Product Not Saved");
  await press(page, "Continue");
  await page.keyboard.press("Escape");
  await context.setOffline(false);
  await page.getByRole("tab", { name: "Bakery" }).click();
  await see(page, /^You are in edit mode/);
  expect(errors).toEqual([]);
  await close();
});
