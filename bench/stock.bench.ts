import type { Page } from "playwright-core";
import { exampleIngredients } from "@/records/examples/stock";
import { logCount } from "../demo/office/stock";
import type { Demo } from "../demo/server";
import { openScreen, press } from "../e2e/steps";
import { largeMenu, nameOf, PRODUCTS } from "./largeMenu";
import { type Bench, median, onTablet, shows, slowDown, timeNews, timeTap, timeTyping } from "./measure";
import type { Figure } from "./run";

const INGREDIENTS = 1000;
const ENTRIES = 10_000;
const { products } = largeMenu(PRODUCTS);

/** A shop that counts everything. */
export default () => onTablet(({ demo }) => giveStock(demo), measure);

async function measure({ page, demo }: Bench) {
  const figures: Figure[] = [];
  const note = (what: string, measured: number, goal: number) => figures.push({ what, measured, goal, unit: "ms" });
  const button = (name: string) => page.getByRole("button", { name, exact: true }).last();
  const open = (name: string) => timeTap(page, button(name), `document.querySelector("[role=cell]")`);
  const push = (quantity: number) => demo.tell("PRODUCT_QUANTITY_UPDATE", { id: products[0]!.ID, quantity });
  const field = (label: string) => page.getByLabel(label, { exact: true }).last();

  await openScreen(page, "Inventory");
  await page.waitForTimeout(1500);
  await slowDown(page);
  const pushed = await median((round) => timeNews(page, () => push(-1 - round), shows(`${-1 - round} qty`)));
  note(`a pushed count shows among ${PRODUCTS} products`, pushed, 100);
  note('"Bulk Edit" shows its first rows', await open("Bulk Edit"), 500);
  note("a digit typed into it", await timeTyping(page, field(nameOf(1)), "1234"), 100);
  note("a search's result there", await timeSearch(page, nameOf(1500)), 300);
  await leave(page);
  note(`the log of ${ENTRIES} entries shows its first rows`, await open("View Log"), 500);
  note("a search's result there", await timeSearch(page, "Cortado"), 300);
  await leave(page);

  await openScreen(page, "Supply Chain");
  await page.waitForTimeout(1500);
  note(`"Inventory Count" shows the first of ${INGREDIENTS} rows`, await open("Inventory Count"), 500);
  note("a digit typed into it", await timeTyping(page, field("Whole Milk"), "1234"), 100);
  await leave(page);

  await openScreen(page, "Register");
  await page.waitForTimeout(1500);
  push(99);
  await button(nameOf(0)).click(); // an empty cart has no "Charge"
  let count = 100;
  const stream = setInterval(() => push(count++), 200);
  const charge = page.getByRole("button", { name: /^Charge/ });
  const tapped = await median(async () => {
    await charge.evaluate((button) => Object.assign(globalThis, { charge: button, before: button.textContent }));
    return timeTap(page, button(nameOf(0)), "charge.textContent !== before");
  }).finally(() => clearInterval(stream));
  note("a tap on a product while five counts a second come in", tapped, 100);
  return figures;
}

/** From the text being there until its answer is the first row. */
function timeSearch(page: Page, text: string) {
  const isFirst = `[...document.querySelector("[role=cell]").parentElement.children].some((cell) => cell.textContent.startsWith("${text}"))`;
  const box = page.getByPlaceholder("Search for products or categories");
  return median(async () => {
    await box.fill("");
    await page.waitForTimeout(500);
    return timeNews(page, () => page.keyboard.insertText(text), isFirst);
  }, 5);
}

async function leave(page: Page) {
  await press(page, "Back");
  await page.waitForTimeout(1000);
}

function giveStock({ office }: Demo) {
  office.db.change(() => {
    for (const { ID } of office.products.list()) office.products.remove(ID);
    const counted = products.map((product, at) =>
      office.products.put({ ...product, CATEGORY_ID: 1 + (at % 9), INVENTORY: at % 50, INVENTORY_ID: product.ID }),
    );
    for (let at = 0; at < ENTRIES; at++) {
      const sale = { TYPE: 4, QUANTITY: -1, STOCK: 9, DATE_CREATED: Date.now(), DATE_EXPIRED: null };
      logCount(office, counted[at % PRODUCTS]!, sale);
    }
    for (let ID = exampleIngredients.length + 1; ID <= INGREDIENTS; ID++) {
      const like = exampleIngredients[ID % exampleIngredients.length]!;
      office.ingredients.put({ ...like, ID, NAME: `${like.NAME} ${ID}` });
    }
  });
}
