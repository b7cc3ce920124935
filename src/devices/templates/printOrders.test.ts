/*
 * Runs whole print orders, from the links saved at a demo back office to the bytes that reach demo
 * printers. Before each test a new back office starts, a register opens on it and two receipt
 * printers are added; a test then adds its links or drawers and has the register fetch them before
 * it prints. The painter is replaced by one that notes each drawing in `drawn`, and fails for the
 * template in `broken`. Assertions therefore look at three places: what was drawn, what the
 * register kept as failed, and what came out of a printer.
 */
import { exampleDevices } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import { type Drawing, NO_FILTERS, type ReceiptAssignment } from "@/records/printers";
import type { TicketRecord } from "@/records/tickets";
import { updatePrinters } from "@/store/slices/hardware";
import { updateReceiptDevices } from "@/store/slices/receipt";
import { exampleTemplates } from "../../../demo/seed/templates";
import { type Demo, startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { connectPrinters } from "../../../tests/paper";
import { until } from "../../../tests/until";
import { PrintProblem, printAgain, send, setPainter } from "../printing/printJob";
import { Slip } from "../printing/Slip";
import { executeCashDrawerOpen, executeReceiptPrintOrder, type PrintOptions } from "./printOrders";

const { latte, cookie } = exampleProducts;
const { front, bar } = exampleDevices;

let demo: Demo;
let register: ReturnType<typeof openRegister>;
let drawn: (Drawing & { kind: "receipt" })[];
/** The template whose picture can't be made. */
let broken: number | null;

// Plain Node draws nothing: a line of text stands for the picture.
setPainter(async (printer, drawing) => {
  // Fails before anything is noted or sent, as a picture that can't be made would.
  if (drawing.kind !== "receipt" || drawing.template === broken) throw new PrintProblem("it is broken");
  // Noted before it is sent, so a drawing counts here even if the printer then refuses it.
  drawn.push(drawing);
  await send(printer, new Slip().print(drawing.ticket.ITEMS[0]!.NAME).cut().bytes);
});

const add = async (path: string, record: object) => (await demo.ask("POST", `receipts/${path}`, record)).data;
/**
 * The usual link ties template 1 to printer 1 with no filters. `more` comes last, so a test
 * overrides just the fields that it is about.
 */
const link = (more: Partial<ReceiptAssignment> = {}) =>
  add("devices", { RECEIPT_ID: 1, RECEIPT_PRINTER_ID: 1, ENABLED: 1, PRINT_ON_TICKET: 1, TOGGLE: NO_FILTERS, ...more });
/**
 * The fourth demo printer stands behind "Patio"; "Bar" is at the second one's address.
 */
const patio = () => demo.printers[3]!;
const failed = () => register.getState().hardware.failedPrints;

// The order matters: printers and register both need the running demo, and the tests count on
// "Patio" being receipt printer 1 and "Bar" being 2.
beforeEach(async () => {
  [drawn, broken] = [[], null];
  demo = await startDemo();
  connectPrinters(demo);
  register = openRegister(demo);
  await add("printers", { NAME: "Patio", DEVICE_ID: front.ID, IP_ADDRESS: patio().address, ENABLED: 1 });
  await add("printers", { NAME: "Bar", DEVICE_ID: bar.ID, IP_ADDRESS: demo.printers[1]!.address, ENABLED: 1 });
});
afterEach(() => demo.close());

// Each case changes one link and names the lines that must be drawn; undefined means that no
// drawing is made at all. The tip is in none of the lists, not even without filters.
test("a link prints the lines that pass its filters, of the orders that it takes", async () => {
  const ITEMS = [
    exampleLine(latte, { BATCH_ID: 1 }),
    exampleLine(cookie, { BATCH_ID: 2 }),
    exampleLine(latte, { NAME: "New", OBJECT_ID: "99999", BATCH_ID: 1 }), // not in this device's menu yet
    exampleLine(latte, { NAME: "Custom", TYPE: "CUSTOM_PRODUCT", BATCH_ID: 1 }),
    exampleLine(latte, { NAME: "Tip", TYPE: "TIP" }),
  ];
  // The second batch is the newer one and holds just the cookie, which is why ONLY_PRINT_NEW
  // prints that line alone, unless the print is forced.
  const BATCHES = [1, 2].map((ID) => ({ ID, DATE_CREATED: ID, DATE_SENT: ID }));
  const all = [latte.NAME, cookie.NAME, "New", "Custom"];
  // TOGGLE is replaced whole, so the filters that a case doesn't name are filled in from
  // NO_FILTERS.
  const only = (filters: object) => ({ TOGGLE: { ...NO_FILTERS, ...filters } });
  const noKiosk = only({ PLATFORMS: { ...NO_FILTERS.PLATFORMS, KIOSK_ENABLED: 0 } });
  const cases: [link: object, lines: string[] | undefined, options?: PrintOptions, ticket?: Partial<TicketRecord>][] = [
    [{}, all],
    [{ ENABLED: 0 }, undefined],
    [{ DATE_ARCHIVED: 1 }, undefined],
    [{ RECEIPT_PRINTER_ID: 2 }, undefined], // another device's
    [{ PRINT_ON_TICKET: 0 }, undefined, { isCheckout: true }],
    [{ PRINT_ON_TICKET: 0 }, all, { type: "RECEIPT" }],
    [{ PRINT_ON_TICKET: undefined }, all, { isCheckout: true }],
    [{}, undefined, { type: "MAKE" }],
    [{ RECEIPT: undefined }, undefined, { type: "RECEIPT" }],
    [noKiosk, undefined, {}, { PLATFORM: "KIOSK" }],
    [noKiosk, all, {}, { PLATFORM: "COURIER" }],
    [only({ TICKET_TYPES: [{ TICKET_TYPE_ID: 2 }] }), undefined],
    [only({ TICKET_TYPES: [{ TICKET_TYPE_ID: 77 }], DEVICES: [{ DEVICE_ID: 77 }] }), all], // they are gone
    [only({ DEVICES: [{ DEVICE_ID: bar.ID }] }), undefined],
    [only({ CATEGORIES: [{ CATEGORY_ID: latte.CATEGORY_ID }] }), [latte.NAME, "New", "Custom"]],
    [only({ CATEGORIES: [{ CATEGORY_ID: latte.CATEGORY_ID }] }), undefined, { isCheckout: true }], // it has them all
    [only({ PRODUCTS: [{ PRODUCT_ID: cookie.ID }] }), [cookie.NAME, "Custom"]],
    [only({ PRODUCTS: [{ PRODUCT_ID: cookie.ID }] }), [cookie.NAME, "Custom"], { isCheckout: true }],
    [only({ CATEGORIES: "*" }), all],
    [{ TOGGLE: null }, all],
    [{ ONLY_PRINT_NEW: 1 }, [cookie.NAME]],
    [{ ONLY_PRINT_NEW: 1 }, all, { isForced: true }],
  ];
  const usual = await link();
  await register.actions.fetchReceiptData();
  for (const [at, [change, lines, options, fields]] of cases.entries()) {
    drawn = [];
    // Replaces the links in the store directly, so the cases don't build on each other and the
    // back office keeps the usual link.
    register.dispatch(updateReceiptDevices([{ ...usual, ...change }]));
    await executeReceiptPrintOrder({ ...examplePaidTicket(fields), ITEMS, BATCHES }, options);
    // The case's index stands on both sides so that a failure shows which one it was.
    expect([at, drawn[0]?.ticket.ITEMS.map(({ NAME }) => NAME)]).toEqual([at, lines]);
  }
});

// Two lattes and a cookie make three units. The cookie doesn't pass the filter but still counts,
// so the lattes are 1 and 2 of 3, each on a ticket of its own with a quantity of 1.
test("an item-specific template prints each unit that passes, numbered among all of the ticket", async () => {
  const CATEGORIES = [{ CATEGORY_ID: latte.CATEGORY_ID }];
  await link({ RECEIPT_ID: exampleTemplates.cup.ID, TOGGLE: { ...NO_FILTERS, CATEGORIES } });
  await register.actions.fetchReceiptData();
  await executeReceiptPrintOrder(
    examplePaidTicket({ ITEMS: [exampleLine(latte, { QUANTITY: 2 }), exampleLine(cookie)] }),
  );
  const unit = (ITEM_NUMBER: number) => ({ ticket: { ITEM_NUMBER, ITEM_TOTAL: 3, ITEMS: [{ QUANTITY: 1 }] } });
  expect(drawn).toMatchObject([unit(1), unit(2)]);
});

// The two copies fail in different ways: the receipt can't be drawn and keeps its problem's text,
// while the kitchen's is drawn and then refused by the printer, with no text. Once the printer is
// back, the first retry brings out the kitchen's alone and leaves one. With the template mended,
// the second brings out the other: none left, two slips.
test("copies that fail are kept, and a broken one holds up no other", async () => {
  await link();
  await link({ RECEIPT_ID: exampleTemplates.kitchen.ID });
  await register.actions.fetchReceiptData();
  // A legacy printer of the same number must not get them.
  register.dispatch(updatePrinters([{ ...demo.office.printers.list()[0]!, ID: 1 }]));
  // Set after the links are fetched and before the order prints, since the painter reads it at
  // each drawing.
  broken = exampleTemplates.receipt.ID;
  await patio().setState("refusing");
  await executeReceiptPrintOrder(examplePaidTicket());
  expect(failed().map(({ problem }) => problem)).toEqual(["it is broken", undefined]);

  await patio().setState("online");
  await printAgain(failed());
  expect([failed().length, patio().slips.length]).toEqual([1, 1]);
  broken = null;
  await printAgain(failed());
  expect([failed().length, patio().slips.length]).toEqual([0, 2]);
});

// Orders are made for both devices, yet a single pulse is expected, at "Patio", the last of the
// four. "Bar" has an enabled route too, but another device is its host, so this register leaves it
// alone.
test("a drawer opens for the device that its route names, at its printer's host alone", async () => {
  await add("drawers", { RECEIPT_PRINTER_ID: 1, DEVICE_ID: bar.ID, ENABLED: 0 });
  await add("drawers", { RECEIPT_PRINTER_ID: 2, DEVICE_ID: bar.ID, ENABLED: 1 });
  const { ID } = await add("drawers", { RECEIPT_PRINTER_ID: 1, DEVICE_ID: front.ID, ENABLED: 1 });
  await demo.ask("DELETE", `receipts/drawers/${ID}`);
  await register.actions.fetchReceiptData();
  for (const device of [front, bar]) await executeCashDrawerOpen({ DEVICE_ID: device.ID });
  // Waits until no printer is busy, or a pulse still on its way would be missed, as would one that
  // should not have come.
  await until(() => !demo.printers.some(({ isBusy }) => isBusy));
  expect(demo.printers.map(({ slips }) => slips.map(({ DRAWER }) => DRAWER))).toEqual([[], [], [], [1]]);
});
