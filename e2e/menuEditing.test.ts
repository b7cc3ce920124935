/*
 * Takes a manager through making the product Cascara and changing Flat White, with mistakes,
 * refusals and a restart on the way. A second register on the same demo has to show the result
 * without being touched. What was entered must outlast Escape and the restart, so later steps go
 * on from what earlier ones typed. In the end the stored records are compared, since a message on
 * the screen would not show a product made twice.
 */
import { join } from "node:path";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { allClosed, choose, field, press, restart, see, tap, untilDrawn } from "./steps";

test("a manager makes a product with a photo and changes another, and a second register follows", async () => {
  const { page, demo, errors, close } = await openApp();
  const second = await openApp({ demo });
  await page.getByRole("tab", { name: "Coffee", exact: true }).click();
  await second.page.getByRole("tab", { name: "Coffee", exact: true }).click();
  await press(page, "Edit Mode");

  await press(page, "Add New Product");
  await press(page, "Next");
  await see(page, "Please select a valid category");
  await field(page, "Product Name").fill("Cascara");
  await choose(page, "Select Category", "Coffee");
  // Four characters 257 times make 1028, just over the limit of 1024.
  await field(page, "Product Description").fill("Tea ".repeat(257));
  await press(page, "Next");
  await see(page, "Product description must be under 1024 characters");
  await field(page, "Product Description").fill("Tea of coffee cherries");
  await press(page, "Next");
  // One refusal only, so the presets fail to load once and "Try Again" gets them.
  demo.faults.add({ kind: "refuse", path: "modifiers/presets", count: 1 });
  await choose(page, "Product Pricing", "Sized Pricing");
  await press(page, "Try Again");
  await press(page, "Next");
  await see(page, "Please select a sizing preset.");
  await choose(page, "Select preset", "Size - (Cups)");
  await page.keyboard.press("Escape"); // half way: all of it is still there afterwards
  await allClosed(page);
  await press(page, "Add New Product");
  // "Next" works at once because the category, name and description are still filled in.
  await press(page, "Next");
  const choosePhoto = async () => {
    // The wait has to begin before the press. Begun after it, it could miss the event and never
    // end.
    const chooser = page.waitForEvent("filechooser");
    await press(page, "Tap to change image +");
    return chooser;
  };
  // The chooser is opened and left without an answer, as when the app is ended while the camera or
  // gallery is in front.
  await choosePhoto();
  await restart(page); // as Android may end the app now
  await page.getByRole("tab", { name: "Coffee", exact: true }).click();
  await press(page, "Edit Mode");
  await press(page, "Add New Product");
  await see(page, "Not Saved Yet");
  await press(page, "Continue");
  await (await choosePhoto()).setFiles(join(__dirname, "../demo/pictures/kiosk.png"));
  await until(() => demo.office.pictures.list().length === 1);
  // The product itself is stored and only its tax is refused. The second "Create" has to finish
  // that product and not make another, which the single Cascara below proves.
  demo.faults.add({ kind: "refuse", path: "tax/product", count: 1 });
  await press(page, "Create");
  await see(page, "Product Not Finished");
  await press(page, "Continue");
  await press(page, "Create");
  await allClosed(page);
  const { ID: LOGO } = demo.office.pictures.list()[0]!;
  // The list must match in length too, so a second Cascara would fail here.
  expect(demo.office.products.filter(({ NAME }) => NAME === "Cascara")).toMatchObject([
    { LOGO, LOGO_LOW: `LOW_${LOGO}` },
  ]);
  await until(async () => (await page.getByRole("button", { name: "Cascara" }).count()) === 1);
  await press(second.page, "Cascara");
  await tap(second.page, /^Add \$/);
  await see(second.page, "Charge $3.79");

  await press(page, "Flat White");
  await field(page, "Price").fill("four");
  // Scrolls away from the price, so that the message about it is out of sight when saving fails
  // and the form has to bring it back.
  await page.getByRole("switch", { name: "Toppings" }).scrollIntoViewIfNeeded();
  await press(page, "Save Product");
  const message = page.getByText("Price must be an amount, such as 2.50");
  await untilDrawn(message, ({ y }) => y > 0); // it has come into sight
  // An amount may come with a dollar sign and one decimal: "$4.5" is stored as 450 cents.
  await field(page, "Price").fill("$4.5");
  await page.getByRole("switch", { name: "Mobile ordering" }).click();
  await page.getByRole("switch", { name: "Toppings" }).click();
  await page.getByRole("checkbox", { name: "Brought a Cup" }).click();
  // Entered as 40 and stored as -40: for a customer's own cup the amount is taken off the price.
  await field(page, "Modifier Price").fill("40");
  await press(page, "Save");
  await press(page, "Save Product");
  await allClosed(page);
  // The modifier was changed from within Flat White but is looked up on Mocha, since both products
  // share it.
  const mocha = demo.office.products.find(({ NAME }) => NAME === "Mocha")!;
  expect(mocha.CUSTOMIZATIONS.at(-1)!.OPTIONS).toMatchObject([{ PRICE: -40 }]);
  expect(demo.office.products.find(({ NAME }) => NAME === "Flat White")).toMatchObject({ PRICE: 450, ENABLED: 0 });

  await press(page, "View Disabled Products");
  await page.getByRole("dialog").getByRole("button", { name: "Flat White" }).waitFor();
  await page.keyboard.press("Escape");
  await allClosed(page);
  await press(page, "View Disabled Modifiers");
  await press(page, "Mocha");
  await page.getByRole("switch", { name: "Toppings" }).click();
  await press(page, "Save Product");
  // Switching Toppings on again from Mocha leaves nothing in the list of disabled modifiers.
  await see(page, "No disabled modifiers");
  expect([...errors, ...second.errors]).toEqual([]);
  await second.close();
  await close();
});
