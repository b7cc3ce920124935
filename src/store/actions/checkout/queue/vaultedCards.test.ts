import { storage } from "@/platform/storage";
import { exampleRawCard } from "@/records/examples/customers";
import { exampleLine } from "@/records/examples/tickets";
import { findInVault } from "@/store/actions/checkout/cards/vault";
import { testCards } from "../../../../../demo/counter/keyedCards";
import { type Demo, startDemo } from "../../../../../demo/server";
import { openRegister } from "../../../../../tests/openRegister";
import { until } from "../../../../../tests/until";
import { sendOfflineSales } from "./offlineSales";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/values/wait", () => ({ ...jest.requireActual("@/values/wait"), asyncDelay: async () => {} }));

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
  await storage.remove("CARD_CRYPT");
});
afterEach(() => demo.close());

const { good, declined } = testCards;
const readVault = async (): Promise<Record<string, { CRYPT_ID: string }>> =>
  JSON.parse((await storage.get("CARD_CRYPT")) ?? "{}");
const payments = () => demo.office.intents.list().map(({ status }) => status);

async function openCounter() {
  const { actions, getState, dispatch } = openRegister(demo);
  actions.loadOfflineCrypt();
  await until(() => getState().offline.crypt);
  return {
    actions,
    offline: () => getState().offline,
    /** A sale in equal parts, a card for each; without a card, in cash. Checkout has gone back online meanwhile. */
    async sell(...cards: { number: string }[]) {
      actions.addCartLine(exampleLine());
      actions.prepareTicket();
      actions.updateCheckout({ offline: cards.length === 0 });
      for (const [place, { number }] of cards.entries()) {
        actions.splitByAmount(Math.round(actions.fetchAmountDue() / (cards.length - place)));
        await actions.vaultKeyedCard(exampleRawCard(number), () => false);
        await actions.processSource();
      }
      if (cards.length === 0) {
        actions.updateSourceType("CASH");
        actions.updateSourceContent(2000);
        await actions.processSource();
      }
      actions.cleanCheckout();
      actions.leaveCheckout();
    },
    async run() {
      const results = await dispatch(sendOfflineSales({ toKitchen: true, onProgress: () => {} }));
      return results.map(({ STATUS, EXTRA_STATUS }) => EXTRA_STATUS ?? STATUS);
    },
  };
}

test("every card of a sale is charged once, though its ticket fails at first", async () => {
  const { sell, run } = await openCounter();
  await sell(good, good);
  demo.faults.add({ kind: "unreachable", path: "tickets", count: 1 });
  expect(await run()).toEqual(["Network request failed"]);
  expect(await readVault()).toEqual({});
  expect(await run()).toEqual(["DONE"]);
  expect(payments()).toEqual(["succeeded", "succeeded"]);
});

test("a card that is keyed and then not taken leaves the device", async () => {
  const { actions } = await openCounter();
  actions.addCartLine(exampleLine());
  actions.prepareTicket();
  await actions.vaultKeyedCard(exampleRawCard(good.number), () => false);
  expect(Object.keys(await readVault())).toHaveLength(1);
  actions.undoTender();
  expect(await findInVault("any")).toBeUndefined(); // it waits for its turn
  expect(await readVault()).toEqual({});
});

test("declined cards move under the new key, and a card that is keyed during the run stays, as do strangers", async () => {
  await storage.set("CARD_CRYPT", JSON.stringify({ card_elsewhere: { CRYPT_ID: "old", DATA: "" } }));
  const { sell, run, offline } = await openCounter();
  await sell(declined, good);
  const release = demo.faults.add({ kind: "hold", path: "terminal/checkout/manual/offline" });
  const results = run();
  await until(() => payments().length);
  release();
  await sell(good);
  expect(await results).toEqual(["Your card was declined."]);

  const keys = offline().tickets.flatMap(({ SOURCES }) => SOURCES.map(({ CONTENT }) => String(CONTENT)));
  const { card_elsewhere, ...vault } = await readVault();
  expect(card_elsewhere).toBeDefined();
  expect(Object.keys(vault).sort()).toEqual(keys.sort());
  expect(keys.map((key) => vault[key]?.CRYPT_ID)).toEqual(Array(3).fill(offline().crypt?.UNIQUE_ID));
  expect(await run()).toEqual(["DONE", "Your card was declined."]);
});

test("cash goes whatever becomes of the cards, and each card says why it stays", async () => {
  const { actions, sell, run } = await openCounter();
  await sell(good);
  await sell();
  demo.faults.add({ kind: "lose", path: "crypt/vorerozu", count: 1 });
  expect(await run()).toEqual(["DONE", expect.stringContaining("key")]);

  actions.updateOfflineCrypt(null); // the card now lies under an earlier key
  demo.faults.add({ kind: "lose", path: "terminal/checkout/manual/offline", count: 2 });
  expect(await run()).toEqual([expect.stringContaining("may hold the amount already")]);

  await storage.remove("CARD_CRYPT");
  expect(await run()).toEqual(["The card is no longer stored on this device."]);
});
