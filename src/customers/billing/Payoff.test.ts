/*
 * Runs `Payoff` against a demo server whose answers can be refused, lost or cut off. `start` opens
 * a register with its own `Payoff`, and calling it again adds another device at the same office.
 * After each payment `books` compares three things that have to agree: what the account received,
 * what became of the cards, and what the device still watches. The cases cover retries, giving up,
 * two registers at once and an app that ends in between.
 */
import { systemAlert } from "@/platform/alert";
import type { RawCard } from "@/records/checkout";
import { testCards } from "../../../demo/counter/keyedCards";
import type { Fault } from "../../../demo/faults";
import { findAccount, showAccount } from "../../../demo/office/billing";
import { openAccounts } from "../../../demo/seed/openAccounts";
import { type Demo, startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { Payoff, type Tender } from "./Payoff";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

let demo: Demo;
// A new server each time, so faults and payments of one case don't reach the next. The accounts
// are added once it runs.
beforeEach(async () => {
  jest.mocked(systemAlert).mockClear();
  demo = await startDemo();
  openAccounts(demo.office);
});
afterEach(() => demo.close());

/**
 * The tip of 150 tells a card's payment from one by check or cash: 13696 becomes 13846.
 */
const byCard = (number = testCards.good.number): Tender => {
  const card: RawCard = { type: "RawCard", number, expMonth: 12, expYear: 99, cvc: "737" };
  return { type: "CARD", card, tip: 150 };
};
const RECORDING = "billing/*/process";
/**
 * Bound to GET, so it stops the reading of the account and leaves the sending of a payment alone.
 */
const READING: Fault = { kind: "unreachable", method: "GET", path: "billing/*" };

function start() {
  const { actions, dispatch, getState } = openRegister(demo);
  const read = () => showAccount(demo.office, findAccount(demo.office, 2));
  // Read once and kept. A register started before a payment goes on believing that the tickets are
  // open.
  const account = read();
  const tickets = account.TICKETS.map(({ ID }) => ID);
  const payoff = new Payoff(actions, 12);
  return {
    account,
    tickets,
    getState,
    dispatch,
    pay: async (tender: Tender) => (await payoff.pay(account, tickets, tender)).is,
    giveUp: async () => (await payoff.giveUp(account)).is,
    /** What the account has got, what became of the cards' payments, and how many of those the device still watches. */
    books: () => ({
      payments: demo.office.payoffs
        .filter((each) => each.BILLING_ACCOUNT_ID === 2)
        .map(({ PAYMENT }) => PAYMENT.AMOUNT),
      cards: demo.office.intents.list().map(({ status }) => status),
      held: getState().offline.journal.length,
    }),
  };
}

test("a charge that wasn't recorded is recorded by the next try, whatever that asks for", async () => {
  const { account, pay, books } = start();
  // Refuses once, so the second try gets through.
  demo.faults.add({ kind: "refuse", path: RECORDING, count: 1 });
  expect(await pay(byCard())).toBe("not recorded");
  // The card's amount is held but not yet captured, and the device keeps watching it.
  expect(books()).toEqual({ payments: [], cards: ["requires_capture"], held: 1 });
  // The cashier now asks for cash, but the earlier charge is what gets recorded: the amount below
  // has the tip, and the card ends as captured.
  expect(await pay({ type: "CASH" })).toBe("paid");
  expect(books()).toEqual({ payments: [account.TOTAL + 150], cards: ["succeeded"], held: 0 });
});

test.each<Tender>([byCard(), { type: "CHECK", number: "77" }, { type: "CASH" }])(
  "$type: a recording whose answer is lost is found on the account, and nothing is sent while that can't be read",
  async (tender) => {
    const { pay, books } = start();
    // The server does record the payment; only its answer goes missing.
    demo.faults.add({ kind: "lose", path: RECORDING });
    const mend = demo.faults.add(READING);
    // The second try can't read the account either, so it stays at "unknown" and doesn't send the
    // payment again.
    expect([await pay(tender), await pay(tender)]).toEqual(["unknown", "unknown"]);
    mend();
    expect(await pay(tender)).toBe("paid");
    // A single payment after three tries: the last one found it on the account.
    expect(books()).toEqual({
      payments: [expect.any(Number)],
      cards: tender.type === "CARD" ? ["succeeded"] : [],
      held: 0,
    });
  },
);

// The columns are the name, what happens to the recording, whether the account can be read when
// giving up, the outcome, and how the card ends.
test.each<[string, Fault["kind"], boolean, string, string]>([
  ["cancels a charge that the account lacks", "refuse", true, "not recorded", "canceled"],
  ["keeps one that the account has", "lose", true, "paid", "succeeded"],
  ["lets one stand of which nobody knows", "refuse", false, "unknown", "requires_capture"],
])("giving up %s", async (_, kind, canRead, outcome, status) => {
  const { pay, giveUp, books } = start();
  demo.faults.add({ kind, path: RECORDING });
  const mend = demo.faults.add(READING);
  await pay(byCard());
  // Without this the account stays unreadable, and giving up can't learn whether it has the
  // payment.
  if (canRead) mend();
  expect(await giveUp()).toBe(outcome);
  // Nothing is watched any more, even where the charge was left standing.
  expect(books()).toMatchObject({ cards: [status], held: 0 });
});

test.each<Tender>([byCard(), { type: "CHECK", number: "" }, { type: "CASH" }])(
  "$type: two registers take it at once, and one gives it back",
  async (tender) => {
    const { account, pay, books } = start();
    // `late` has to start before the payment, so that it still lists the tickets as open when it
    // tries.
    const [other, late] = [start(), start()];
    const total = account.TOTAL + (tender.type === "CARD" ? 150 : 0);
    // Either register may come first, hence the sorting.
    expect((await Promise.all([pay(tender), other.pay(tender)])).sort()).toEqual(["paid", "paid elsewhere"]);
    expect(books()).toMatchObject({ payments: [total], held: 0 });
    // The register that lost had its card charged too, and that charge is cancelled.
    expect(books().cards.sort()).toEqual(tender.type === "CARD" ? ["canceled", "succeeded"] : []);
    const { cards } = books();
    // Here the account is found paid before any card is touched, so the list of cards stays the
    // same.
    expect(await late.pay(tender)).toBe("paid elsewhere");
    expect(books()).toMatchObject({ payments: [total], cards }); // nor is a card charged for it
  },
);

test.each<[string, Tender]>([
  ["$138.46 by card", byCard()],
  ["$136.96 by check", { type: "CHECK", number: "77" }],
  ["$136.96 in cash", { type: "CASH" }],
])(
  "when the app ends over %s, its cashier is told to check, and no card that the account may have is cancelled",
  async (what, tender) => {
    const { pay, books, getState } = start();
    // With the answer lost and the account unreadable, the payment stays unsettled in the device's
    // journal.
    demo.faults.add({ kind: "lose", path: RECORDING });
    demo.faults.add(READING);
    await pay(tender);
    const { actions } = openRegister(demo); // the app is started again
    // Hands the old register's journal to the new one, as a restart would find it.
    actions.updateOffline(getState().offline);
    // Goes through the journal, which leads to one alert naming the account, the amount and the
    // tender.
    await actions.settleSales();
    expect(jest.mocked(systemAlert).mock.calls.map(([title, text]) => [title, text])).toEqual([
      [
        "Payment Not Confirmed",
        `The app was closed while the account of Alder Bay Elementary was being paid. Check whether it has got the ${what} before you take them again.`,
      ],
    ]);
    // The server had recorded the payment, so cancelling the card would have taken back money that
    // the account counts as paid.
    expect(books().cards).toEqual(tender.type === "CARD" ? ["succeeded"] : []);
  },
);

test("a wrong, a declined and an unanswered card are told apart, and record nothing", async () => {
  const { pay, books } = start();
  // "4242" is too short to be a card number, so it comes back as wrong; the other is a full number
  // that gets declined.
  expect([await pay(byCard("4242")), await pay(byCard(testCards.declined.number))]).toEqual(["wrong card", "declined"]);
  // Loses the answer to the charge itself, not to the recording, so whether the card was charged
  // stays open.
  demo.faults.add({ kind: "lose", path: "terminal/checkout/manual/confirm" });
  expect(await pay(byCard())).toBe("maybe charged");
  expect(books().payments).toEqual([]);
});
