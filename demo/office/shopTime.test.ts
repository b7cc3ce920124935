/** @jest-environment ./tests/newYork.js */
import { HOUR, MINUTE } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import type { TicketRecord } from "@/records/tickets";
import { fakeDate } from "../../tests/fakeDate";
import { inCash, sell } from "../../tests/pastSales";
import { findLocation } from "../call";
import { townAddresses } from "../seed/addresses";
import { seedSavedOrders } from "../seed/savedOrders";
import { startDemo } from "../server";

test("a café's evening is its own where the server has the next morning", async () => {
  const evening = Date.UTC(2026, 6, 2, 9, 30); // 11:30 PM in Honolulu, 5:30 AM in New York
  const midnight = evening + HOUR / 2;
  jest.replaceProperty(findLocation(exampleLocation.ID)!, "TIMEZONE", "Pacific/Honolulu");
  fakeDate(evening - 7 * HOUR);
  const demo = await startDemo();
  const ask = async (method: string, path: string, body?: object) => (await demo.ask(method, path, body)).data;
  const { PIN, ID } = exampleEmployees.barista;

  await ask("POST", "delivery/driver", { PIN, COLOR: "123456" });
  const order = await sell(demo, [inCash], {
    TICKET_TYPE_ID: exampleOrderTypes.delivery.ID,
    DELIVERY: { ADDRESS: townAddresses[0]!, PAY_AT_DOOR: 0 },
  });
  await ask("POST", "delivery/claim", { ORDERS: [order.DELIVERY!.ID], EMPLOYEE_ID: ID });
  await ask("POST", `delivery/run/${ID}`);
  await ask("DELETE", `delivery/run/${ID}`);
  jest.setSystemTime(evening);
  seedSavedOrders(demo.office);

  // Today's lists are still the last ones: a store bank waits for them, and not for tomorrow's.
  const runs: { DATE_START_BY: number }[] = await ask("GET", "checklists/instances/recent");
  expect(runs.map(({ DATE_START_BY }) => DATE_START_BY - midnight)).toEqual([-18 * HOUR, -6 * HOUR]);
  expect(await ask("POST", "team/clock/validate", { PIN })).toMatchObject({ shift: { EMPLOYEE_ID: ID } });
  const { deliveryRuns } = await ask("GET", "partner/cache?FORCE_FULL=true");
  expect(deliveryRuns).toHaveLength(1);
  const scheduled = demo.office.tickets.find(({ NAME }: TicketRecord) => NAME === "Rowing Club")!;
  expect(scheduled.DATE_SCHEDULED).toBe(midnight + 7 * HOUR + 30 * MINUTE);
  await demo.close();
  jest.useRealTimers();
});
