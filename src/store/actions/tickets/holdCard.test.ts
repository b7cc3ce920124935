import { exampleReader } from "@/records/examples/devices";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import type { Collected } from "./holdCard";

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(async () => {
  demo.faults.clear();
  await allAnswered(); // or a cancellation reaches the next test's reader
  await demo.close();
});

const isAsking = () => demo.reader().action?.status === "in_progress";

function collect(kind: "internet" | "front" | "none" = "internet") {
  const { actions } = openRegister(demo, { deviceSettings: kind === "none" ? {} : { WIFI_READER: demo.reader().id } });
  if (kind === "front") actions.updateCardReaders([{ ...exampleReader, MODE: "FRONT" }]);
  const outcomes: Collected[] = [];
  const start = () => actions.collectCardToHold((outcome) => outcomes.push(outcome));
  return { outcomes, start, cancel: start() };
}

test.each(["internet", "front"] as const)("the %s reader holds only a card that can be charged", async (kind) => {
  const { outcomes, start } = collect(kind);
  await until(isAsking);
  demo.reader().decline();
  await until(() => outcomes.length === 1);
  start();
  await until(isAsking);
  demo.reader().tap();
  await until(() => outcomes.length === 2);
  expect(outcomes).toEqual([{ problem: "DECLINED" }, { card: expect.stringMatching(/^pm_/) }]);
  const charge = { LOCATION_ID: 12, AMOUNT: 500, PAYMENT: (outcomes[1] as { card: string }).card };
  expect(await demo.ask("POST", "terminal/checkout/saved", charge)).toMatchObject({
    data: { status: "requires_capture" },
  });
});

test.each(["internet", "front"] as const)("cancelling frees the %s reader", async (kind) => {
  const { cancel, outcomes } = collect(kind);
  await until(isAsking);
  cancel();
  await until(() => !isAsking());
  expect(outcomes).toEqual([]);
});

test("a reader that tells no more than its action's status is freed, and a card that it has refused is noticed", async () => {
  const { fetch } = globalThis;
  const spy = jest.spyOn(globalThis, "fetch").mockImplementation(async (address, init) => {
    const { data, ...reply } = await (await fetch(address, init)).json();
    const action = data?.action && { status: data.action.status };
    return Response.json({ ...reply, data: action ? { ...data, action } : data });
  });
  const { cancel, outcomes, start } = collect();
  await until(isAsking);
  cancel();
  await until(() => !isAsking());
  start();
  await until(isAsking);
  const { id } = demo.reader();
  const reader = demo.office.readers.get(id)!;
  demo.office.readers.put({ ...reader, action: { ...reader.action!, status: "failed" } }); // before a card came
  await until(() => outcomes.length);
  expect(outcomes).toEqual([{ problem: "ENDED" }]);
  spy.mockRestore();
});

test("a setup that reaches the reader after its cancellation doesn't take the next customer's card", async () => {
  const release = demo.faults.add({ kind: "hold", method: "POST", path: "terminal/setup" });
  const { cancel, outcomes } = collect();
  await until(isAsking);
  const { action } = demo.reader();
  cancel();
  await until(() => !isAsking());
  demo.office.readers.put({ ID: demo.reader().id, DEVICE_ID: 1, action });
  release();
  await until(() => !isAsking());
  expect(outcomes).toEqual([]);
});

test("a lost answer frees the reader and says so", async () => {
  demo.faults.add({ kind: "lose", method: "POST", path: "terminal/setup" });
  const { outcomes } = collect();
  await until(() => outcomes.length > 0 && !isAsking());
  expect(outcomes).toEqual([{ problem: "NOT_STARTED" }]);
});

test("another register's payment on the same reader is left alone", async () => {
  const { cancel, outcomes, start } = collect();
  await until(isAsking);
  await demo.ask("POST", `terminal/reader/${demo.reader().id}/cancel`);
  const { data } = await demo.ask("POST", "terminal/checkout/wifi/v2", { TOTAL: 500 });
  await demo.ask("POST", "terminal/process", { READER_ID: demo.reader().id, PAYMENT_ID: data.id });
  cancel();
  start(); // waits for that cancellation
  await until(() => outcomes.length > 0);
  expect(outcomes).toEqual([{ problem: "NOT_STARTED" }]);
  expect(demo.reader().action).toMatchObject({ payment: data.id, status: "in_progress" });
});

test("without a reader it says so", () => {
  expect(collect("none").outcomes).toEqual([{ problem: "NO_READER" }]);
});
