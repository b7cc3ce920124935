/*
 * Sells sixty tickets and checks that `fetchTicketsSince` finds them all in few requests, however
 * the demo back office pages a search by date.
 */
import { MINUTE } from "@/records/common";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { startDemo } from "../../demo/server";
import { openRegister } from "../../tests/openRegister";
import { fetchTicketsSince } from "./kitchen";

test.each([undefined, "whole", "oldest first"] as const)(
  "all that the kitchen got during an outage is found, and little is asked for it, where a search comes %s",
  async (byDate) => {
    const demo = await startDemo({ habits: { byDate, emptyAsNull: true } });
    openRegister(demo);
    const start = Date.now();
    // Nothing is sent after a minute from now, so the first read brings nothing and ends the
    // search.
    expect(await fetchTicketsSince(start + MINUTE)).toEqual([]);
    const sold: number[] = [];
    for (let sale = 0; sale < 60; sale++) {
      const ITEMS = [exampleLine(exampleProducts.latte)];
      const { data } = await demo.ask("POST", "tickets", { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS, DISCOUNTS: [] });
      await demo.ask("POST", `tickets/${data.ID}`, {});
      // Puts the newest first, the order in which the result is sorted.
      sold.unshift(data.ID);
    }
    const asked = jest.spyOn(globalThis, "fetch").mockClear();
    // One millisecond earlier, as the search asks for what came after the given time.
    const found = await fetchTicketsSince(start - 1);
    expect(found.map(({ ID }) => ID)).toEqual(sold);
    expect(asked.mock.calls.length).toBeLessThan(8);
    await demo.close();
  },
);
