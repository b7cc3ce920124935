import type { Locator, Page } from "playwright-core";
import { exampleGroups, exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import { allClosed, chooseOrder, field, press } from "../e2e/steps";
import { type Bench, median, onTablet, shows, slowDown, timeTap, timeTyping } from "./measure";

const TICKETS = 300;
const LINES = 40;
const CARDS = 6;
const PRODUCTS = 2000;

/** Saved orders and the menu's disabled lists, on a busy day and with a slow processor. */
export default () => onTablet(fill, measure);

function fill({ demo: { office } }: Bench) {
  const lines = (count: number) => Array.from({ length: count }, () => exampleLine());
  const CUSTOMIZATIONS = [{ ...exampleGroups.milk, ENABLED: 0 as const }];
  office.db.change(() => {
    office.tickets.put(exampleTicket({ NAME: "Banquet", DATE_SENT: null, ITEMS: lines(LINES) }));
    for (let at = 1; at < TICKETS; at++) {
      office.tickets.put(exampleTicket({ NAME: `Order ${at}`, DATE_SENT: null, ITEMS: lines(3) }));
    }
    for (let at = 0; at < PRODUCTS; at++) {
      office.products.put({
        ...exampleProducts.latte,
        ID: 50_000 + at,
        NAME: `Blend ${at}`,
        ENABLED: 0,
        CUSTOMIZATIONS,
      });
    }
  });
}

async function measure({ page }: Bench) {
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await slowDown(page);
  const list = await timeOpening(page, button("Saved tickets"), shows("For Here"));

  await chooseOrder(page, /Banquet/);
  await press(page, "Edit order");
  await page.getByRole("radio", { name: "Delivery" }).click();
  const letter = await median(() => timeTyping(page, field(page, "Order Name"), "party"), 5);
  await press(page, "Split Ticket");
  for (let card = 1; card < CARDS; card++) await press(page, "plus");
  const move = await median((round) => {
    const row = page.getByRole("group", { name: "Ticket 2" }).getByRole("checkbox").nth(round);
    const checked = `document.querySelectorAll('[aria-label="Ticket 2"] [aria-checked=true]').length`;
    return timeTap(page, row, `${checked} > ${round}`);
  });
  await press(page, "Back");
  await page.locator('[role=dialog][aria-label="Split Ticket"]').waitFor({ state: "detached" }); // a slow page takes its time
  await press(page, "Back");
  await allClosed(page);
  await press(page, "Save");

  await press(page, "Edit Mode");
  const hasTile = `document.querySelector('[role=dialog] [aria-label="Blend 0"]')`;
  const products = await timeOpening(page, button("View Disabled Products"), hasTile);
  const modifiers = await timeOpening(page, button("View Disabled Modifiers"), hasTile);
  return [
    { what: `saved tickets open, ${TICKETS} of them`, measured: list, goal: 300, unit: "ms" },
    { what: "letter typed in a delivery's form until it shows", measured: letter, goal: 100, unit: "ms" },
    { what: `one of ${LINES} lines moves among ${CARDS} cards`, measured: move, goal: 100, unit: "ms" },
    { what: `disabled products open, ${PRODUCTS} of them`, measured: products, goal: 500, unit: "ms" },
    { what: `disabled modifiers open, on ${PRODUCTS} products`, measured: modifiers, goal: 500, unit: "ms" },
  ];
}

const timeOpening = (page: Page, button: Locator, isDone: string) =>
  median(async () => {
    const time = await timeTap(page, button, isDone);
    await page.keyboard.press("Escape");
    await allClosed(page);
    return time;
  }, 5);
