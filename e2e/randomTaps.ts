// Somebody who doesn't look taps and types all over each screen. No two runs are alike, so it is no part of `npm test`:
// `npm run taps`, or `TAPS=2000 SEED=7 npm run taps -- -t Settings`.
import { join } from "node:path";
import type { Page } from "playwright-core";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { ignore } from "@/values/ignore";
import { openCafe } from "../demo/seed/openCafe";
import { startDemo } from "../demo/server";
import { openApp } from "./harness";
import { openScreen } from "./steps";

const TAPS = Number(process.env.TAPS);
const SEED = Number(process.env.SEED ?? 1);

const entries = [
  ...["Register", "Tickets", "Delivery", "Transactions", "Time Clock", "Checklists", "Cash", "Banks"],
  ...["Inventory", "Supply Chain", "Labels", "Reports"],
  ...["Patrons", "Messages", "Gift Cards", "Billing Accounts", "Settings"],
];

test.each(entries)(
  "%s stands it",
  async (entry) => {
    const demo = await startDemo();
    openCafe(demo.office);
    const { ID, SETTINGS } = demo.office.settings.get(exampleLocation.ID)!;
    if (entry === "Banks") demo.office.settings.put({ ID, SETTINGS: { ...SETTINGS, ENABLE_STORE_BANKS: "1" } });
    const { page, errors, close } = await openApp({ demo, viewport: { width: 1024, height: 768 } });
    try {
      page.on("filechooser", ignore); // it stays unanswered
      if (entry !== "Register") await openScreen(page, entry);
      await page.addScriptTag({ path: join(__dirname, "tapAround.js") });
      const trouble = await page.evaluate<string[]>(`tapAround(${TAPS}, ${SEED}, "${exampleEmployees.manager.PIN}")`);
      const crashes = demo.office.reports.filter(
        ({ REPORT }) =>
          /TypeError|RangeError|ReferenceError/.test(JSON.stringify(REPORT)) &&
          !/Network request failed/.test(JSON.stringify(REPORT)),
      );
      expect([...trouble, ...errors, ...crashes.map(({ REPORT }) => JSON.stringify(REPORT).slice(0, 600))]).toEqual([]);
      expect(await leaveDialogs(page)).toEqual([]);
    } finally {
      await close();
      await demo.close();
    }
  },
  120_000 + TAPS * 500,
);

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
