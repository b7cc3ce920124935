/*
 * Plays random sales through the register's real actions against a demo server, then compares the
 * tickets and card intents that the server holds. Three things act at once in each sale: the loop
 * makes the cashier's moves, an interval taps or declines at the reader, and a store subscriber
 * starts and ends card visits as the step changes. All draw from the same dice. After each sale,
 * faults are cleared and offline tickets sent before anything is counted.
 */
import { closeListeners, setupListeners } from "@/realtime/setupListeners";
import { exampleLine, exampleProducts } from "@/records/examples";
import type { CardVisit } from "@/store/actions/takeCard";
import type { Fault } from "../../demo/faults";
import { type Demo, startDemo } from "../../demo/server";
import { openRegister } from "../../tests/openRegister";
import { sendOfflineSales } from "./offlineSales";

jest.mock("@/devices/print", () => ({ printNetworkReceipt: async () => {} }));
// Only `asyncDelay` is replaced; the module's other functions stay real.
jest.mock("@/values/wait", () => ({ ...jest.requireActual("@/values/wait"), asyncDelay: async () => {} }));

// Card sales at a counter where everything goes wrong: whatever happens, the customer pays once, for one ticket. Many
// more of them: `CARD_SALES=1000 npx jest src/checkout/cardSales`
const SALES = Number(process.env.CARD_SALES ?? 200);

const { latte, cookie, pancakes } = exampleProducts;

let demo: Demo;
/**
 * Taken before `beforeAll` replaces the globals. In this file the bare names therefore mean the
 * real functions, and `pause` and the reader's interval keep their true lengths.
 */
const { fetch, setTimeout, setInterval } = globalThis;
beforeAll(async () => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  demo = await startDemo();
  // The app's pauses are a hundred times shorter here.
  const shorten = (ms = 0) => (ms >= 1000 && ms <= 30_000 && ms % 500 === 0 ? ms / 500 : ms);
  // Whole half seconds from 1 to 30 seconds are shortened: 5000 becomes 10, while 250 and 60000
  // stay as they are.
  globalThis.setTimeout = ((work: () => void, ms?: number) => setTimeout(work, shorten(ms))) as typeof setTimeout;
  globalThis.setInterval = ((work: () => void, ms?: number) => setInterval(work, shorten(ms))) as typeof setInterval;
});
afterAll(async () => {
  closeListeners();
  Object.assign(globalThis, { fetch, setTimeout, setInterval });
  await demo.close();
});

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Random numbers that are the same in every run. */
function makeDice(seed: number) {
  // Gives 0 to `sides` - 1. The product stays far below 2^53 and so is exact. A seed of 0 would
  // give 0 for ever. From seed 7, the first state is 337897, and `roll(20)` gives 17.
  const roll = (sides: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % sides;
  };
  return { roll, pick: <Item>(items: readonly Item[]): Item => items[roll(items.length)]! };
}

const kinds: Fault["kind"][] = ["hold", "lose", "unreachable", "garble", "refuse"];
const requests = [
  "GET terminal/reader/*",
  "POST terminal/reader/*",
  "POST terminal/checkout/wifi/v2",
  "POST terminal/process",
  "POST terminal/cancel",
  "GET stripe/payment/*",
  "POST tickets",
  "POST tickets/*",
  "GET tickets/*",
  "DELETE tickets/*",
];

test(`${SALES} card sales with lost and doubled messages, restarts and customers who tap whenever they are asked`, async () => {
  // A seed repeats the numbers, but timers and requests draw from them too, so who gets which may
  // differ between runs.
  const { roll, pick } = makeDice(Number(process.env.SEED ?? 7));
  const register = openRegister(demo, { deviceSettings: { WIFI_READER: demo.reader().id } });
  const { actions, getState, dispatch, subscribe } = register;
  await setupListeners();

  // Some requests arrive twice, and either answer may be the one that comes back.
  globalThis.fetch = async (address, init) => {
    // A GET passes once, and so do about 19 of 20 others. For the rest, the first answer is read
    // to its end before the same message goes out again.
    const first = await fetch(address, init);
    if (init?.method === "GET" || roll(20)) return first;
    const text = await first.text();
    const second = await fetch(address, init);
    return roll(2) ? second : new Response(text);
  };

  let visit: CardVisit | null = null;
  const questions = { tell: () => pause(roll(10)), askName: async () => "Ada" };
  let shown = getState().checkout.step;
  subscribe(() => {
    const { checkout, hardware } = getState();
    // As the checkout screen does.
    const isSafe = !["TIP", "CUSTOM_TIP", "PROCESSING", "OFFLINE_CONFIRM"].includes(checkout.step);
    // Going offline happens at any step; coming back waits until no tip, processing or offline
    // confirmation is under way.
    if (!hardware.connected && !checkout.offline) return void actions.updateCheckoutOffline(true);
    if (hardware.connected && checkout.offline && isSafe) {
      actions.updateCheckoutOffline(false);
      return void actions.cancelOfflinePaymentIntents();
    }
    if (checkout.step === shown) return;
    // Set before the visit is ended or begun: a store change made by either calls this subscriber
    // again, which must not take the step for a new one.
    shown = checkout.step;
    visit?.end();
    visit = checkout.step === "CARD" ? actions.takeCard(questions) : null;
  });

  for (let sale = 1; sale <= SALES; sale++) {
    // The server keeps everything from earlier sales, so the tally looks only at what comes after
    // these counts.
    const before = { tickets: demo.office.tickets.list().length, intents: demo.office.intents.list().length };
    const faults = Array.from({ length: roll(4) }, () => [pick(kinds), pick(requests)] as const);
    for (const [kind, request] of faults) {
      const [method, path] = request.split(" ") as [string, string];
      // When the back office says it knows no such ticket, or won't cancel or delete, that is so.
      const isWrong = kind === "refuse" && (method !== "POST" || path === "terminal/cancel");
      demo.faults.add({ kind: isWrong ? "lose" : kind, method, path, count: 1 + roll(3), delay: roll(20) });
    }
    const story: string[] = [faults.join(" ")];

    /** The customer does what the reader asks for. */
    let isOpen = true;
    // Looks every 2 ms but acts in about one of three looks, and only on a payment in progress.
    // About a quarter of those acts decline the card.
    const standsAtReader = setInterval(() => {
      if (!isOpen) return;
      const { action } = demo.reader();
      if (!action?.payment || action.status !== "in_progress" || roll(3)) return;
      if (roll(4) === 0) demo.reader().decline();
      else demo.reader().tap(pick(["tipping", "overcapture", "plain"]), pick([0, 150]));
    }, 2);

    for (const product of [latte, pick([cookie, pancakes])]) actions.putCartLine(exampleLine(product));
    const openCheckout = () => {
      actions.prepareTicket();
      actions.updateTicketType(1);
      actions.updateCheckoutStep("PAYMENT");
      if (roll(5) === 0) actions.fireTicket();
    };
    openCheckout();
    for (let moves = 0; !["RECEIPT", "OFFLINE_CONFIRM"].includes(getState().checkout.step); moves++) {
      if (roll(40) === 0) demo.dropSockets(roll(2) === 0);
      if (roll(200) === 0) {
        // Keeps the interval from asking for the reader while the server is down.
        isOpen = false;
        require("fs").appendFileSync(`/tmp/moves${process.env.SEED}.log`, `${sale} restart\n`);
        await demo.restart();
        require("fs").appendFileSync(`/tmp/moves${process.env.SEED}.log`, `${sale} restarted\n`);
        isOpen = true;
      }
      // Read after the restart, during which the step may have changed.
      const { step, offline, stepParams } = getState().checkout;
      story.push(step);
      require("fs").appendFileSync(`/tmp/moves${process.env.SEED}.log`, `${sale} ${moves} ${step}\n`);
      // From here on nothing new goes wrong, so a sale has 340 more moves to finish before the
      // loop gives up and the tally judges it.
      if (moves > 60) demo.faults.clear();
      if (moves > 400) break;
      if (step === "PAYMENT" || step === "SPLIT") {
        const isCard = !offline && roll(6) > 0;
        actions.updateSourceType(isCard ? "CARD_PRESENT" : "CASH");
        if (isCard) actions.updateCheckoutStep("CARD");
        else {
          actions.updateSourceContent(2000);
          actions.processSource();
        }
      } else if (step === "CARD" && (stepParams?.errorTitle === "Error" || roll(20) === 0)) {
        story.push("Back");
        actions.undoTender();
        actions.updateCheckoutStep("PAYMENT");
      } else if (step === "TIP") {
        if (roll(4) === 0) {
          actions.undoTender();
          actions.updateCheckoutStep("PAYMENT");
        } else actions.applyTip(pick([0, 200]));
      } else if (step === "ERROR") {
        // A sale that can be retried is retried about two times in three. Otherwise it is reset,
        // and if that leads back to "TYPE", checkout has to be opened again.
        if (actions.canRetrySale() && roll(3)) actions.retrySale();
        else {
          story.push("Reset");
          await actions.resetSale();
          if (getState().checkout.step === "TYPE") openCheckout();
        }
      }
      await pause(roll(6));
    }
    clearInterval(standsAtReader);
    demo.faults.clear();
    story.push(getState().checkout.step);
    require("fs").appendFileSync(`/tmp/moves${process.env.SEED}.log`, `${sale} end ${getState().hardware.connected}\n`);
    actions.cleanCheckout();
    actions.leaveCheckout();
    // Offline sales can be sent only over a connection; the fifth round of sending throws, with
    // the sale's story.
    while (!getState().hardware.connected) await pause(2);
    for (let tries = 0; getState().offline.tickets.length > 0; tries++) {
      const sent = await dispatch(sendOfflineSales({ toKitchen: true, onProgress: () => {} }));
      if (tries > 3) throw new Error(`${story.join(" > ")}: ${JSON.stringify(sent)}`);
    }

    // Counts afresh at each call, because cancellations may still change the intents.
    const tally = () => {
      const tickets = demo.office.tickets.list().slice(before.tickets);
      const cards = demo.office.intents.list().slice(before.intents);
      const count = (wanted: string) => cards.filter(({ status }) => status === wanted).length;
      const payments = tickets.flatMap(({ PAYMENT_INTENT }) => PAYMENT_INTENT.PAYMENTS);
      // `tickets` lists what each new ticket still lacks: [0] is one ticket paid in full, [] a
      // lost one, [0, 0] a doubled one. `charged` is 1 if two intents succeeded but the tickets
      // hold one card payment. `held` counts amounts authorized but not captured.
      return {
        tickets: tickets.map(({ PAYMENT_INTENT }) => PAYMENT_INTENT.TOTAL - PAYMENT_INTENT.AMOUNT_PAYED),
        charged: count("succeeded") - payments.filter(({ CARD }) => CARD).length,
        held: count("requires_capture"),
      };
    };
    // A cancellation that got lost comes again.
    for (let tries = 0; tries < 10 && tally().held > 0; tries++) {
      await pause(10);
      await actions.cancelOfflinePaymentIntents();
    }
    require("fs").appendFileSync(`/tmp/card${process.env.SEED}.log`, `${Date.now()} ${sale} ${story.join(" > ")}\n`);
    const title = `Sale ${sale}: ${story.join(" > ")}`;
    // The story is the key on both sides, so a failure prints the path that led to it.
    expect({ [title]: tally() }).toEqual({ [title]: { tickets: [0], charged: 0, held: 0 } });
  }
}, 600_000);
