import { openApp } from "./harness";

test("a cashier sells a latte with oat milk, makes it two large ones, and takes them off again", async () => {
  const { page, errors, close } = await openApp();
  const press = (name: string | RegExp) => page.getByRole("button", { name }).first().click();
  const choose = (name: string) => page.getByRole("checkbox", { name, exact: true }).click();
  await press("Latte");
  await choose("Oat Milk");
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
