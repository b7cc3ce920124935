// Somebody who doesn't look taps and types all over each screen. No two runs are alike, so it is no part of `npm test`:
// `npm run taps`, or `TAPS=2000 SEED=7 npm run taps -- -t Settings`; with `SLOW=4` on a processor as slow as a cheap
// tablet's, where more happens between two taps; with `PLAIN=1` on records as sparse and odd as other systems leave them.
import { join } from "node:path";
import type { Page } from "playwright-core";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { ignore } from "@/values/ignore";
import { addOddSales, addOddStaff } from "../demo/plain";
import { openCafe } from "../demo/seed/openCafe";
import { type Demo, startDemo } from "../demo/server";
import { pair } from "./displaySteps";
import { type OpenApp, openApp } from "./harness";
import { enterKiosk } from "./kioskSteps";
import { newestDevice, openScreen, restart } from "./steps";

const TAPS = Number(process.env.TAPS);
const SEED = Number(process.env.SEED ?? 1);
const SLOW = Number(process.env.SLOW ?? 1);

const entries = [
  ...["Register", "Tickets", "Delivery", "Transactions", "Time Clock", "Checklists", "Cash", "Banks"],
  ...["Inventory", "Supply Chain", "Labels", "Reports"],
  ...["Patrons", "Messages", "Gift Cards", "Billing Accounts", "Settings"],
];

const PATIENCE = 180_000 + TAPS * 500 * SLOW;

/** What leads through a sale. */
const AT_REGISTER = /^Espresso$|^Add \$|^Charge \$|^To Go$|^Card$|^Enter$|^Exact Amount$|^Remainder|^New Order$/;
const AT_KIOSK =
  /^Start Order|Phone Number|text you|^Enter$|^Yes$|^Latte|^Add to Cart|^View Cart|^Proceed|^Confirm$|%|^Done$/;
const AT_DISPLAY = /^Clear$|^Next$/; // after "Clear" a whole phone number is keyed in

let demo: Demo;
let tablets: OpenApp[];
let customer: ReturnType<typeof setInterval> | undefined;

beforeEach(async () => {
  tablets = [];
  demo = await startDemo();
  openCafe(demo.office);
  if (process.env.PLAIN !== "1") return;
  addOddSales(demo.office);
  addOddStaff(demo.office);
});

afterEach(async () => {
  clearInterval(customer);
  for (const { close } of tablets) await close();
  await demo.close();
});

test.each(entries)(
  "%s stands it",
  async (entry) => {
    const { ID, SETTINGS } = demo.office.settings.get(exampleLocation.ID)!;
    if (entry === "Banks") demo.office.settings.put({ ID, SETTINGS: { ...SETTINGS, ENABLE_STORE_BANKS: "1" } });
    const page = await unpack();
    if (entry !== "Register") await openScreen(page, entry);
    await tapAround(page);
  },
  PATIENCE,
);

test(
  "Checkout and its display stand it, both at once",
  async () => {
    const register = await unpack();
    demo.office.devices.put({ ...newestDevice(demo), NAME: "Window" });
    offerCards();
    await restart(register);
    const display = await unpack();
    await pair(register, "Window", display);
    await Promise.all([tapAround(register, AT_REGISTER), tapAround(display, AT_DISPLAY)]);
  },
  PATIENCE,
);

test(
  "Kiosk stands it",
  async () => {
    const page = await unpack();
    offerCards();
    await enterKiosk(page, "4711");
    await tapAround(page, AT_KIOSK);
  },
  PATIENCE,
);

async function unpack() {
  const tablet = await openApp({ demo, viewport: { width: 1024, height: 768 }, slow: SLOW });
  tablets.push(tablet);
  tablet.page.on("filechooser", ignore); // it stays unanswered
  return tablet.page;
}

/** To the reader of the newest tablet, whenever it asks. Every third is declined. */
function offerCards() {
  const reader = demo.reader(newestDevice(demo));
  let cards = 0;
  customer = setInterval(() => {
    if (reader.action?.type !== "process_payment_intent" || reader.action.status !== "in_progress") return;
    if (++cards % 3) reader.tap("overcapture");
    else reader.decline();
  }, 100);
}

async function tapAround(page: Page, onward?: RegExp) {
  await page.addScriptTag({ path: join(__dirname, "tapAround.js") });
  const { PIN } = exampleEmployees.manager;
  const nonsense = await page.evaluate<string[]>(`tapAround(${TAPS}, ${SEED}, "${PIN}", ${onward})`);
  const crashes = demo.office.reports
    .list()
    .map(({ REPORT }) => JSON.stringify(REPORT))
    .filter((report) => /TypeError|RangeError|ReferenceError/.test(report) && !/Network request failed/.test(report))
    .map((report) => report.slice(0, 600));
  expect([...nonsense, ...tablets.flatMap(({ errors }) => errors), ...crashes]).toEqual([]);
  expect(await leaveDialogs(page)).toEqual([]);
}

/** Those that are still there when every way out has been tried. The PIN lock is meant to stay. */
async function leaveDialogs(page: Page) {
  const dialogs = page.locator("[role=dialog]:not([aria-label='Employee pin']), [role=alertdialog]");
  for (let tries = 0; tries < 20 && (await dialogs.count()); tries++) {
    await page.keyboard.press("Escape");
    await page.waitForTimeout(350);
    if (tries > 8) await dialogs.last().getByRole("button").last().click({ timeout: 500 }).catch(ignore);
  }
  return dialogs.allInnerTexts();
}
