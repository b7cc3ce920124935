import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { openApp } from "./harness";
import { choosePhoto, dismissAlert, givePin, openScreen, press, see, tap, untilDrawn } from "./steps";

const choose = (page: Page, name: string) => page.getByRole("radio", { name, exact: true }).click();

async function enter(page: Page, name: string, text: string) {
  await page.getByRole("textbox", { name }).click();
  await page.keyboard.type(text);
  await page.keyboard.press("Enter");
}

test("two registers work off every kind of task, and one completes the checklist", async () => {
  const { page, demo, errors, close } = await openApp({ viewport: { width: 1024, height: 768 } });
  const other = await openApp({ demo });
  for (const each of [page, other.page]) {
    await openScreen(each, "Checklists");
    await tap(each, /^Opening the Café/);
  }

  await page.getByRole("checkbox", { name: "Switch on the espresso machine" }).click();
  await choose(page, "Right");
  await choose(page, "With heaters");
  await tap(page, "Select Option");
  await choose(page, "Sumatra");
  await choose(page, "No");
  await page.getByRole("textbox", { name: "Notes" }).fill("Stuck in traffic");
  await tap(page, "Done");

  await enter(other.page, "Gallons of milk", "41");
  await dismissAlert(other.page, "less than or equal to 40");
  await enter(other.page, "Gallons of milk", "12");
  await enter(other.page, "Milk fridge", "-1.5");
  await enter(other.page, "Soup of the day", "Leek");
  await enter(other.page, "For the afternoon", "Order oat milk");
  await press(other.page, "Take a Picture");
  await choosePhoto(other.page);
  await see(page, "10 / 10");

  await tap(page, "View Image");
  const picture = page.getByRole("dialog", { name: "Picture" }).locator("img");
  await picture.waitFor({ state: "attached" });
  await tap(page, "Zoom in");
  await untilDrawn(picture, ({ width }) => width > 1024);
  await tap(page, "Zoom out");
  await page.mouse.move(500, 300);
  await page.mouse.down();
  await page.mouse.move(500, 600, { steps: 5 });
  await page.mouse.up();

  await tap(page, "Complete Checklist");
  await tap(page, "Yes");
  await givePin(page, "Enter employee pin", exampleEmployees.cook.PIN);
  await see(other.page, "Notes: Stuck in traffic");
  const { TICKS } = demo.office.checklistRuns.find(({ DATE_END }) => DATE_END)!;
  expect(Object.fromEntries(TICKS!.map(({ TYPE, CONTENT }) => [TYPE, CONTENT]))).toEqual({
    ...{ CHECK: "checked", BOOL: "false", RATE: "132", DROPDOWN: "143", RADIO: "152", NUM: "12", TEMP: "-1.5" },
    ...{ PICTURE: demo.office.pictures.list()[0]!.ID, SHORT: "Leek", LONG: "Order oat milk" },
  });
  expect([...errors, ...other.errors]).toEqual([]);
  await other.close();
  await close();
});
