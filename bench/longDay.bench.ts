import type { Page } from "playwright-core";
import { type Bench, onTablet } from "./measure";

const [FEW, MANY] = [100, 1000];

/**
 * Whether a register that is never restarted grows with what it sells. The code is only interpreted, as on a tablet: a
 * browser goes on compiling what it runs often, and keeps the machine code in the same heap, some 9 % of it by the end. Nor
 * may it throw away what has run only at the start: it does so at any moment, and that is 5 %.
 */
export default () => onTablet(() => {}, measure, "--js-flags=--jitless --no-flush-bytecode");

async function measure({ page, demo }: Bench) {
  const session = await page.context().newCDPSession(page);
  const kitchen = demo.signedIn();
  const tickets = () => demo.office.tickets.list();
  const newestSlip = () => demo.office.slips.list().at(-1)!.ID;
  // After 5 s without a touch it may be reading its location anew.
  const rest = async () => {
    for (let last = -1; last !== newestSlip(); await page.waitForTimeout(4000)) last = newestSlip();
  };
  const heapAfter = async (sales: number) => {
    while (tickets().length < sales) {
      // At so many sales a second slips wait for the printer, and the last sale's screens would keep them.
      if (tickets().length === sales - 1) await rest();
      await sell(page);
      const { UNIQUE_ID, ITEMS } = tickets().at(-1)!;
      await demo.ask("POST", `tickets/${UNIQUE_ID}/lines`, { ITEMS: ITEMS.map(({ ID }) => ID) }, kitchen);
    }
    await rest();
    await session.send("HeapProfiler.collectGarbage");
    return (await session.send("Runtime.getHeapUsage")).usedSize;
  };
  const [early, late] = [await heapAfter(FEW), await heapAfter(MANY)];
  const growth = (late / early - 1) * 100;
  return [
    { what: `heap after ${MANY} sales beside ${FEW}, no code compiled`, measured: growth, goal: 10, unit: "% more" },
  ];
}

/**
 * From inside the page: the driver's own searches would take ten times as long, and leave their traces in the heap. Without
 * the mouse's button nobody would seem to be there, and the register would lock itself on the way.
 */
const sell = (page: Page) =>
  page.evaluate(`(async () => {
    for (const name of [/^Espresso$/, /^Charge \\$/, /^To Go$/, /^Cash$/, /^Exact Amount$/, /^New Order/]) {
      const isIt = (button) => name.test(button.ariaLabel ?? button.textContent) && button.checkVisibility() && !button.disabled && button.ariaBusy !== "true";
      let button;
      while (!(button = [...document.querySelectorAll("[role=button]")].findLast(isIt))) await new Promise((go) => setTimeout(go, 5));
      for (const type of ["mousedown", "mouseup"]) button.dispatchEvent(new MouseEvent(type, { bubbles: true }));
      button.click();
      await new Promise((go) => setTimeout(go, 5));
    }
  })()`);
