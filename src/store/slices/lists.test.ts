/*
 * Runs the slices' list operations against a real store and compares the records held afterwards.
 * Two tables cover what many operations share: what happens when the record isn't in the list, and
 * whether an id given as text still finds a numeric one. The tests after them follow single
 * operations with worked records. Each test gets its store from `setup`, which fills chosen slices
 * and records the type of every action that reaches the reducer, so a change that does nothing can
 * be told from one that dispatches nothing.
 */
import { configureStore, type UnknownAction } from "@reduxjs/toolkit";
import { type RootState, reducer, type Thunk } from "../reducer";
import * as bank from "./bank";
import * as billing from "./billing";
import * as cash from "./cash";
import * as checklists from "./checklists";
import * as delivery from "./delivery";
import * as hardware from "./hardware";
import * as inventory from "./inventory";
import * as label from "./label";
import * as management from "./management";
import * as menu from "./menu";
import * as receipt from "./receipt";
import * as table from "./table";
import * as tickets from "./tickets";

/** A store with these records, which also tells what reaches its slices. */
function setup(lists: { [Slice in keyof RootState]?: object }) {
  // An undefined state makes every slice return its start value, so a test names just the fields
  // that it cares about.
  const empty = reducer(undefined, { type: "start" });
  const preloadedState = { ...empty };
  for (const [slice, fields] of Object.entries(lists)) {
    // Fields are laid over the slice's start value one level deep: a nested object such as
    // `dashboard` is replaced whole, not merged.
    Object.assign(preloadedState, { [slice]: { ...empty[slice as keyof RootState], ...fields } });
  }
  const seen: string[] = [];
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => {
      seen.push(action.type);
      return reducer(state, action);
    },
    preloadedState,
    // Two development checks are turned off, but the toolkit's thunk middleware stays. The
    // operations are functions, and a store without it couldn't dispatch them.
    middleware: (usual) => usual({ immutableCheck: false, serializableCheck: false }),
  });
  // Creating the store already sends an action through the reducer. Emptying the array in place,
  // rather than making a new one, keeps it the same array that the reducer writes to and the test
  // reads.
  seen.length = 0;
  return { ...store, seen };
}

// biome-ignore lint/suspicious/noExplicitAny: the records are cut down to what the operations look at
const record = (fields: object = {}): any => ({ ID: 9, UNIQUE_ID: "nine", ...fields });

/** What becomes of a change to a record that isn't held: it joins the list, or leaves it, with and without a word. */
type Rule = "joins" | "unchanged" | "silent" | "rejects";

/**
 * Its id differs from the 9 that `record` gives, so a search for 9 misses it. The empty lists are
 * there for operations that look inside a record.
 */
const held = { ID: 1, UNIQUE_ID: "one", ITEMS: [], TICKS: [], TICKETS: [], PAYMENTS: [], CUSTOMIZATIONS: [] };

/**
 * The first column is the path of the list: the slice, then the fields down to it. In the last,
 * "joins" expects one action and the record at the end of the list, "unchanged" one action and an
 * equal list, "silent" no action at all, and "rejects" a failed promise with no action. A new list
 * operation gets its row here.
 */
const missing: [path: string, name: string, action: Thunk<unknown>, rule: Rule][] = [
  ["tickets.data", "updateTicket", tickets.updateTicket(record()), "joins"],
  ["tickets.data", "putTicket", tickets.putTicket(record()), "joins"],
  ["tickets.data", "updateTicketPayload", tickets.updateTicketPayload("nine", { NAME: "" }), "silent"],
  ["tickets.data", "updateTicketDataPayload", tickets.updateTicketDataPayload([9], { NAME: "" }), "silent"],
  ["tickets.data", "updateTicketTaxStatus", tickets.updateTicketTaxStatus("one", 1), "silent"], // nothing to pay yet
  ["tickets.data", "updateLineItem", tickets.updateLineItem(record({ TICKET_ID: 9 })), "silent"],
  ["tickets.data", "removeLineItem", tickets.removeLineItem(record({ TICKET_ID: 9 })), "silent"],
  ["tickets.data", "updateTicketLineItems", tickets.updateTicketLineItems("nine", [1], {}), "silent"],
  ["tickets.data", "updateArbitraryLineItems", tickets.updateArbitraryLineItems([record()], {}), "silent"],
  ["tickets.data", "assignDeliveryOrder", tickets.assignDeliveryOrder(record(), null), "silent"],
  ["tickets.orders", "updateOrder", tickets.updateOrder(9, {}), "rejects"],
  ["tickets.orders", "removeOrder", tickets.removeOrder(9), "rejects"],
  ["tickets.dailyTabs", "updateDailyTab", tickets.updateDailyTab(9, {}), "rejects"],
  ["menu.products", "editProduct", menu.editProduct(record()), "joins"],
  ["menu.products", "editModifier", menu.editModifier(record({ PRODUCT_ID: 1, OPTIONS: [] })), "unchanged"],
  ["menu.products", "editOption", menu.editOption(record()), "unchanged"],
  ["menu.serviceFees", "upsertServiceFee", menu.upsertServiceFee(record()), "joins"],
  ["menu.dashboard.data", "editDashboard", menu.editDashboard(record()), "unchanged"],
  ["menu.dashboard.data", "removeDashboard", menu.removeDashboard(record()), "unchanged"],
  ["hardware.readers", "upsertCardReader", hardware.upsertCardReader(record()), "joins"],
  ["hardware.printers", "savePrinter", hardware.savePrinter(record()), "unchanged"],
  ["hardware.printers", "removePrinter", hardware.removePrinter(record()), "unchanged"],
  ["hardware.connectedPrinters", "removeConnectedPrinter", hardware.removeConnectedPrinter(record()), "unchanged"],
  ["checklists.data", "updateChecklistStart", checklists.updateChecklistStart(record()), "unchanged"],
  ["checklists.data", "updateChecklistClose", checklists.updateChecklistClose(record()), "unchanged"],
  ["checklists.data", "updateChecklistTick", checklists.updateChecklistTick(record()), "unchanged"],
  ["billing.data", "updateBillingAccount", billing.updateBillingAccount(record()), "unchanged"],
  ["billing.data", "archiveBillingAccount", billing.archiveBillingAccount(record()), "unchanged"],
  ["billing.data", "billPaid", billing.billPaid(record({ BILLING_ACCOUNT_ID: 9 })), "unchanged"],
  ["inventory.buttons", "saveButton", inventory.saveButton(record()), "unchanged"],
  ["inventory.buttons", "removeButton", inventory.removeButton(record()), "unchanged"],
  ["inventory.expires", "updateStock", inventory.updateStock(record()), "unchanged"],
  ["delivery.zones", "saveDeliveryZone", delivery.saveDeliveryZone(record()), "unchanged"],
  ["delivery.groups", "removeGroup", delivery.removeGroup(record()), "unchanged"],
  ["delivery.runs", "saveDeliveryRun", delivery.saveDeliveryRun(record(), true), "unchanged"],
  ["delivery.activeDrivers", "removeActiveDriver", delivery.removeActiveDriver(record()), "unchanged"],
  ["management.timesheets", "updateTimesheet", management.updateTimesheet(record()), "unchanged"],
  ["management.tipBuckets", "setTipBucketAmount", management.setTipBucketAmount(9, 100), "unchanged"],
  ["receipt.receipts", "upsertReceipt", receipt.upsertReceipt(record()), "joins"],
  ["receipt.printers", "upsertReceiptPrinter", receipt.upsertReceiptPrinter(record()), "joins"],
  ["receipt.devices", "upsertReceiptDevice", receipt.upsertReceiptDevice(record()), "joins"],
  ["receipt.drawers", "upsertReceiptDrawer", receipt.upsertReceiptDrawer(record()), "joins"],
  ["table.checks", "putCheck", table.putCheck(record()), "joins"],
  ["table.data", "putTable", table.putTable(record()), "joins"],
  ["table.data", "archiveTable", table.archiveTable(record()), "unchanged"],
  ["table.data", "updateTable", table.updateTable("nine", record()), "unchanged"],
  ["cash.data", "updateCashbox", cash.updateCashbox(record()), "silent"],
  ["cash.data", "removeCashbox", cash.removeCashbox(record()), "unchanged"],
  ["bank.data", "updateBank", bank.updateBank(record()), "silent"],
  ["bank.data", "deleteBank", bank.deleteBank(record()), "silent"],
  ["label.devices", "updateLabeler", label.updateLabeler(record()), "silent"],
  ["label.temp", "removeLabelTemp", label.removeLabelTemp({ id: "nine" }), "silent"],
];

test.each(missing)("%s: %s of a record that isn't held", async (path, _name, action, rule) => {
  const [slice, ...fields] = path.split(".") as [keyof RootState, string, string?];
  // Builds the slice's content from the inside out: for "menu.dashboard.data" the fields are
  // `dashboard` and `data`, and the result is { dashboard: { data: [held] } }.
  const nest = (value: unknown) => fields.reduceRight((inner, field) => ({ [field!]: inner }), value) as object;
  const { dispatch, getState, seen } = setup({ [slice]: nest([held]) });
  const read = () => fields.reduce((value, field) => (value as never)[field!], getState()[slice] as unknown);

  // Some operations return a promise and others a plain value; wrapping both lets the lines below
  // await either. The dailyTabs row rejects with a text, the rows for orders with undefined.
  const result = Promise.resolve(dispatch(action));
  if (rule === "rejects")
    await expect(result).rejects.toBe(slice === "tickets" && path.endsWith("Tabs") ? "INVALID INDEX" : undefined);
  else await result;

  // Compares the id alone, since an operation may add fields to a record as it joins.
  const joined = rule === "joins" ? [expect.objectContaining({ ID: 9 })] : [];
  expect(read()).toEqual([held, ...joined]);
  // This is what separates "unchanged" from "silent": the list looks the same after both, but the
  // first has sent one action.
  expect(seen).toHaveLength(rule === "silent" || rule === "rejects" ? 0 : 1);
});

// Some back-office events carry ids as text.
const comparisons: [name: string, action: Thunk<unknown>, finds: boolean][] = [
  ["updateTicketPayload 12", tickets.updateTicketPayload(12, { NAME: "new" }), true],
  ["updateTicketPayload '12'", tickets.updateTicketPayload("12", { NAME: "new" }), false],
  ["updateLineItem in '12'", tickets.updateLineItem(record({ TICKET_ID: "12" })), false],
  [
    "updateArbitraryLineItems in '12'",
    tickets.updateArbitraryLineItems([{ ID: "5", TICKET_ID: "12" }], { SEQ: 2 }),
    true,
  ],
  ["updateOrder '12'", tickets.updateOrder("12", { NAME: "new" }), true],
  ["updateDailyTab '12'", tickets.updateDailyTab("12", { NAME: "new" }), true],
  ["removeGroup '12'", delivery.removeGroup({ ID: "12" }), true],
  ["updateStock '12'", inventory.updateStock({ ID: "12", QUANTITY: 3 }), true],
  ["toggleOrder '12'", delivery.toggleOrder("12" as never), true], // picks it a second time
  ["deselectOrder '12'", (dispatch) => dispatch(delivery.deselectOrder("12" as never)), true],
  ["savePrinter '12'", hardware.savePrinter(record({ ID: "12" })), false],
  ["updateTable 'twelve', to remove it,", table.updateTable("twelve", null), true],
];

test.each(comparisons)("%s finds the record 12: %#", async (_name, action, finds) => {
  // One record stands in all the lists under the number 12, so the type of the id that an
  // operation is given decides whether it matches.
  const held = { ID: 12, UNIQUE_ID: "twelve", ITEMS: [{ ID: 5, SEQ: 1 }] };
  const { dispatch, getState } = setup({
    tickets: { data: [held], orders: [held], dailyTabs: [held] },
    delivery: { groups: [held], selectedOrders: [12] },
    inventory: { expires: [held] },
    hardware: { printers: [held] },
    table: { data: [held] },
  });
  // Any difference in the whole state counts as a find, so every row must give a value that
  // differs from the one held, as `SEQ` 2 does against 1. For `toggleOrder` the difference is an
  // added entry, not a match.
  const before = JSON.stringify(getState());
  await dispatch(action);
  expect(JSON.stringify(getState()) !== before).toBe(finds);
});

test("a product is found by its id as text, too; special items only by number", () => {
  const { dispatch } = setup({ menu: { products: [{ ID: 12, NAME: "Latte", TAX_OVERRIDE: 1 }] } });
  const name = (id: number | string | null) => dispatch(menu.fetchProduct(id)).NAME;
  // "12" is turned into a number before the search, but -1 and -5 are compared as they come. So
  // "-1" is looked up among the products and not found, like 13 and null.
  expect([12, "12", -1, "-1", -5, 13, null].map(name)).toEqual([
    "Latte",
    "Latte",
    "Custom Priced Item",
    "Product Not Found",
    "Gift Card",
    "Product Not Found",
    "Product Not Found",
  ]);
  expect(dispatch(menu.checkTaxOverride({ OBJECT_ID: "12" }))).toBe(true);
  expect(dispatch(menu.checkTaxOverride({ OBJECT_ID: null }))).toBe(false);
});

test("a changed line takes its place by SEQ in a new ticket", () => {
  const ticket = {
    ID: 1,
    DISCOUNTS: [],
    ITEMS: [
      { ID: 1, SEQ: 1 },
      { ID: 3, SEQ: 3 },
    ],
  };
  const { dispatch, getState } = setup({ tickets: { data: [ticket] } });
  dispatch(tickets.updateLineItem(record({ ID: 2, SEQ: 2, TICKET_ID: 1 })));
  dispatch(tickets.updateLineItem(record({ ID: 3, SEQ: 0, TICKET_ID: 1 })));
  dispatch(tickets.updateLineItem(record({ ID: 4, TICKET_ID: 1 })));
  expect(getState().tickets.data[0]!.ITEMS.map(({ ID }) => ID)).toEqual([3, 1, 2, 4]);
  // The ticket that was passed in still has its two lines: the change went into a copy.
  expect(ticket.ITEMS).toHaveLength(2);
});

test("a shared modifier changes in every product that has it, another only in its own", () => {
  const milk = { ID: 7, NAME: "Milk", OPTIONS: [{ ID: 1, NAME: "Oat", PRICE: 50 }] };
  // Products 1 and 2 share the modifier 7, and product 3 has none, so its name reads as undefined
  // throughout.
  const products = [1, 2, 3].map((ID) => ({ ID, CUSTOMIZATIONS: ID === 3 ? [] : [milk] }));
  const { dispatch, getState } = setup({ menu: { products } });
  const names = () => getState().menu.products.map((product) => product.CUSTOMIZATIONS[0]?.NAME);
  // A null `PRODUCT_ID` means shared: both holders change. `MODIFIED` comes with the event and
  // must not be stored.
  dispatch(menu.editModifier(record({ ...milk, PRODUCT_ID: null, NAME: "Milks", MODIFIED: 1 })));
  expect(names()).toEqual(["Milks", "Milks", undefined]);
  expect(getState().menu.products[0]!.CUSTOMIZATIONS[0]).not.toHaveProperty("MODIFIED");
  dispatch(menu.editModifier(record({ ...milk, PRODUCT_ID: 2, NAME: "Own" })));
  expect(names()).toEqual(["Milks", "Own", undefined]);
  // Without a `PRODUCT_ID` the field is undefined, which is neither null nor the id of a product,
  // so nothing changes.
  dispatch(menu.editModifier(record({ ...milk, NAME: "Nobody's" })));
  expect(names()).toEqual(["Milks", "Own", undefined]);
  // Only the price is given; the option keeps its name, even inside the modifier that product 2
  // now has for itself.
  dispatch(menu.editOption({ ID: 1, PRICE: 75 }));
  expect(getState().menu.products[1]!.CUSTOMIZATIONS[0]!.OPTIONS).toEqual([{ ID: 1, NAME: "Oat", PRICE: 75 }]);
});

test("a payment settles its tickets of a house account", () => {
  const account = { ID: 1, TOTAL: 900, TICKETS: [{ ID: 4 }, { ID: 5 }, { ID: 6 }], PAYMENTS: [{ ID: 1 }] };
  const { dispatch, getState } = setup({ billing: { data: [account, { ID: 3 }] } }); // the second has only been opened
  const payment = record({ ID: 2, BILLING_ACCOUNT_ID: 1, TICKETS: [{ ID: 4 }, { ID: 6 }] });
  const other = record({ ID: 4, BILLING_ACCOUNT_ID: 3 });
  // Tickets 4 and 6 are paid and leave the account, 5 stays, and the payment goes behind the
  // earlier one. `TOTAL` remains 900. The second account has neither list yet, and both must be
  // created.
  dispatch(billing.billPaid(payment));
  dispatch(billing.billPaid(other));
  expect(getState().billing.data).toEqual([
    { ID: 1, TOTAL: 900, TICKETS: [{ ID: 5 }], PAYMENTS: [{ ID: 1 }, payment] },
    { ID: 3, TICKETS: [], PAYMENTS: [other] },
  ]);
});

test("a driver who is back has delivered what was left", () => {
  const runs = [
    { ID: 1, EMPLOYEE_ID: 3, TICKETS: [{ DELIVERY: { DATE_DELIVERED: 5 } }, { DELIVERY: { DATE_DELIVERED: null } }] },
  ];
  const { dispatch, getState } = setup({ delivery: { runs } });
  // The run keeps its `EMPLOYEE_ID`, which the call doesn't give. The first ticket keeps its
  // delivery time 5; the second had null and gets a time now.
  dispatch(delivery.saveDeliveryRun({ ID: 1, DATE_ARRIVED: 10 }, true));
  const [run] = getState().delivery.runs;
  expect(run).toMatchObject({ EMPLOYEE_ID: 3, DATE_ARRIVED: 10 });
  expect(run!.TICKETS.map((ticket) => ticket.DELIVERY!.DATE_DELIVERED)).toEqual([5, expect.any(Number)]);
});
