import type { Page } from "playwright-core";
import { exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { Demo } from "../demo/server";
import { openScreen, tap } from "../e2e/steps";
import { type Bench, median, onTablet, shows, slowDown, stopRecordingReplies, timeReply, timeTap } from "./measure";

const PRODUCTS = 2000;
const DISCOUNTS = 10_000;

/** How soon the longest reports show, once the back office has answered. */
export default () => onTablet(({ demo }) => giveSales(demo), measure);

async function measure({ page, demo }: Bench) {
  await openScreen(page, "Reports");
  await stopRecordingReplies(page);
  await slowDown(page);

  const timeReport = async (name: string, path: string, text: string) => {
    await tap(page, name);
    return median(async () => {
      const release = demo.faults.add({ kind: "hold", method: "POST", path });
      await tap(page, "Generate Report");
      await page.waitForTimeout(1500); // for the back office to have counted
      return timeReply(page, release, path, shows(text));
    }, 5);
  };

  const products = await timeReport("Product Sales", "report/productsales", "Product 0");
  await scrollToEnd(page, "Product Name", `Product ${PRODUCTS - 1}`);
  const discounts = await timeReport("Discounts", "report/discounts", "Quantity Used");
  const log = await timeTap(page, page.getByRole("tab", { name: "Log" }), shows("Date Used"));
  await scrollToEnd(page, "Discount Name", `Custom Discount (${DISCOUNTS - 1})`);
  return [
    { what: `reply until the sales of ${PRODUCTS} products show`, measured: products, goal: 500, unit: "ms" },
    {
      what: `reply and tab until a log of ${DISCOUNTS} discounts shows`,
      measured: discounts + log,
      goal: 500,
      unit: "ms",
    },
  ];
}

/** Down and to the right. Fails unless the first column's heading and its last text are in sight then. */
async function scrollToEnd(page: Page, heading: string, last: string) {
  await page.mouse.move(900, 700);
  await page.mouse.wheel(0, 1_000_000);
  await page.getByText(last, { exact: true }).waitFor();
  await page.mouse.wheel(2000, 0);
  await page.waitForTimeout(500);
  for (const text of [heading, last]) {
    const box = await page.getByText(text, { exact: true }).boundingBox();
    if (!box || box.x < 340 || box.y < 0 || box.y > 800) throw new Error(`"${text}" is out of sight`);
  }
}

/** Every line has a discount. */
function giveSales({ office }: Demo) {
  const { SETTINGS } = office.settings.get(exampleLocation.ID)!;
  office.settings.put({ ID: exampleLocation.ID, SETTINGS: { ...SETTINGS, PIN_PROTECT_REPORTS_POS: "0" } });
  const cookie = exampleLine(exampleProducts.cookie);
  const typed = { DISCOUNT_ID: null, PROMOTION_ID: null, REDEEM_RULE_ID: null, PERCENT_AMOUNT: null, MAX_VALUE: null };
  const lineOf = (ID: number) => ({
    ...cookie,
    ID,
    OBJECT_ID: 100_000 + (ID % PRODUCTS),
    NAME: `Product ${ID % PRODUCTS}`,
    AMOUNT_DISCOUNT: 10,
    DISCOUNTS: [{ ...typed, IS_TICKET_DISCOUNT: 0 as const, AMOUNT: 10, AMOUNT_ADJUSTED: 10, NOTES: String(ID) }],
  });
  office.db.change(() => {
    for (let first = 0; first < DISCOUNTS; first += 10) {
      const ITEMS = Array.from({ length: 10 }, (_, at) => lineOf(first + at));
      office.tickets.put(examplePaidTicket({ ITEMS, DATE_COMPLETED: Date.now() }));
    }
  });
}
