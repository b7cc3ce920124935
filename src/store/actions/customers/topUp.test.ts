import { systemAlert } from "@/platform/alert";
import { HOUR } from "@/records/common";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => {
  jest.restoreAllMocks();
  return demo.close();
});

/** What a register adds to a gift card, and what has come to it so far. */
function start() {
  const register = openRegister(demo);
  const card = demo.office.giftCards.get(1)!;
  const added = () => demo.office.giftCards.get(1)!.BALANCE - card.BALANCE;
  const add = () =>
    register.actions.topUpCard(card, 1000).then(
      ({ BALANCE }) => BALANCE - card.BALANCE,
      () => "failed",
    );
  return { ...register, add, added };
}

const fail = (kind: "lose" | "unreachable" | "hold", count?: number) =>
  demo.faults.add({ kind, method: "PATCH", path: "cards/*", count });
const later = (ms: number) => {
  const { now } = Date;
  jest.spyOn(Date, "now").mockImplementation(() => now() + ms);
};
/** The card can be read before the change, and not after it. */
const blind = () => {
  const reading = { method: "GET", path: "cards/*" };
  demo.faults.add({ kind: "hold", ...reading, count: 1, delay: 0 });
  return demo.faults.add({ kind: "unreachable", ...reading });
};

test("an amount whose answer is lost is added once, and can be added again on purpose", async () => {
  const { add, added, getState } = start();
  fail("unreachable", 1);
  expect(await add()).toBe("failed");
  const mend = fail("lose");
  expect(await add()).toBe(1000);
  const see = blind();
  expect(await add()).toBe("failed");
  see();
  expect(await add()).toBe(2000);
  mend();
  expect([await add(), added()]).toEqual([3000, 3000]);
  expect(getState().offline.journal).toEqual([]);
});

test("an amount whose answer is lost is added once, though another card has its turn before it is tried again", async () => {
  const { add, added, actions } = start();
  fail("lose", 1);
  const see = blind();
  expect(await add()).toBe("failed");
  see();
  await actions.topUpCard(demo.office.giftCards.get(2)!, 500);
  later(HOUR / 2);
  expect([await add(), added()]).toEqual([1000, 1000]);
});

test("nothing is added again while the first answer is late, though the card was closed and opened again", async () => {
  const { add, added } = start();
  const release = fail("hold");
  const first = add();
  await until(added);
  const second = add();
  release();
  expect([await first, await second, added()]).toEqual([1000, 1000, 1000]);
});

test("an amount that another register has added isn't taken for a try of hours ago", async () => {
  const { add, added } = start();
  fail("unreachable", 1);
  expect(await add()).toBe("failed");
  await demo.ask("PATCH", "cards/device/gift/1", { AMOUNT: 1000 });
  later(2 * HOUR);
  expect([await add(), added()]).toEqual([2000, 2000]);
});

test.each(["hold", "lose"] as const)("after a restart its end (%s) is told as unknown", async (kind) => {
  const { add, added, getState } = start();
  const mend = [fail(kind), blind()];
  const adding = add();
  await until(added);
  if (kind === "lose") await adding;
  const { offline } = getState();
  for (const each of mend) each();
  await adding;

  const { actions, getState: read } = openRegister(demo);
  actions.updateOffline(offline);
  await actions.settleSales();
  const [title, text, buttons] = jest.mocked(systemAlert).mock.lastCall!;
  expect([title, text]).toEqual(["Balance Not Confirmed", expect.stringContaining("$10.00")]);
  buttons![0]!.onPress!();
  expect(read().offline.journal).toEqual([]);
});
