// What the benches in a browser share.
import type { Locator, Page } from "playwright-core";
import { buildSite } from "../demo/build";
import { type Demo, startDemo } from "../demo/server";
import { lookFirst } from "../e2e/lookFirst";
import { signIn } from "../e2e/signIn";
import { launchBrowser } from "../tests/browser";
import type { Figure } from "./run";

/** So many milliseconds an older tablet takes for the work below: it is as slow on any machine that plays it. */
const TABLET = 40;

/** A thousand rows are made, laid out and sorted: the best of some rounds, since others may be at work here. */
const timeWork = `Math.min(...Array.from({ length: 5 }, () => {
  const start = performance.now();
  const list = document.createElement("div");
  list.style.cssText = "position: fixed; visibility: hidden; width: 300px";
  const names = Array.from({ length: 1000 }, (_, row) => "Row " + ((row * 7919) % 1000));
  for (const name of names) list.append(Object.assign(document.createElement("p"), { textContent: name }));
  document.body.append(list);
  list.scrollHeight;
  list.remove();
  names.sort((a, b) => a.localeCompare(b));
  return performance.now() - start;
}))`;

export interface Bench {
  page: Page;
  demo: Demo;
}

/** Signs a tablet in at a back office of its own, once `prepare` has filled that, and measures on it. */
export async function onTablet(
  prepare: (bench: Bench) => unknown,
  measure: (bench: Bench) => Promise<Figure[]>,
  ...browserFlags: string[]
): Promise<Figure[]> {
  await buildSite();
  const demo = await startDemo();
  const browser = await launchBrowser(...browserFlags);
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    lookFirst(page);
    await prepare({ page, demo });
    await page.goto(demo.url);
    await signIn(page, demo);
    return await measure({ page, demo });
  } finally {
    await browser.close();
    await demo.close();
  }
}

/** Resolves with how many times slower the page is from now on. */
export async function slowDown(page: Page, rate?: number): Promise<number> {
  // A machine is faster for a moment now and then.
  const time = () => page.waitForTimeout(100).then(() => page.evaluate<number>(timeWork));
  rate ??= Math.max(1, TABLET / (await median(time, 15)));
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate });
  return rate;
}

/**
 * The driver has the page keep a decoded copy of every reply, which for some megabytes takes as long as the app does.
 * It has no switch for that, and can't wait for or change a request afterwards.
 */
export async function stopRecordingReplies(page: Page): Promise<void> {
  const inside = (page as Page & { _connection: { toImpl(page: Page): Inside } })._connection.toImpl(page);
  await inside.delegate._mainFrameSession._client.send("Network.disable");
}
type Inside = { delegate: { _mainFrameSession: { _client: { send(command: string): Promise<unknown> } } } };

export async function median(measure: (round: number) => Promise<number>, rounds = 9): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) times.push(await measure(round));
  return times.sort((a, b) => a - b)[Math.floor(rounds / 2)]!;
}

/** For `isDone`: the page has this text. */
export const shows = (text: string) =>
  `[...document.querySelectorAll("[dir=auto]")].some((one) => one.textContent === ${JSON.stringify(text)})`;

/** Calls the page's `note` right after the next paint, ahead of the work that the app has put off until then. */
const AFTER_PAINT = `scheduler.postTask(note, { priority: "user-blocking" })`;

/** From a tap until the page's expression `isDone` holds, and that has been painted. */
export async function timeTap(page: Page, target: Locator, isDone: string): Promise<number> {
  await page.evaluate(`{
    const watch = ({ timeStamp }) => {
      const note = () => measured(performance.now() - timeStamp);
      const look = () => ${isDone} ? ${AFTER_PAINT} : requestAnimationFrame(look);
      requestAnimationFrame(look);
    };
    globalThis.result = new Promise((resolve) => { globalThis.measured = resolve });
    addEventListener("click", watch, { capture: true, once: true });
  }`);
  // A finger rests for a moment. Without that, the driver's own check of what it hits counts, too.
  await target.click({ delay: 50 });
  const result = await page.evaluate<number>("result");
  await page.waitForTimeout(300);
  return result;
}

/** From the back office's news, or the release of a held reply, until `isDone` has been painted. */
export async function timeNews(page: Page, tell: () => unknown, isDone: string): Promise<number> {
  await page.evaluate(`{
    globalThis.result = new Promise((resolve) => {
      const note = () => resolve(Date.now());
      const look = () => ${isDone} ? ${AFTER_PAINT} : requestAnimationFrame(look);
      look();
    });
    void 0; // or this would wait for it
  }`);
  const told = Date.now();
  tell();
  const shown = await page.evaluate<number>("result");
  await page.waitForTimeout(200);
  return shown - told;
}

/** From the last byte of a held reply, since megabytes take their time on any line, until `isDone` has been painted. */
export async function timeReply(page: Page, release: () => void, path: string, isDone: string): Promise<number> {
  await page.evaluate("performance.clearResourceTimings()");
  let released = 0;
  const answer = () => {
    released = Date.now();
    release();
  };
  const waited = await timeNews(page, answer, isDone);
  const arrived = await page.evaluate<number>(`performance.timeOrigin +
    performance.getEntriesByType("resource").find(({ name }) => name.endsWith("/api/${path}")).responseEnd`);
  return released + waited - arrived;
}

/** The slowest letter of a word. */
export async function timeTyping(page: Page, field: Locator, word: string): Promise<number> {
  await field.fill("");
  await page.evaluate(`{
    globalThis.slowest ??= addEventListener("keydown", ({ timeStamp }) => {
      requestAnimationFrame(() => setTimeout(() => { slowest = Math.max(slowest, performance.now() - timeStamp) }));
    }, { capture: true });
    slowest = 0;
  }`);
  await page.keyboard.type(word, { delay: 200 });
  await page.waitForTimeout(300);
  return page.evaluate<number>("slowest");
}

/** Nobody waits for a screen's next redraw: the timer last set with this period runs at the page's `timeRedraw()`. */
export const catchRedraw = (period: number) => `{
  const { setInterval } = window;
  let redraw;
  window.setInterval = (work, pause, ...rest) => {
    if (pause === ${period}) redraw = work;
    return setInterval(work, pause, ...rest);
  };
  window.timeRedraw = () => new Promise((resolve) => requestAnimationFrame(() => {
    const start = performance.now();
    redraw();
    requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
  }));
}`;
