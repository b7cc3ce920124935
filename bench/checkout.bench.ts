/*
 * Measures four waits of a cashier in checkout: the promotions tab, a tick in a split by item, a
 * letter typed among gift cards, and a card charged offline. The first step fills the menu,
 * promotions, gift cards and vault; the second then walks through a single sale of many lines, and
 * leaves each dialog before it opens the next. The card comes last, since the page is taken
 * offline for it and stays so.
 */
import { exampleGiftCard } from "../demo/seed/giftCards";
import { examplePromotions } from "../demo/seed/promotions";
import { tap } from "../e2e/steps";
import { CATEGORIES, giveLargeMenu, nameOf } from "./largeMenu";
import { type Bench, median, onTablet, shows, slowDown, timeTap, timeTyping } from "./measure";

const LINES = 100;
const PROMOTIONS = 50;
const GIFT_CARDS = 1000;
const VAULT = 200;

/** What a cashier waits for in checkout, with a long sale and a slow processor. */
export default () => onTablet(prepare, measure);

async function prepare({ page, demo }: Bench) {
  await giveLargeMenu(page);
  const { promotions } = demo.office;
  // Promotions that are there already count towards the 50, so the loop adds just what is lacking.
  // Each applies to category 1 and to one that changes with the ID, from 1 to CATEGORIES. "Offer
  // 100" is the first one added, and the measurement waits for that name.
  for (let ID = 100; promotions.list().length < PROMOTIONS; ID++) {
    const more = { ID, NAME: `Offer ${ID}`, CATEGORIES: [1, 1 + (ID % CATEGORIES)], RECURRING_ENTRIES: [] };
    promotions.put({ ...examplePromotions.smoothieHour, ...more });
  }
  // Numbers run from 6006490020000000 to 6006490020000999. The first is what the measurement waits
  // for, in groups of four, and all of them contain the "2000" that is typed, so the search can't
  // get cheaper by having fewer matches.
  const data = Array.from({ length: GIFT_CARDS }, (_, at) =>
    exampleGiftCard(at + 1, `60064900${20_000_000 + at}`, [500]),
  );
  await page.route("**/cards/dumb", (route) =>
    route.fulfill({ json: { success: true, data: { data, hasMore: false } } }),
  );
  const entry = { CRYPT_ID: "crypt_0", DATE_CREATED: 0, DATA: "A".repeat(344) };
  const vault = Object.fromEntries(Array.from({ length: VAULT }, (_, at) => [`card_${at}`, entry]));
  // The inner stringify makes the text that is stored, the outer one turns it into a string
  // literal for the script. The script runs at every page load, so `??=` keeps it from overwriting
  // a vault that the app has changed since.
  await page.addInitScript(`localStorage.CARD_CRYPT ??= ${JSON.stringify(JSON.stringify(vault))}`);
}

async function measure({ page, demo }: Bench) {
  const tile = page.getByRole("button", { name: nameOf(0), exact: true });
  // The cart is filled before the processor is slowed down, so the preparation doesn't take longer
  // than it must.
  for (let line = 0; line < LINES; line++) await tile.click();
  await tap(page, /^Charge/);
  await tap(page, "To Go");
  await slowDown(page);
  const tab = (name: string) => page.getByRole("tab", { name });

  await tap(page, "+ Coupon & Promotions");
  // Each round first goes back to the other tab, or the tap would find the promotions already
  // shown and measure nothing.
  const promotions = await median(async () => {
    await tab("Enter Coupon").click();
    return timeTap(page, tab("Select Promotion"), shows("Offer 100"));
  }, 5);
  await page.keyboard.press("Escape");

  await tap(page, "Split");
  await tab("Split by Item").click();
  // Ticks add up, one more box in each round: round 0 ticks the first and waits for more than 0
  // ticked, round 3 ticks the fourth and waits for more than 3. This needs a split that starts
  // with no box ticked.
  const tick = await median((round) =>
    timeTap(
      page,
      page.getByRole("checkbox").nth(round),
      `document.querySelectorAll("[aria-checked=true]").length > ${round}`,
    ),
  );
  await tap(page, "Back");

  await tap(page, "Gift Card");
  await page.getByText("6006 4900 2000 0000").waitFor();
  const letter = await median(() => timeTyping(page, page.getByLabel("Card number"), "2000"), 5);
  await tap(page, "Back");

  // The page loses its network and the server drops the open sockets. Only once the app says that
  // it is offline is the card entered, so the charge is measured in that state.
  await page.context().setOffline(true);
  demo.dropSockets();
  await page.getByText("Offline", { exact: true }).last().waitFor();
  await tap(page, "Manual Card");
  await page.getByLabel("Card Details").fill("4242424242424242");
  await page.getByLabel("Expiry").fill("1299");
  await page.getByLabel("CVC").fill("737");
  // Taken once and not as a median, because only one card can be the first.
  const vaulted = await timeTap(page, page.getByRole("button", { name: "Charge Card" }), shows("No Tip"));
  return [
    { what: `tick among ${LINES} lines of a split`, measured: tick, goal: 100, unit: "ms" },
    { what: `tab of ${PROMOTIONS} promotions on ${LINES} lines`, measured: promotions, goal: 300, unit: "ms" },
    { what: `letter typed over ${GIFT_CARDS} gift cards`, measured: letter, goal: 100, unit: "ms" },
    {
      what: `first card into a vault of ${VAULT}, until the tip is asked for`,
      measured: vaulted,
      goal: 500,
      unit: "ms",
    },
  ];
}
