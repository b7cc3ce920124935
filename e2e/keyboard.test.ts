/*
 * Drives the register in a real browser with key presses and clicks, and checks what ends up
 * focused, typed or charged. Each test opens its own app and closes it at the end, so no cart or
 * dialog carries over from one to the next. Within a test the order matters: a key goes to
 * whatever has the focus, which the step before has set.
 */
import { until } from "../tests/until";
import { openApp } from "./harness";
import { allClosed, see, tap } from "./steps";

test("the register can be worked with a keyboard, and no key presses twice", async () => {
  const { page, errors, close } = await openApp();
  // Takes the last match, since a name such as "Latte" can stand on the tile and again in a dialog
  // that comes later in the page.
  const button = (name: string) => page.getByRole("button", { name, exact: true }).last();
  // Gives the label of the focused element, or its text when it has no label, so a dialog and a
  // tile can both answer to "Latte".
  const focused = () => page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);

  await button("Espresso").focus();
  // Five downs without an up are one long press with repeats. If the repeats counted, the charge
  // would be for more than one Espresso and "Charge $3.52" would not come.
  for (let repeat = 0; repeat < 5; repeat++) await page.keyboard.down("Enter"); // held a moment too long
  await page.keyboard.up("Enter");
  await page.getByText("Charge $3.52").waitFor();

  await button("Latte").focus();
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").waitFor();
  await until(async () => (await focused()) === "Latte"); // the dialog: no button of it yet
  await page.getByRole("checkbox", { name: "Large" }).focus();
  await page.keyboard.press("Space");
  await button("Add $5.75").focus();
  // Escape while "Add $5.75" has the focus must close the dialog without pressing that button.
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await until(async () => (await focused()) === "Latte"); // its tile

  await button("Discounts and fees").press("Enter");
  await page.getByText("Custom Product").click();
  const price = page.getByLabel("Product Price");
  await price.fill("0");
  await price.click({ position: { x: 44, y: 25 } }); // within the "$0.00"
  await page.keyboard.type("1234");
  // The arrow must not move the place of entry: 1234 reads $12.34, and the 5 still goes to the end
  // and makes it $123.45.
  await page.keyboard.press("ArrowLeft");
  await page.keyboard.type("5");
  expect(await price.inputValue()).toBe("$123.45"); // money enters at the right
  await price.click();
  await page.keyboard.type("300");
  expect(await price.inputValue()).toBe("$3.00"); // in place of what was there
  const tax = page.getByRole("switch", { name: "Enable Tax" });
  // The switch is compared with its own earlier state, so the test does not depend on how it
  // starts out.
  const before = await tax.getAttribute("aria-checked");
  await tax.press("Space");
  await until(async () => (await tax.getAttribute("aria-checked")) !== before);
  expect(errors).toEqual([]);
  await close();
});

test("what is typed as soon as an amount dialog shows is all there", async () => {
  const { page, close } = await openApp();
  await tap(page, "Latte");
  await tap(page, "Add Percent Discount");
  // Nothing is clicked or focused first: the dialog has to catch the very first key.
  await page.keyboard.type("15");
  expect(await page.getByRole("dialog").last().getByRole("textbox").inputValue()).toBe("15");
  for (const _ of ["the discount", "the product"]) await page.keyboard.press("Escape");
  await allClosed(page);

  await page.getByRole("tab", { name: "Beans & Gifts" }).click();
  await tap(page, "Beans by the Ounce");
  await page.getByRole("checkbox", { name: "Price per Unit" }).click();
  // The line break at the end is typed as Enter and confirms the amount.
  await page.keyboard.type("8.5\n");
  await page.getByText("Price per Unit (8.5 Units)").waitFor();
  await tap(page, /^Add \$/);
  await see(page, "Item Weight 8.5 units @$1.55"); // in place of the 0 that was there
  await close();
});

test("a dialog leaves the cursor in a field that was chosen before its own", async () => {
  const { page, close } = await openApp();
  await page.getByRole("button", { name: "Discounts and fees" }).click();
  await page.getByText("Custom Product").click();
  const price = page.getByLabel("Product Price");
  await price.focus();
  // Four keys with 150 ms for each take about 600 ms, so a late move of the focus to another field
  // would fall among them and cost digits.
  await page.keyboard.type("1234", { delay: 150 }); // beyond the moment when the name would get it
  expect(await price.inputValue()).toBe("$12.34");
  for (const _ of [1, 2]) await price.click(); // however often: what is typed takes its place
  await page.keyboard.type("500");
  expect(await price.inputValue()).toBe("$5.00");
  await close();
});

test("a double click that closes a dialog leaves what lay under it as it was", async () => {
  const { page, close } = await openApp();
  await page.getByRole("button", { name: "Discounts and fees" }).click();
  await page.getByText("Custom Product").click();
  await page.getByLabel("Product Price").fill("300");
  // The second click comes when the dialog may already be closing and can land on what is beneath
  // it.
  await page.getByRole("button", { name: "Add", exact: true }).dblclick();
  await allClosed(page);
  await see(page, "Custom Priced Item");
  // A double click on text selects a word, so an empty selection shows that the second click did
  // not reach the text below.
  expect(await page.evaluate("getSelection().toString()")).toBe("");
  await close();
});
