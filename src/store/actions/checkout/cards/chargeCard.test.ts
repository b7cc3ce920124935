/*
 * Tests what the cashier reads, and what the office has charged, when the answer to an immediate
 * card charge goes missing. Each test opens a register against a demo office of its own, puts a
 * fault on the path of the charge, and compares the alerts with the payments the office holds. A
 * restart is played by handing the offline state of one register to a second one at the same
 * office.
 */
import { systemAlert } from "@/platform/alert";
import { exampleRawCard } from "@/records/examples/customers";
import { exampleLine } from "@/records/examples/tickets";
import { settleSales } from "@/store/actions/checkout/journal/settleSales";
import type { Fault } from "../../../../../demo/faults";
import { type Demo, startDemo } from "../../../../../demo/server";
import { openRegister } from "../../../../../tests/openRegister";
import { until } from "../../../../../tests/until";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
const told = jest.mocked(systemAlert);

let demo: Demo;
beforeEach(async () => {
  told.mockClear();
  demo = await startDemo();
});
afterEach(() => demo.close());

const warnings = () => told.mock.calls.flatMap(([title, text]) => (title === "Card May Be Charged" ? [text] : []));
const cards = () => demo.office.intents.list().map(({ status }) => status);

/**
 * The tip is settled before the card here, so a keyed card goes to the confirm path through
 * chargeCard, which notes its doubt before it sends anything.
 */
function openSale() {
  const register = openRegister(demo, { settings: { TIP_MODE: "BEFORE" } });
  const { actions, getState } = register;
  actions.addCartLine(exampleLine());
  actions.prepareTicket();
  actions.updateTicketType(1);
  actions.updateCheckoutTipped(true);
  return {
    ...register,
    async keyIn() {
      actions.updateSourceType("CARD_NOT_PRESENT");
      await actions.chargeKeyedCard(exampleRawCard(), "", () => false);
      return getState().checkout.step;
    },
    // Gets a reusable card by tapping the demo reader for a setup. The generated card becomes the
    // ticket's authorizationID, and the name turns up in the warning.
    async hold() {
      const { data: setup } = await demo.ask("POST", "terminal/setup", { READER_ID: demo.reader().id });
      demo.reader().tap();
      const { data } = await demo.ask("GET", `terminal/setup/${setup.id}`);
      const card = data.latest_attempt.payment_method_details.card_present.generated_card;
      actions.updateTicket({ authorizationID: card, name: "Ada" });
      actions.updateSourceType("CARD_NOT_PRESENT");
    },
  };
}

/**
 * The end that both warnings share, after the words for the card: an AMOUNT of 514 cents reads
 * $5.14.
 */
const check = "$5.14: the answer got lost. Please check that before you charge it again.";

test("a keyed card whose answer is lost isn't charged again by itself: the cashier reads so, and goes on", async () => {
  const { actions, getState, dispatch, keyIn } = openSale();
  demo.faults.add({ kind: "lose", path: "terminal/checkout/manual/confirm", count: 1 });
  expect(await keyIn()).toBe("ERROR");
  expect(warnings()).toEqual([`A keyed card may have been charged ${check}`]);
  await dispatch(settleSales());
  expect(cards()).toEqual(["requires_capture"]);

  const { actions: restarted, dispatch: settle } = openRegister(demo); // before anybody has read it
  restarted.updateOffline(getState().offline);
  await settle(settleSales());
  // One alert from each register: settling the sales on the first did not repeat its own.
  expect(told).toHaveBeenCalledTimes(2);
  // The notice stays in the journal until its button is pressed. The last alert belongs to the
  // restarted register, the first one to the register whose journal is checked below.
  told.mock.lastCall![2]![0]!.onPress!();
  told.mock.calls[0]![2]![0]!.onPress!();
  expect(getState().offline.journal).toEqual([]);

  await actions.retrySale();
  actions.updateSourceType("CASH");
  actions.updateSourceContent(2000);
  await actions.processSource();
  expect(getState().checkout.step).toBe("RECEIPT");
});

// A lost answer leaves a payment at the office and an unreachable office has none, but the
// register can't tell these apart and warns for both. A refusal is an answer, so it leaves no
// doubt.
test.each<[Fault["kind"], string[], number]>([
  ["lose", ["requires_capture"], 1],
  ["unreachable", [], 1],
  ["refuse", [], 0],
])("a held card is charged once, and its cashier warned, after its charge: %s", async (kind, charged, count) => {
  const { actions, getState, dispatch, hold } = openSale();
  await hold();
  // Only one request is disturbed, so a charge that was sent again would get through and show up
  // in the office's list.
  demo.faults.add({ kind, path: "terminal/checkout/saved", count: 1 });
  await actions.applyTip(0);
  expect(getState().checkout.step).toBe("ERROR");
  await dispatch(settleSales());
  expect(cards()).toEqual(charged);
  expect(warnings()).toEqual(Array(count).fill(`The card held for Ada may have been charged ${check}`));
  // After a doubtful charge the retried sale has no authorizationID left, so the held card can't
  // be charged twice. After a refusal it is still there.
  await actions.retrySale();
  // With a held card, that step charges it at once.
  expect([getState().checkout.step, !!getState().ticket.authorizationID]).toEqual(["PAYMENT", kind === "refuse"]);
});

test("who has closed the app over a charge reads the same at its next start", async () => {
  const { getState, keyIn } = openSale();
  const release = demo.faults.add({ kind: "hold", path: "terminal/checkout/manual/confirm" });
  const keyed = keyIn();
  await until(() => cards().length);
  // Taken while the request hangs, though the office has the payment already: the notice is in the
  // journal because it was written before sending.
  const { offline } = getState();
  const { actions, dispatch } = openRegister(demo);
  actions.updateOffline(offline);
  await dispatch(settleSales());
  expect(warnings()).toEqual([`A keyed card may have been charged ${check}`]);
  release();
  await keyed;
  // Once the answer is in, the entry for the doubt is gone, and the one that remembers the card is
  // the only one left.
  expect(getState().offline.journal).toMatchObject([{ cards: [{ amount: 514 }] }]);
});
