import { createCardToken } from "@/backoffice/cardProcessor";
import { systemAlert } from "@/platform/alert";
import { exampleRawCard } from "@/records/examples/customers";
import { startDemo } from "../../../../../demo/server";
import { hurry } from "../../../../../tests/hurry";
import { openRegister } from "../../../../../tests/openRegister";
import { until } from "../../../../../tests/until";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { setTimeout } = globalThis;
beforeAll(() => {
  const shorten = hurry(1000);
  globalThis.setTimeout = ((work: () => void, ms?: number) =>
    setTimeout(work, shorten(ms)).unref()) as typeof setTimeout;
});
afterAll(() => {
  globalThis.setTimeout = setTimeout;
});

test.each([
  { refusals: 1, status: "canceled", told: [] },
  { refusals: 3, status: "canceled", told: [] },
  { refusals: 9, status: "requires_capture", told: ["Card Payment Not Cancelled"] },
])("a charge whose answer is lost, and that is then refused $refusals times, ends $status", async (story) => {
  const demo = await startDemo();
  const { actions, getState } = openRegister(demo);
  actions.updateSocketConnected(true);
  const path = "terminal/checkout/manual/confirm";
  demo.faults.add({ kind: "lose", path, count: 1 });
  demo.faults.add({ kind: "refuse", path, count: story.refusals });
  const { token } = await createCardToken(exampleRawCard());
  await expect(actions.chargeCard("tick_1", path, { AMOUNT: 500, CARD: { token: token!.id } })).rejects.toBeTruthy();
  const charged = () => demo.office.intents.list().at(-1)!.status;
  expect(charged()).toBe("requires_capture");
  actions.leaveSale("tick_1");
  await until(() => getState().offline.journal.length + getState().offline.paymentIntents.length === 0);
  const told = jest.mocked(systemAlert).mock.calls.map(([title]) => title);
  expect({ ...story, status: charged(), told }).toEqual(story);
  await demo.close();
});
