// An ordinary hour of a café, played by whole tablets without their screens: what those ask of the back office by themselves
// is done here. `traffic.bench.ts` runs it in Jest, and reads what it writes down.
import { writeFileSync } from "node:fs";
import type { Socket } from "node:net";
import { setImmediate as turn } from "node:timers/promises";
import { HOUR, MINUTE } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleLine } from "@/records/examples/tickets";
import { HOLDS_MS } from "@/store/actions/session/readLocation";
import { ignore } from "@/values/ignore";
import { type Demo, startDemo } from "../demo/server";
import { allAnswered } from "../tests/allAnswered";
import { newDice } from "../tests/cashier";
import { inCash, sell as sellBefore } from "../tests/pastSales";
import { openTablet, type Tablet, traffic } from "../tests/tablets";

const PRODUCTS = 800;
/** What the morning has brought. */
const EARLIER = 150;
/** Every two minutes, at each of the two registers with a display, and at the kiosk. */
const SALES = 30;
const COOKING = 4 * MINUTE;
/** So long a tablet is without its line: it goes over to another access point, or the router is busy. */
const DROP = 15_000;

// The event socket counts its server's time by a clock of its own.
jest.mock("timers", () => ({
  setTimeout: (work: () => void, ms: number) => setTimeout(work, ms),
  clearTimeout: (timer: NodeJS.Timeout) => clearTimeout(timer),
}));

test("an ordinary hour", async () => {
  console.log = ignore;
  jest.useFakeTimers({ doNotFake: ["nextTick", "setImmediate", "queueMicrotask", "performance", "hrtime"] });
  let isOver = false;
  const clock = runClock(() => isOver);
  const demo = await startDemo({ isCompact: process.env.COMPACT === "1" });
  await fillCafe(demo);
  const { tablets, counters, kitchen, kiosk } = await openTablets(demo);
  await pause(5 * MINUTE);

  // What holds for some hours is read once in them. Nobody has to play these: the clock is set on.
  traffic.clear();
  jest.setSystemTime(Date.now() + HOLDS_MS);
  await pause(3 * MINUTE);
  const renewal = [...traffic].map(([what, bytes]): [string, number] => [what, (bytes * HOUR) / HOLDS_MS]);
  traffic.clear();

  const start = Date.now();
  const every = async (period: number, first: number, work: () => Promise<void>) => {
    for (let next = start + first; next < start + HOUR; next += period) {
      await pause(next - Date.now());
      await work();
    }
  };
  await Promise.all([
    ...counters.map((counter) => every(HOUR / SALES, 0, () => sell(demo, counter))),
    every(HOUR / SALES, 0, () => order(demo, kiosk)),
    every(MINUTE, 0, () => cook(kitchen)),
    ...(process.env.BREAKS === "1" ? tablets : []).map((at, number) =>
      every(HOUR, (2 * number + 1.5) * MINUTE, async () => {
        at.cutLine();
        await pause(DROP);
        at.mendLine();
      }),
    ),
  ]);
  await pause(start + HOUR - Date.now());
  for (const [what, bytes] of renewal) traffic.set(what, (traffic.get(what) ?? 0) + bytes);
  writeFileSync(process.env.OUT!, JSON.stringify([...traffic]));

  for (const tablet of tablets) tablet.close();
  isOver = true;
  await clock;
  jest.useRealTimers();
  await demo.close();
}, 600_000);

// ------------------------------------------------------------------------------------------------------------- the clock

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

async function until(isDone: () => unknown) {
  for (const end = Date.now() + MINUTE; !isDone(); await pause(100)) {
    if (Date.now() > end) throw new Error(`It never came to this: ${isDone}`);
  }
}

/** It stands still while anything is on its way, and then leaps to what comes next. */
async function runClock(hasEnded: () => boolean) {
  while (!hasEnded()) {
    do {
      await allAnswered();
      for (let turns = 0; turns < 10; turns++) await turn();
    } while (isOnItsWay());
    await jest.advanceTimersToNextTimerAsync();
  }
}

/** Whether something was written that the other end, which is in this process, too, hasn't read yet. */
function isOnItsWay(): boolean {
  const sockets = (process as unknown as { _getActiveHandles(): Socket[] })._getActiveHandles();
  const ends = new Map(sockets.map((socket) => [`${socket.localPort} ${socket.remotePort}`, socket]));
  return sockets.some(({ localPort, remotePort, bytesRead }) => {
    const other = ends.get(`${remotePort} ${localPort}`);
    return remotePort && other && other.bytesWritten > bytesRead;
  });
}

// -------------------------------------------------------------------------------------------------------------- the café

const { front, bar, kitchen: stove, grill } = exampleDevices;
const KIOSK = { ID: 30 };

async function fillCafe(demo: Demo) {
  const { products, deviceSettings, displays } = demo.office;
  const examples = exampleMenu.products;
  for (let ID = 10_000; products.list().length < PRODUCTS; ID++) {
    const example = examples[ID % examples.length]!;
    products.put({ ...example, ID, NAME: `${example.NAME} ${ID}` });
  }
  for (const display of displays.list()) displays.put({ ...display, ENABLED: 1 });
  for (const { ID } of [front, bar]) {
    const SETTINGS = { ...deviceSettings.get(ID)?.SETTINGS, IS_FRONT_FACING_HOST_DEVICE: "1" };
    deviceSettings.put({ ID, SETTINGS });
  }
  deviceSettings.put({ ID: KIOSK.ID, SETTINGS: { WIFI_READER: `reader_${KIOSK.ID}` } });
  for (let sale = 0; sale < EARLIER; sale++) {
    const { UNIQUE_ID, ITEMS } = await sellBefore(demo, [inCash]);
    await demo.ask("POST", `tickets/${UNIQUE_ID}/lines`, { ITEMS: ITEMS.map(({ ID }) => ID) });
  }
}

/** Seven registers, two displays and a kiosk. */
async function openTablets(demo: Demo) {
  const { devices, displays } = demo.office;
  const add = (ID: number, NAME: string) =>
    devices.put({ ...devices.get(front.ID)!, ID, UNIQUE_ID: `device_${ID}`, NAME });
  const registers: Tablet[] = [];
  for (const device of [front, bar, stove, grill, add(11, "Terrace"), add(12, "Bakery"), add(13, "Office")])
    registers.push(await openTablet(demo, device));
  const guests: Tablet[] = [];
  for (const { ID, UNIQUE_ID: display, SECRET_ID: secret } of displays.list())
    guests.push(await openTablet(demo, add(20 + ID, `Display ${ID}`), { display, secret }));
  const kiosk = await openTablet(demo, add(KIOSK.ID, "Kiosk"), { kiosk: true });
  await kiosk.actions.loadKiosk();

  const areReady = () => registers.every(({ state }) => state.hardware.connected && state.menu.products.length > 0);
  await until(areReady);
  await pause(MINUTE); // by then all is saved, and each starts as on any morning
  for (const at of registers) await at.restart();
  await until(areReady);
  const counters = [front, bar].map((device, place) => ({ device, at: registers[place]!, guest: guests[place]! }));
  for (const { at } of counters) at.connectReader();
  return { tablets: [...registers, ...guests, kiosk], counters, kitchen: registers[2]!, kiosk };
}

// ------------------------------------------------------------------------------------------------------ what people do

const { roll, pick } = newDice(1);
const choose = () => exampleLine(pick(exampleMenu.products.filter(({ PRICE }) => PRICE > 0)));

async function holdCard(demo: Demo, device: { ID: number }) {
  const reader = demo.reader(device);
  await until(() => reader.action?.payment);
  await pause(5000);
  reader.tap("overcapture");
}

/** One to three things; a third of the customers pays in cash, and the others choose a tip on the display. */
async function sell(demo: Demo, { device, at, guest }: { device: { ID: number }; at: Tablet; guest: Tablet }) {
  const { actions } = at;
  for (let lines = 1 + roll(3); lines > 0; lines--) {
    actions.addCartLine(choose()).catch(ignore);
    await pause(4000);
  }
  await actions.chargeCart();
  const step = () => at.state.checkout.step;
  if (step() === "TYPE") {
    actions.patchTicketType(1);
    actions.updateCheckoutStep("PAYMENT");
    actions.updateSourceAmount(actions.fetchAmountDue());
  }
  await pause(3000);
  if (roll(3) === 0) {
    actions.updateSourceType("CASH");
    actions.updateCheckoutStep("CASH");
    actions.updateSourceContent(actions.fetchSourceAmount()!);
    await pause(5000);
    await actions.processSource();
  } else {
    actions.updateSourceType("CARD_PRESENT");
    actions.updateCheckoutStep("CARD");
    const questions = { tell: async () => {}, confirm: async () => true, askName: async () => null };
    const visit = actions.takeCard(questions);
    await holdCard(demo, device);
    await until(() => step() !== "CARD");
    visit.end();
    if (step() === "TIP" && (await actions.settleTip(questions))) {
      await pause(4000);
      guest.actions.confirmDisplay("tip", 100);
    }
  }
  await until(() => at.state.checkout.ticket);
  await pause(6000);
  actions.leaveCheckout();
}

async function order(demo: Demo, { actions }: Tablet) {
  actions.startKioskOrder("Ada", null, null);
  for (let lines = 1 + roll(3); lines > 0; lines--) {
    await pause(10_000);
    actions.addKioskItem(choose());
  }
  await actions.findSoldOut();
  const paid = new Promise<void>((onPaid) => {
    const others = { sdk: null as never, onMessage: ignore, onDeclined: ignore, onLine: ignore, onGiveUp: ignore };
    actions.takeKioskCard({ onPaid, ...others });
  });
  await holdCard(demo, KIOSK);
  await paid;
  const outcome = await actions.createKioskTicket(100);
  if (outcome !== "confirmed") throw new Error(`The kiosk's order is ${outcome}`);
  await pause(5000);
  actions.endKioskOrder();
}

/** From the kitchen's screen. */
async function cook({ state, kitchen }: Tablet) {
  for (const { UNIQUE_ID, ITEMS, DATE_CREATED } of state.tickets.data) {
    const lines = ITEMS.filter(({ DATE_COMPLETED }) => !DATE_COMPLETED).map(({ ID }) => ID);
    const isReady = Date.now() - DATE_CREATED >= COOKING;
    if (isReady && lines.length > 0) await kitchen.completeLineItems(UNIQUE_ID, lines).catch(ignore);
  }
}
