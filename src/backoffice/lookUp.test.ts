import type { TicketRecord } from "@/records/tickets";
import { type Demo, startDemo } from "../../demo/server";
import { openRegister } from "../../tests/openRegister";
import { inCash, sell } from "../../tests/pastSales";
import { lookUpTicket } from "./lookUp";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  openRegister(demo);
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

const finish = ({ UNIQUE_ID, ITEMS }: TicketRecord) =>
  demo.ask("POST", `tickets/${UNIQUE_ID}/lines`, { ITEMS: ITEMS.map(({ ID }) => ID) });

test.each([
  ["one that is open is there", async () => {}, true],
  ["so is one that is done", finish, true],
  ["one that was deleted isn't", ({ ID }: TicketRecord) => demo.office.tickets.remove(ID), false],
])("whatever a refusal says, the lists tell of a ticket: %s", async (_, change, isThere) => {
  const { ID, UNIQUE_ID } = await sell(demo, [inCash]);
  await change(demo.office.tickets.get(ID)!);
  for (const id of [ID, UNIQUE_ID]) {
    demo.faults.add({ kind: "refuse", path: "tickets/*", count: 1 });
    expect((await lookUpTicket(id))?.ID).toBe(isThere ? ID : undefined);
  }
});

test("nobody knows of a ticket while the lists can't be read either", async () => {
  demo.faults.add({ kind: "unreachable", path: "tickets", method: "GET" });
  await expect(lookUpTicket("tick_unknown")).rejects.toThrow("Network request failed");
});
