import { get } from "node:http";
import { exampleLine } from "@/records/examples/tickets";
import { until } from "../tests/until";
import { type Demo, startDemo } from "./server";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

const sale = (UNIQUE_ID: string) =>
  demo.ask("POST", "tickets", { NAME: "Ada", ITEMS: [exampleLine()], UNIQUE_ID, TICKET_TYPE_ID: 1 });
const exists = (id: string) => Boolean(demo.office.tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === id));

test("fails as asked, as often as asked, and only where it should", async () => {
  demo.faults.add({ kind: "lose", path: "tickets", method: "POST", count: 1 });
  await expect(sale("tick_lost")).rejects.toThrow("terminated");
  expect(exists("tick_lost")).toBe(true);
  expect(await sale("tick_lost")).toMatchObject({ success: true });

  demo.faults.add({ kind: "unreachable", path: "tick*", count: 1 });
  await expect(sale("tick_unsent")).rejects.toThrow("fetch failed");
  demo.faults.add({ kind: "refuse", path: "tickets", error: "PRODUCT_OUT_OF_STOCK", count: 1 });
  expect(await sale("tick_unsent")).toEqual({ success: false, error: "PRODUCT_OUT_OF_STOCK" });
  expect(exists("tick_unsent")).toBe(false);

  const undo = demo.faults.add({ kind: "garble", path: "tickets" });
  await expect(sale("tick_garbled")).rejects.toThrow("JSON");
  expect(await demo.ask("GET", "readers")).toMatchObject({ success: true });
  undo();
  expect(await sale("tick_good")).toMatchObject({ success: true });
});

test("holds an answer back until the fault is taken back", async () => {
  const release = demo.faults.add({ kind: "hold", path: "tickets", count: 1 });
  let answered = false;
  const held = sale("tick_held").then(() => {
    answered = true;
  });
  await until(() => exists("tick_held"));
  await sale("tick_next");
  expect(answered).toBe(false);
  release();
  await held;
});

test("another site's page can't touch the till", async () => {
  const drop = (origin: string) =>
    fetch(`${demo.url}/demo/faults/drop`, { method: "POST", headers: { origin }, redirect: "manual" });
  expect([(await drop("http://evil.example")).status, (await drop(demo.url)).status]).toEqual([403, 303]);
});

test("one tablet has no internet, or none has, and the pages of the counter still answer", async () => {
  const kitchen = `kitchen.localhost:${demo.port}`;
  const ask = (host: string, path = "/api/readers") =>
    new Promise<number | undefined>((resolve) => {
      const request = get({ port: demo.port, path, headers: { host } }, (reply) => resolve(reply.resume().statusCode));
      request.on("error", () => resolve(undefined));
    });
  const socket = (host: string) => ask(host, "/socket.io/?EIO=4&transport=polling");
  const press = (button: string, address: string) =>
    fetch(`${demo.url}/demo/faults/${button}`, { method: "POST", body: new URLSearchParams({ address }) });
  const reached = async () => [await ask(kitchen), await socket(kitchen), await ask(`localhost:${demo.port}`)];
  expect(await reached()).toEqual([200, 200, 200]);

  expect(await (await press("cut", kitchen)).text()).toContain(`(${kitchen}): no internet`);
  expect(await reached()).toEqual([undefined, 403, 200]);
  expect(await ask(kitchen, "/printers")).toBe(200);
  await press("mend", kitchen);
  await press("cut", "everybody");
  expect(await reached()).toEqual([undefined, 403, undefined]);
  await press("mend", "everybody");
  expect(await reached()).toEqual([200, 200, 200]);
});
