import type { Page } from "playwright-core";
import { typePin } from "../e2e/signIn";
import { tap } from "../e2e/steps";
import { type Bench, onTablet, slowDown } from "./measure";

const [FEW, MANY] = [10, 1000];

/** What each of many sales takes that were made offline, beside each of a few. */
export default () => onTablet(() => {}, measure);

async function measure({ page, demo }: Bench) {
  await page.getByRole("button", { name: "Espresso", exact: true }).click();
  await page.context().setOffline(true);
  demo.dropSockets();
  await page.getByText("You are offline").waitFor();
  await tap(page, /^Charge \$/);
  await page.getByText("Offline Mode Warning").waitFor();
  await page.keyboard.press("Escape");
  for (const name of ["To Go", "Cash", "Exact Amount", "New Order"]) await tap(page, name);
  await page.getByText("tap to view (1)").waitFor();
  await page.context().setOffline(false);
  await page.evaluate(`${onQueue} onQueue((queue) => { localStorage.sale = JSON.stringify(queue.tickets[0]) })`);
  await slowDown(page);
  const few = await timeSale(page, FEW);
  await page.getByText("ORDERS (0)").waitFor();
  const many = await timeSale(page, MANY);
  return [
    { what: `send one of ${MANY} offline sales, beside one of ${FEW}`, measured: many / few, goal: 1.5, unit: "times" },
  ];
}

/** Fills the queue with copies of its first sale, and has them sent. */
async function timeSale(page: Page, sales: number): Promise<number> {
  await page.evaluate(`${onQueue} onQueue((queue) => {
    const sale = JSON.parse(localStorage.sale);
    queue.tickets = Array.from({ length: ${sales} }, (_, at) => ({ ...sale, UNIQUE_ID: sale.UNIQUE_ID + ${sales} + at }));
  })`);
  await page.reload();
  await typePin(page);
  await page.getByText(`tap to view (${sales})`).click();
  await tap(page, "Process Orders");
  await page.evaluate(`{
    const starts = [];
    globalThis.median = new Promise((resolve) => {
      const look = () => {
        const step = Number(/\\((\\d+)\\//.exec(document.querySelector("[role=status]")?.textContent)?.[1] ?? 0);
        if (step > 0) starts[step] ??= performance.now();
        if (step < ${FEW}) return requestAnimationFrame(look);
        const times = starts.slice(2).map((start, at) => start - starts[at + 1]);
        resolve(times.sort((a, b) => a - b)[times.length >> 1]);
      };
      look();
    });
    void 0; // or this would wait for it
  }`);
  await tap(page, "Yes");
  return page.evaluate<number>("median");
}

/** Changes what the device has saved of the queue. */
const onQueue = `const onQueue = (change) => new Promise((done) => {
  indexedDB.open("saved-offline").onsuccess = ({ target }) => {
    const texts = target.result.transaction("texts", "readwrite").objectStore("texts");
    texts.get(0).onsuccess = (event) => {
      const queue = JSON.parse(event.target.result);
      change(queue);
      texts.put(JSON.stringify(queue), 0).onsuccess = () => done();
    };
  };
});`;
