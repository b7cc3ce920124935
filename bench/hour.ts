// An ordinary hour of a café, played by whole tablets without their screens. `traffic.bench.ts` runs this in Jest, and reads
// what it writes down.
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
import { openTablet, type Tablet, traffic } from "../tests/tablets";

const PRODUCTS = 800;
/** Every two minutes at each of the two registers with a display, and at the kiosk. */
const SALES = 30;
const KIOSK = 30;
/** Wi-Fi between ovens and fridges: a tablet goes over to another access point, or the router is busy. */
const DROPS = 2;
const DROP_MS = 15_000;

// The event socket counts the server's time by a clock of its own.
jest.mock("timers", () => ({
  setTimeout: (work: () => void, ms: number) => setTimeout(work, ms),
  clearTimeout: (timer: NodeJS.Timeout) => clearTimeout(timer),
}));

const { roll, pick } = newDice(1);
const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
const until = async (isDone: () => unknown, patience = MINUTE) => {
  for (const end = Date.now() + patience; !isDone(); await pause(100)) {
    if (Date.now() > end) throw new Error(`It never came to this: ${isDone}`);
  }
};

/** Whether something has been written that the other end, which is in this process, too, hasn't read yet. */
function isOnItsWay(): boolean {
  const sockets = (process as unknown as { _getActiveHandles(): Socket[] })._getActiveHandles();
  const ends = new Map(sockets.map((socket) => [`${socket.localPort} ${socket.remotePort}`, socket]));
  return sockets.some(({ localPort, remotePort, bytesRead }) => {
    const other = ends.get(`${remotePort} ${localPort}`);
    return remotePort && other && other.bytesWritten > bytesRead;
  });
}

/** The clock stands still while anything is on its way, and then leaps to what comes next. */
async function runClock(hasEnded: () => boolean) {
  while (!hasEnded()) {
    await allAnswered();
    for (let calm = 0; calm < 10; calm = isOnItsWay() ? 0 : calm + 1) await turn();
    await jest.advanceTimersToNextTimerAsync();
  }
}

async function openCafe(demo: Demo) {
  const { products, devices, deviceSettings, displays } = demo.office;
  const examples = exampleMenu.products;
  for (let ID = 10_000; products.list().length < PRODUCTS; ID++) {
    const example = examples[ID % examples.length]!;
    products.put({ ...example, ID, NAME: `${example.NAME} ${ID}` });
  }
  const { front, bar, kitchen, grill } = exampleDevices;
  const add = (ID: number, NAME: string) =>
    devices.put({ ...devices.get(front.ID)!, ID, UNIQUE_ID: `device_${ID}`, NAME });
  for (const { ID } of [front, bar]) {
    const SETTINGS = { ...deviceSettings.get(ID)?.SETTINGS, IS_FRONT_FACING_HOST_DEVICE: "1" };
    deviceSettings.put({ ID, SETTINGS });
  }
  const registers: Tablet[] = [];
  for (const device of [front, bar, kitchen, grill, add(11, "Terrace"), add(12, "Bakery"), add(13, "Office")])
    registers.push(await openTablet(demo, device));
  const guests: Tablet[] = [];
  for (const { ID, ...display } of displays.list()) {
    displays.put({ ID, ...display, ENABLED: 1 });
    const as = { display: display.UNIQUE_ID, secret: display.SECRET_ID };
    guests.push(await openTablet(demo, add(20 + ID, `Display ${ID}`), as));
  }
  const stand = add(KIOSK, "Kiosk");
  deviceSettings.put({ ID: KIOSK, SETTINGS: { WIFI_READER: demo.reader(stand).id } });
  const kiosk = await openTablet(demo, stand, { kiosk: true });
  await kiosk.actions.loadKiosk();
  const [atFront, atBar, cook] = registers as [Tablet, Tablet, Tablet];
  const counters = [front, bar].map(({ ID }, at) => ({ ID, at: registers[at]!, guest: guests[at]! }));
  const areReady = () => registers.every(({ state }) => state.hardware.connected && state.menu.products.length > 0);
  await until(areReady);
  await pause(MINUTE); // by then all is saved, and each starts as on any morning
  for (const at of registers) await at.restart();
  await until(areReady);
  for (const at of [atFront, atBar]) at.useReader();
  return { tablets: [...registers, ...guests, kiosk], registers, counters, cook, kiosk };
}

const ring = () => exampleLine(pick(exampleMenu.products.filter(({ PRICE }) => PRICE > 0)));
const QUESTIONS = { tell: async () => {}, confirm: async () => true, askName: async () => null };

async function sell(demo: Demo, { ID, at, guest }: { ID: number; at: Tablet; guest: Tablet }) {
  const { actions } = at;
  if (process.env.OLD) guest.actions.loadDisplay().catch(ignore);
  for (let lines = 1 + roll(3); lines > 0; lines--) {
    actions.addCartLine(ring()).catch(ignore);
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
    const visit = actions.takeCard(QUESTIONS);
    await until(() => demo.reader({ ID }).action?.payment);
    await pause(5000);
    demo.reader({ ID }).tap("overcapture");
    await until(() => step() !== "CARD");
    visit.end();
    if (step() === "TIP" && (await actions.settleTip(QUESTIONS))) {
      await pause(4000);
      guest.actions.confirmDisplay("tip", 100);
    }
  }
  await until(() => at.state.checkout.ticket).catch(() => { throw new Error(JSON.stringify({ ...at.state.checkout, items: 0 })) });
  await pause(6000);
  actions.leaveCheckout();
}

async function order(demo: Demo, at: Tablet) {
  const { actions } = at;
  if (process.env.OLD) await actions.loadKiosk();
  actions.startKioskOrder("Ada", null, null);
  for (let lines = 1 + roll(3); lines > 0; lines--) {
    await pause(10_000);
    actions.addKioskItem(ring());
  }
  if ((await actions.findSoldOut()).length) throw new Error("Sold out");
  let isPaid = false;
  const onPaid = () => {
    isPaid = true;
  };
  const others = { onMessage: ignore, onDeclined: ignore, onLine: ignore, onGiveUp: ignore };
  const visit = actions.takeKioskCard({ sdk: null as never, onPaid, ...others });
  const reader = demo.reader({ ID: KIOSK });
  await until(() => reader.action?.payment);
  await pause(5000);
  reader.tap("overcapture");
  await until(() => isPaid);
  visit.end();
  const outcome = await actions.createKioskTicket(100);
  if (outcome !== "confirmed") throw new Error(`The kiosk's order is ${outcome}`);
  await pause(5000);
  actions.endKioskOrder();
}

/** Each order is done after a while, on the kitchen's screen. */
async function cookAll({ state, kitchen }: Tablet) {
  for (const { UNIQUE_ID, ITEMS } of state.tickets.data) {
    const lines = ITEMS.filter(({ DATE_COMPLETED }) => !DATE_COMPLETED).map(({ ID }) => ID);
    if (lines.length) await kitchen.completeLineItems(UNIQUE_ID, lines).catch(ignore);
  }
}

test("an ordinary hour", async () => {
  console.log = ignore;
  jest.useFakeTimers({ doNotFake: ["nextTick", "setImmediate", "queueMicrotask", "performance", "hrtime"] });
  let isOver = false;
  const clock = runClock(() => isOver);
  const demo = await startDemo();
  const { tablets, registers, counters, cook, kiosk } = await openCafe(demo);
  await pause(5 * MINUTE);
  const every = async (times: number, offset: number, work: () => Promise<void>) => {
    for (let time = 0; time < times; time++) {
      await pause(start + (time * HOUR) / times + offset - Date.now());
      await work();
    }
  };
  // What holds for some hours is read again once.
  traffic.clear();
  jest.setSystemTime(Date.now() + HOLDS_MS);
  await pause(3 * MINUTE);
  const renewed = new Map(traffic);
  traffic.clear();
  if (process.env.DUMPAT) process.env.DUMP = process.env.DUMPAT;

  const start = Date.now();
  await Promise.all([
    ...counters.map((counter) => every(SALES, 0, () => sell(demo, counter))),
    every(SALES, 0, () => order(demo, kiosk)),
    every(SALES, MINUTE, () => cookAll(cook)),
    ...tablets.map((at, number) =>
      every(DROPS, (2 * number + 1.5) * MINUTE, async () => {
        at.cutLine();
        await pause(DROP_MS);
        at.mendLine();
      }),
    ),
  ]);
  await pause(start + HOUR - Date.now());
  for (const [what, bytes] of renewed) traffic.set(what, (traffic.get(what) ?? 0) + (bytes * HOUR) / HOLDS_MS);
  writeFileSync(process.env.OUT!, JSON.stringify([...traffic]));
  if (registers.some(({ state }) => !state.hardware.connected)) throw new Error("A register has lost its line for good");
  for (const tablet of tablets) tablet.close();
  isOver = true;
  await clock;
  jest.useRealTimers();
  await demo.close();
}, 600_000);
