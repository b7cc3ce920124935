/*
 * Runs `generateTicket` against a demo back office, once for each way it may treat a repeated
 * `UNIQUE_ID`: first a sale that goes through, then one whose answer is lost.
 */
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { startDemo } from "../../demo/server";
import { openRegister } from "../../tests/openRegister";
import { generateTicket } from "./generateTicket";

test.each([undefined, "made", "refused"] as const)(
  "an order whose answer is lost is one ticket after the next try, where a second one would be %s",
  async (repeats) => {
    const demo = await startDemo({ habits: { repeats } });
    openRegister(demo);
    const asked = jest.spyOn(globalThis, "fetch").mockClear();
    const order = { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS: [exampleLine(exampleProducts.latte)], DISCOUNTS: [] };
    // The name differs by case because `tries` outlasts each of them: a known one would be looked
    // up first, which costs a second request.
    await generateTicket({ ...order, UNIQUE_ID: `tick_sold_${repeats}` });
    expect(asked).toHaveBeenCalledTimes(1); // an ordinary sale pays nothing for it

    const lost = { ...order, UNIQUE_ID: `tick_lost_${repeats}` };
    demo.faults.add({ kind: "lose", method: "POST", path: "tickets", count: 1 });
    await expect(generateTicket(lost)).rejects.toThrow();
    expect((await generateTicket(lost)).UNIQUE_ID).toBe(lost.UNIQUE_ID);
    // The sale and the lost order; the retry added none.
    expect(demo.office.tickets.list()).toHaveLength(2);
    await demo.close();
  },
);
