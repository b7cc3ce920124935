import { createCardToken } from "@/backoffice/cardProcessor";
import { exampleRawCard } from "@/records/examples/customers";
import { startDemo } from "../../../../../demo/server";
import { openRegister } from "../../../../../tests/openRegister";
import { until } from "../../../../../tests/until";

test("a charge whose answer is lost is taken back, although the next try is refused", async () => {
  const demo = await startDemo();
  const { actions, getState } = openRegister(demo);
  const path = "terminal/checkout/manual/confirm";
  for (const kind of ["lose", "refuse"] as const) demo.faults.add({ kind, path, count: 1 });
  const { token } = await createCardToken(exampleRawCard());
  await expect(actions.chargeCard("tick_1", path, { AMOUNT: 500, CARD: { token: token!.id } })).rejects.toBeTruthy();
  const { status, id } = demo.office.intents.list().at(-1)!;
  expect(status).toBe("requires_capture");
  actions.leaveSale("tick_1");
  await until(() => demo.office.intents.get(id)!.status === "canceled");
  await until(() => getState().offline.journal.length === 0);
  await demo.close();
});
