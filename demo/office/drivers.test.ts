/*
 * Plays whole driver shifts against a running demo, through its requests, and then checks where
 * tips and cash ended up. Each shift keeps one order: sign on, sell, claim, start the run, end it,
 * sign off. With driver banking, signing off takes two requests: the first shows the driver's
 * drawer, the second hands in an amount worked out from it.
 */
import { fetchTipLineItem } from "@/pricing/lines";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleLine } from "@/records/examples/tickets";
import { inCash, sell } from "../../tests/pastSales";
import { payOutTips } from "../../tests/payOutTips";
import { townAddresses } from "../seed/addresses";
import { type Demo, startDemo } from "../server";

const { manager, barista } = exampleEmployees;

let demo: Demo;
// Each test starts its own demo, because the tests change settings and move cash in the drawers.
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => demo.close());

/** The reply's data. */
async function ask(line: string, body: object = {}) {
  const [method, path] = line.split(" ");
  const reply = await demo.ask(method!, path!, body);
  // A refused step fails the test here, with the refusal's message, instead of as a puzzling sum
  // further down.
  if (!reply.success) throw new Error(reply.message);
  return reply.data;
}

test.each(["0", "1"])(
  "the tip of a delivery is its driver's, once, with driver banking at %s",
  async (DRIVER_BANKING) => {
    const { ID, SETTINGS } = demo.office.settings.get(exampleLocation.ID)!;
    // `put` replaces the whole record, so the other settings are copied along.
    demo.office.settings.put({ ID, SETTINGS: { ...SETTINGS, DRIVER_BANKING } });
    const DRAWER_ID = demo.office.drawers.list()[0]!.ID;
    await ask("POST delivery/driver", { PIN: barista.PIN, COLOR: "123456", DRAWER_ID });
    // The manager takes the money at the counter.
    const order = await sell(demo, [(...sale) => ({ ...inCash(...sale), AMOUNT_TIP: 300 })], {
      ITEMS: [exampleLine(), fetchTipLineItem(300)],
      EMPLOYEE_ID: manager.ID,
      TICKET_TYPE_ID: exampleOrderTypes.delivery.ID,
      DELIVERY: { ADDRESS: townAddresses[0]!, PAY_AT_DOOR: 0 },
    });
    await ask("POST delivery/claim", { ORDERS: [order.DELIVERY!.ID], EMPLOYEE_ID: barista.ID });
    await ask(`POST delivery/run/${barista.ID}`);
    // The bank lists only orders that have a `DATE_DELIVERED`, so the run must be over before
    // `ORDERS[0]` is read below.
    await ask(`DELETE delivery/run/${barista.ID}`);
    const { DRAWER } = await ask("DELETE delivery/driver", { PIN: barista.PIN });
    const kept = DRAWER ? DRAWER.ORDERS[0].TIP : 0;
    if (DRAWER) {
      // `settleBank` refuses any amount but the starting cash less tip and delivery pay.
      const AMOUNT = DRAWER.AMOUNT_OPEN - kept - DRAWER.ORDERS[0].DELIVERY_COMPENSATION;
      await ask("DELETE delivery/driver", { PIN: barista.PIN, AMOUNT, DRAWER_ID });
    }
    for (const { PIN } of [barista, manager]) await ask("POST team/clock", { PIN });
    // With banking the driver keeps 300 and settling notes it on the time card, so 300 + 0;
    // without it, 0 + 300. A tip paid twice would give 600.
    expect([kept + (await payOutTips(demo, barista)), await payOutTips(demo, manager)]).toEqual([300, 0]);
  },
);

test.each([
  ["", 866],
  [", and for an order without tax", 800],
])("a driver who pays back what is due is neither over nor short, and the cash is counted once%s", async (_, due) => {
  const { ID, SETTINGS } = demo.office.settings.get(exampleLocation.ID)!;
  demo.office.settings.put({ ID, SETTINGS: { ...SETTINGS, DRIVER_BANKING: "1" } });
  const DRAWER_ID = demo.office.drawers.list()[0]!.ID;
  await ask("POST delivery/driver", { PIN: barista.PIN, COLOR: "123456", DRAWER_ID });
  const delivery = {
    TICKET_TYPE_ID: exampleOrderTypes.delivery.ID,
    DELIVERY: { ADDRESS: townAddresses[0], PAY_AT_DOOR: 1 },
  };
  // Sold without a payment, so the whole price is due at the door.
  const order = await sell(demo, [], delivery);
  // Without its tax of 66, the order costs 800 instead of 866.
  if (due < 866) await ask("PATCH tickets/tax/status", { TAX: false, ID: order.UNIQUE_ID });
  await ask("POST delivery/claim", { ORDERS: [order.DELIVERY!.ID], EMPLOYEE_ID: barista.ID });
  await ask(`POST delivery/run/${barista.ID}`);
  await ask(`DELETE delivery/run/${barista.ID}`);
  // A counter sale of 866 that must not mix with the driver's cash.
  await sell(demo, [inCash]);

  const { DRAWER } = await ask("DELETE delivery/driver", { PIN: barista.PIN });
  const earned = DRAWER.ORDERS[0].DELIVERY_COMPENSATION;
  await ask("DELETE delivery/driver", { PIN: barista.PIN, AMOUNT: DRAWER.AMOUNT_OPEN - earned, DRAWER_ID });

  const today = { START_EPOCH: Date.now() - 3_600_000 * 4, END_EPOCH: Date.now() };
  const { BREAKDOWN, TOTALS } = await ask("POST report/cashdrawers", today);
  const driver = BREAKDOWN.find(({ DEVICE_NAME }: { DEVICE_NAME: string }) => DEVICE_NAME?.startsWith("Driver"));
  // Pay above 0 shows that the deduction is really put to the test.
  expect([earned > 0, driver]).toMatchObject([true, { DIFFERENCE: 0, AMOUNT_DEPOSIT: 0 }]);
  // What the café began with, and twice a latte and a cookie.
  expect(TOTALS).toMatchObject({ TOTAL_COLLECTED: due + 866, AMOUNT_EXPECTED: 20_000 + due + 866 - earned });
  // The drawer's own record must agree with the report.
  expect(demo.office.drawers.get(DRAWER_ID)).toMatchObject({ AMOUNT_EXPECTED: TOTALS.AMOUNT_EXPECTED });
});
