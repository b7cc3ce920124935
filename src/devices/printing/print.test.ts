/*
 * Drives receipt, kitchen and drawer printing through a real register store and the printers of a
 * demo server started anew for each test. The print functions put jobs in the store as running
 * prints; a job that fails moves to the failed prints, which a test reads through `failed`, while
 * `papers` tells what came out. Awaiting a print function only means that its jobs are started, so
 * tests await the returned jobs, or poll, before they look. Where timing matters, the clock and
 * the TCP connection are replaced, and must be restored afterwards.
 */
import net from "node:net";
import * as platform from "@/platform/alert";
import * as tcp from "@/platform/tcp";
import { exampleDevices } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { LegacyPrinter } from "@/records/printers";
import type { TicketRecord } from "@/records/tickets";
import { updatePrinters } from "@/store/slices/hardware";
import { updateTicketData } from "@/store/slices/tickets";
import { type Demo, startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { connectPrinters } from "../../../tests/paper";
import { until } from "../../../tests/until";
import {
  openCashDrawer,
  printNetworkReceipt,
  printNetworkReceiptOnly,
  printOnRequest,
  printWifiMakeTicket,
} from "./print";
import { dismissPrints, printAgain } from "./printJob";

let demo: Demo;
let register: ReturnType<typeof openRegister>;
beforeEach(async () => {
  jest.spyOn(console, "log").mockImplementation(() => {}); // failures are logged, too
  demo = await startDemo();
  connectPrinters(demo);
  register = openRegister(demo);
  register.dispatch(updatePrinters(demo.office.printers.list()));
});
afterEach(() => demo.close());

const failed = () => register.getState().hardware.failedPrints;

/** Changes printers of the location, by their id: 11 prints this register's receipts, 12 in its kitchen. */
const change = (changes: Record<number, Partial<LegacyPrinter>>) =>
  register.dispatch(
    updatePrinters(register.getState().hardware.printers.map((printer) => ({ ...printer, ...changes[printer.ID] }))),
  );

/** The tickets on the paper of each printer, by number; "…" marks one that wasn't cut off. */
async function papers() {
  // The register comes first: a job ends when its bytes are handed over, and the printer may still
  // be busy with them. Asked the other way round, a printer could look idle just before its next
  // slip.
  await until(() => register.getState().hardware.runningPrints.length === 0);
  await until(() => !demo.printers.some(({ isBusy }) => isBusy));
  // Slips are kept newest first, so reversing gives the order of printing.
  return demo.printers
    .slice(0, 3)
    .map(({ slips }) => slips.map(({ TEXT, CUT }) => `${/#(\d+)/.exec(TEXT)?.[1]}${CUT ? "" : "…"}`).reverse());
}

const sale = (TICKET_NUMBER: number, more: Partial<TicketRecord> = {}) => examplePaidTicket({ TICKET_NUMBER, ...more });

test("prints every slip once, in its order and to its end, also on a slow printer and in a rush", async () => {
  await demo.printers[0]!.setState("slow");
  const numbers = Array.from({ length: 8 }, (_, at) => 10 + at);
  const jobs = numbers.map(async (number) => {
    // Order 10 gets ten lines and order 17 seventeen, so the slips differ in length.
    const ticket = sale(number, { ITEMS: Array.from({ length: number }, () => exampleLine()) });
    return [...(await printNetworkReceiptOnly(ticket.ID, ticket)), ...(await printWifiMakeTicket(ticket.ID, ticket))];
  });
  // The inner wait ends when all jobs are started, the outer one when each has its result.
  const results = await Promise.all((await Promise.all(jobs)).flat());
  // Eight orders, each with one receipt and one kitchen slip, make 16 jobs.
  expect(results).toEqual(Array(16).fill(true));
  const [counter, , kitchen] = await papers();
  expect([counter, kitchen]).toEqual([numbers.map(String), numbers.map(String)]);
  expect(demo.printers[0]!.slips.every(({ TEXT }) => TEXT.includes("Powered by"))).toBe(true);
  expect(failed()).toEqual([]);
});

test("never connects twice to a printer that does everything, the drawer included", async () => {
  const [counter] = demo.printers;
  await counter!.setState("exclusive");
  const connecting = jest.spyOn(tcp, "connectTcp");
  // Both records now share one address. Turns are kept by address and not by record, so receipts,
  // kitchen slips and the drawer all wait in one queue.
  change({ 11: { PRINT_PLACED: 1 }, 12: { IP_ADDRESS: counter!.address } });
  for (const number of [41, 42]) await printNetworkReceipt(number, sale(number), { placed: true });
  await openCashDrawer();
  await until(() => counter!.slips.length === 5);
  // Two orders with two slips each, and the drawer: 2 × 2 + 1 = 5. A refused connection would be
  // tried again and counted as a sixth.
  expect(connecting).toHaveBeenCalledTimes(5);
  connecting.mockRestore();
  expect(failed()).toEqual([]);
});

test("says what a printer didn't print, and prints it again there alone", async () => {
  const [counter, , kitchen] = demo.printers;
  await counter!.setState("dying");
  await kitchen!.setState("refusing");
  for (const number of [41, 42]) {
    const ticket = sale(number);
    const jobs = [printNetworkReceiptOnly(ticket.ID, ticket), printWifiMakeTicket(ticket.ID, ticket)];
    // A failed job resolves to false and doesn't reject, so one failure can't hide the result of
    // the other.
    expect(await Promise.all((await Promise.all(jobs)).flat())).toEqual([false, false]);
  }
  const owed = (name: string) => failed().filter(({ printer }) => printer.NAME === name);
  // Nobody wants it when its order is cancelled, unless it was cancelled already.
  expect(failed().every(({ ticket }) => ticket)).toBe(true);
  // A job carries its order's ID only if the order isn't voided when it starts.
  const cancelled = sale(40, { DATE_VOIDED: 1 });
  await Promise.all(await printWifiMakeTicket(cancelled.ID, cancelled));
  expect(failed().at(-1)!.ticket).toBeUndefined();
  dismissPrints(failed().slice(-1));
  expect(owed("Kitchen").map(({ what }) => what)).toEqual(["#41", "#42"]);
  await printAgain(owed("Kitchen"));
  // Two orders at two printers. A repeated failure updates its notice in place and adds none.
  expect(failed()).toHaveLength(4); // it is still off

  await kitchen!.setState("online");
  await printAgain(owed("Kitchen"));
  expect(failed().map(({ printer, what }) => [printer.NAME, what])).toEqual([
    ["Receipts", "#41"],
    ["Receipts", "#42"],
  ]);
  expect((await papers())[2]).toEqual(["41", "42"]);

  // A restart while it prints again can't tell either whether it came out. What is dismissed meanwhile stays away.
  await counter!.setState("slow");
  // Not awaited, so that the state can be read while #41 is under way.
  const printing = printAgain(failed());
  await until(() => counter!.isBusy);
  const { runningPrints } = register.getState().hardware;
  expect(runningPrints).toMatchObject([{ what: "#41", problem: expect.stringContaining("interrupted") }]);
  // This drops #42 while #41 prints. Before each print, `printAgain` looks whether its notice
  // still exists, and skips it if not.
  dismissPrints(failed().slice(1));
  await printing;
  expect(failed()).toEqual([]);
  // The earlier failures may have left slips that weren't cut off, so just the whole ones count.
  expect((await papers())[0]!.filter((number) => !number.includes("…"))).toEqual(["41"]);
});

test("a printer that is off, or out of paper half-way, is waited for once, and what may yet come out is told apart", async () => {
  let now = Date.now();
  jest.spyOn(Date, "now").mockImplementation(() => now);
  const giveUp = async (): Promise<never> => {
    // Ten seconds is past the two that still pass for a refusal. Without this step the failure
    // would look like a busy printer, and the connection would be tried again.
    now += 10_000;
    throw new Error("No answer");
  };
  // Here the connection succeeds and only its end fails, so the slip may lie in the printer.
  const reached = { write: () => {}, end: giveUp };
  for (const [connect, problem] of [
    [giveUp, undefined],
    [async () => reached, expect.stringContaining("look whether it came out")],
  ] as const) {
    const connecting = jest.spyOn(tcp, "connectTcp").mockImplementation(connect);
    const orders = [41, 42, 43].map((number) => printWifiMakeTicket(number, sale(number)));
    await Promise.all((await Promise.all(orders)).flat());
    // All three were queued before the first failed. That failure raises the silence count of the
    // address, and the other two fail without connecting.
    expect(connecting).toHaveBeenCalledTimes(1);
    expect(failed().map((print) => print.problem)).toEqual([problem, undefined, undefined]);

    await printAgain(failed()); // asks anew, and stops at the first
    // The new try notes the current silence count, so #41 connects again. Its failure ends the
    // round before #42.
    expect(connecting).toHaveBeenCalledTimes(2);
    dismissPrints(failed());
    connecting.mockRestore();
  }
  jest.restoreAllMocks();
});

test("prints an order on this device's printers that want it", async () => {
  const table = { TICKET_TYPE_TYPE: "TABLE" };
  const both = { 11: { PRINT_PLACED: 1 }, 12: { PRINT_PLACED: 1 } } as const;
  const cases: [
    changes: Parameters<typeof change>[0],
    sale: Partial<TicketRecord>,
    counter: number,
    kitchen: number,
  ][] = [
    [{}, {}, 0, 1],
    [both, {}, 1, 1],
    [both, table, 0, 1], // its receipt comes when it pays
    [{ 12: { DISABLED: 1 } }, {}, 0, 0],
    [{ 12: { PRINT_PLACED: 0 } }, {}, 0, 0],
    [{ 12: { PLATFORMS: '["WEB"]' } }, {}, 0, 0],
    [{ 12: { PLATFORMS: "[]", TYPES: "[1,2]" } }, {}, 0, 1],
    [{ 12: { TYPES: "[2]" } }, {}, 0, 0],
    [{ 12: { TYPES: "[999]", CATEGORIES: '["999"]', TARGET_DEVICE_ID: 999 } }, {}, 0, 1], // all that it names is gone
    [{ 12: { CATEGORIES: "[5]" } }, {}, 0, 0],
    [{}, { DEVICE_ID: exampleDevices.bar.ID }, 0, 0],
  ];
  for (const [at, [changes, fields, counter, kitchen]] of cases.entries()) {
    // Changes are merged into the printers in the store, so each case has to start from the
    // original records.
    register.dispatch(updatePrinters(demo.office.printers.list()));
    change(changes);
    const ticket = sale(100 + at, fields);
    register.dispatch(updateTicketData([ticket]));
    // Without a ticket it is looked up in the store: odd cases pass its ID, even ones its
    // UNIQUE_ID.
    await printNetworkReceipt(at % 2 ? ticket.ID : ticket.UNIQUE_ID, null, { placed: true, isKitchenSend: true });
    // Paper piles up over the cases, so each counts its own number alone: case 3 looks for "103".
    const printed = (await papers()).map((numbers) => numbers.filter((number) => number === `${100 + at}`).length);
    expect([at, ...printed]).toEqual([at, counter, 0, kitchen]);
  }
  await printNetworkReceipt("tick_gone", null, { placed: true }); // deleted meanwhile
});

test("reprints a kitchen ticket also where the kitchen has no printer", async () => {
  const ticket = sale(42, { ITEMS: [exampleLine(exampleProducts.latte, { QUANTITY: 2 })] });
  register.dispatch(updatePrinters(demo.office.printers.filter(({ ID }) => ID !== 12)));
  // A reprint copies this printer's way of printing, not its address: the slips still come out at
  // this device's own printer.
  change({ 22: { PRINT_SEPARATE_ITEMS: 1 } }); // the first kitchen printer elsewhere
  await printWifiMakeTicket(ticket.ID, ticket);
  expect(await papers()).toEqual([[], [], []]);
  await printWifiMakeTicket(ticket.ID, ticket, false, true);
  expect(await papers()).toEqual([["42", "42"], [], []]);
  expect(demo.printers[0]!.slips[0]!.TEXT).toContain("(2/2)");
});

test("what somebody asks for here is printed whoever took the order, or they are told that nobody prints it", async () => {
  const alert = jest.spyOn(platform, "systemAlert").mockImplementation(() => {});
  const begun = sale(42, { DEVICE_ID: exampleDevices.bar.ID });
  // The order as it stands fits no receipt printer now; the second try, under this device's ID,
  // does.
  change({ 11: { TARGET_DEVICE_ID: exampleDevices.front.ID } });
  for (const type of ["RECEIPT", "MAKE"] as const) {
    expect(await Promise.all(await printOnRequest(type, begun))).toEqual([true]);
  }
  expect(await papers()).toEqual([["42"], [], ["42"]]);
  // This setting rules the order out under either device, so both tries find nothing and the alert
  // follows.
  change({ 11: { TYPES: "[2]" } });
  expect(await Promise.all(await printOnRequest("RECEIPT", begun))).toEqual([false]);
  expect(alert).toHaveBeenCalledWith("Not Printed", expect.any(String));
  alert.mockRestore();
});

test("opens this device's cash drawer, also while another register prints there", async () => {
  const [counter] = demo.printers;
  await counter!.setState("exclusive");
  const other = net.connect(counter!.port, "127.0.0.1");
  await until(() => counter!.isBusy);
  await openCashDrawer();
  // The drawer's first try fails while the other connection is open; the next follows half a
  // second later and gets through.
  setTimeout(() => other.end(), 50); // it has been refused by then
  await until(() => demo.printers[0]!.slips.length > 0);
  expect(demo.printers.map(({ slips }) => slips.map(({ DRAWER }) => DRAWER))).toEqual([[1], [], [], []]);
});

test("a drawer stays shut where its printer was busy until long after the tap", async () => {
  let now = Date.now();
  jest.spyOn(Date, "now").mockImplementation(() => now);
  let finish = () => {};
  const isPrinted = new Promise<void>((resolve) => (finish = resolve));
  const connecting = jest.spyOn(tcp, "connectTcp").mockResolvedValue({ write: () => {}, end: () => isPrinted });
  // This job holds the turn at the address until `finish` is called, so the drawer has to wait
  // behind it.
  const [receipt] = await printNetworkReceiptOnly(41, sale(41));
  await openCashDrawer();
  // The drawer's limit is the time of the tap plus 10,000 ms, and must still lie ahead. Exactly at
  // the limit it is too late.
  now += 10_000;
  finish();
  await receipt;
  // Gives the waiting drawer its turn first; otherwise the count could be right merely because it
  // hadn't run yet.
  await new Promise(setImmediate);
  expect(connecting).toHaveBeenCalledTimes(1);
  jest.restoreAllMocks();
});
