/*
 * Turns what the back office announces into changes of the store: each event name leads to a
 * function that takes the payload and returns a Redux action or thunk, which the caller then
 * dispatches. Where the payload already has the right shape, the action creator stands there as it
 * is; elsewhere a small function unpacks ids, renames fields or adds the time. `required` and
 * `withTicket` throw on content of the wrong shape before it can reach the action behind them.
 * `satisfies` checks the result of every entry and still keeps each one's own payload type.
 */
import type { UnknownAction } from "@reduxjs/toolkit";
import { logConsole } from "@/backoffice/log";
import { officeTime } from "@/backoffice/officeTime";
import { executeCashDrawerOpen, executeReceiptPrintOrder, type PrintOptions } from "@/devices/templates/printOrders";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import type { Id } from "@/records/common";
import type { DeliveryGroup } from "@/records/delivery";
import type { LegacyOrder } from "@/records/legacyOrders";
import type { Product } from "@/records/menu";
import type { LocationSettings } from "@/records/settings";
import type { Employee } from "@/records/shop";
import type { Delivery, PaymentIntent, TicketRecord } from "@/records/tickets";
import { followTax, takeTaxStatus } from "@/store/actions/cart/cartTax";
import { hearScan } from "@/store/actions/customers/saleCustomer";
import { markDelivery, startDeliveryRun } from "@/store/actions/delivery/deliveries";
import { takeCardReader } from "@/store/actions/devices/pairing";
import { takePong } from "@/store/actions/devices/readers";
import { takeProduct } from "@/store/actions/menu/products";
import { closeChecklist, loadChecklist, takeChecklist } from "@/store/actions/staff/checklists";
import { addActiveDriver } from "@/store/actions/staff/staff";
import { expireProduct, restockIngredient } from "@/store/actions/stock/stock";
import {
  addDailyTab,
  changeLine,
  completeOrders,
  type LegacyLine,
  removeDailyTab,
} from "@/store/actions/tickets/legacyOrders";
import { followLines } from "@/store/actions/tickets/putLines";
import { wholeNumber } from "@/store/changeList";
import { outlastingLoads } from "@/store/outlastingLoads";
import type { Thunk } from "@/store/reducer";
import { addBillingAccount, billPaid, updateBillingAccount } from "@/store/slices/billing";
import { addPayin } from "@/store/slices/cash";
import { addChecklistInstance, updateChecklistStart, updateChecklistTick } from "@/store/slices/checklists";
import { followPaymentIntent } from "@/store/slices/checkout";
import { addGroup, removeActiveDriver, removeGroup, saveDeliveryRun } from "@/store/slices/delivery";
import { addConsumption, addExpiry, updateStock } from "@/store/slices/inventory";
import { addBreak, addTimesheet, addTipBucket, replaceBreak, replaceTimesheet } from "@/store/slices/management";
import {
  addCategory,
  addOrderType,
  addProduct,
  editModifier,
  editOption,
  updateProductStock,
  updateProducts,
  upsertServiceFee,
} from "@/store/slices/menu";
import { upsertReceipt, upsertReceiptDevice, upsertReceiptDrawer, upsertReceiptPrinter } from "@/store/slices/receipt";
import {
  addSupportText,
  closeAllConversations,
  closeConversation,
  mergeSettings,
  updateSettings,
} from "@/store/slices/shop";
import { putSupply } from "@/store/slices/supply";
import { archiveTable, putCheck, putTable } from "@/store/slices/table";
import {
  addOrder,
  assignDeliveryGroup,
  assignDeliveryOrder,
  completeTicket,
  removeLineItem,
  removeOrder,
  replaceTicket,
  updateArbitraryLineItems,
  updateDailyTab,
  updateLineItem,
  updateOrder,
  updateTicket,
  updateTicketDataPayload,
  updateTicketLineItems,
  updateTicketPayload,
  updateTicketPaymentIntent,
} from "@/store/slices/tickets";
import { isRecord } from "@/values/isRecord";
import { takeAnswer } from "./displayAnswers";
import { dailyTabUpdated, printOrder, putOrder } from "./legacyOrders";
import { productScanned } from "./productScanned";
import {
  batchSent,
  lineTold,
  readSent,
  ticketCreated,
  ticketDeleted,
  ticketProcessed,
  ticketSent,
  ticketToPrint,
  ticketUpdated,
} from "./tickets";
import { reported } from "./webhook";

/** Some lines of one ticket, which comes by its `UNIQUE_ID`. */
type SomeLines = { TICKET: string; ITEMS: number[] };

/** For what replaces a saved whole: without it no screen can be drawn, also after a restart. */
function required<Value>(value: Value, isWhole: (value: unknown) => boolean): Value {
  // The payload's type holds only for the compiler, so the value itself is looked at here.
  // Throwing keeps the action behind it from being called, and what was saved stays. A ticket `{
  // UNIQUE_ID: "a", ITEMS: "x" }` ends here, while one without `ITEMS` goes on.
  if (!isWhole(value)) throw new Error("It came without its content");
  return value;
}

/** The kitchen draws every open ticket: one with odd lines would take the whole app down. */
const isTicket = (value: unknown) =>
  isRecord(value) && typeof value.UNIQUE_ID === "string" && (value.ITEMS == null || isListOfRecords(value.ITEMS));

/**
 * An empty list passes, as `every` is true for no elements, while one entry that isn't a record
 * fails the whole list. `isTicket` can use this constant from above, since its body runs only when
 * called, after the module has loaded.
 */
const isListOfRecords = (value: unknown) => Array.isArray(value) && value.every(isRecord);

/** For an event that brings a whole ticket. */
const withTicket =
  <Action>(take: (ticket: TicketRecord) => Action) =>
  (ticket: TicketRecord) =>
    take(required(ticket, isTicket));

/** Every event of the back office and the action it starts. A second line for one event does not compile. */
export const events = {
  // Text messages with customers
  SUPPORT_TEXT: addSupportText,
  SUPPORT_TEXT_CLOSED: closeConversation,
  ALL_SUPPORT_TEXT_CLOSED: closeAllConversations,

  // Staff and cash
  TIP_BUCKET_INSERT: addTipBucket,
  PAYIN_INSERT: addPayin,
  EMPLOYEE_CLOCK_IN: addTimesheet,
  EMPLOYEE_CLOCK_OUT: replaceTimesheet,
  BREAK_START: addBreak,
  BREAK_END: replaceBreak,
  TIMESHEET_BLESSED: replaceTimesheet,

  // Stock
  INGREDIENT_LOG_INSERT: restockIngredient,
  CONSUMPTION_INSERT: addConsumption,
  STOCK_EXPIRED: addExpiry,
  STOCK_REMOVE: expireProduct,
  STOCK_UPDATE: updateStock,

  // Checklists
  CHECKLIST_INSTANCE_START: outlastingLoads(updateChecklistStart),
  CHECKLIST_TICK: outlastingLoads(updateChecklistTick),
  CHECKLIST_INSTANCE_CLOSE: closeChecklist,
  CHECKLIST_INSTANCE_INSERT: takeChecklist,
  CHECKLIST_RAW_INSTANCE_INSERT: loadChecklist,

  // Receipt templates and their printers
  RECEIPT_UPSERT: upsertReceipt,
  RECEIPT_PRINTER_UPSERT: upsertReceiptPrinter,
  DEVICE_PRINTER_UPSERT: upsertReceiptDevice,
  PRINTER_DRAWER_UPSERT: upsertReceiptDrawer,
  // The thunk dispatches nothing: `ticket` is taken out of the payload, and all the other fields
  // go on as options. Nobody waits for the print, so a failure is caught and logged here;
  // otherwise it would end as an unhandled rejection.
  EXECUTE_PRINT_ORDER:
    ({ ticket, ...options }: PrintOptions & { ticket: TicketRecord }) =>
    () =>
      void executeReceiptPrintOrder(ticket, options).catch((error) => logConsole("Printing Error", error)),
  EXECUTE_CASH_DRAWER_ORDER: (order: { DEVICE_ID: number }) => () =>
    void executeCashDrawerOpen(required(order, isRecord)),

  // Settings: all of them, or some
  SETTINGS_UPDATE: outlastingLoads((settings: LocationSettings) => updateSettings(required(settings, isRecord))),
  SETTING_UPDATE: outlastingLoads(mergeSettings),

  // Delivery
  RUN_INSERT: startDeliveryRun,
  RUN_ESTIMATE: saveDeliveryRun,
  // The event brings a bare id, so the closed run is made up of that and the time. `officeTime()`
  // is called inside the function, as in the other entries with a date: each event gets the moment
  // it was heard, whereas a value put straight into the table would stay that of loading the
  // module.
  RUN_CLOSE: (id: Id) => saveDeliveryRun({ ID: wholeNumber(id), DATE_ARRIVED: officeTime() }, true),
  // An assigned group goes by the same `removeGroup` as in `DELIVERY_GROUP_REMOVE`. Only the
  // payloads differ: `{ GROUP: 4 }` here and a bare `4` there both become `{ ID: 4 }`.
  DELIVERIES_ASSIGNED: ({ GROUP }: { GROUP: Id }) => removeGroup({ ID: GROUP }),
  DELIVERY_GROUP_REMOVE: (id: Id) => removeGroup({ ID: id }),
  DELIVERY_GROUP_INSERT: addGroup,
  // The orders come as whole records, not ids. A `GROUP` of null is passed on as it is, so
  // `assignDeliveryGroup` must go on accepting it; the same holds for `EMPLOYEE` in
  // `DELIVERY_CLAIM`.
  DELIVERIES_ATTACHED: ({ ORDERS, GROUP }: { ORDERS: Delivery[]; GROUP: DeliveryGroup | null }) =>
    assignDeliveryGroup(ORDERS, GROUP),
  DRIVER_CLOCK_OUT: removeActiveDriver,
  DRIVER_CLOCK_IN: addActiveDriver,
  DELIVERY_CLAIM: ({ ORDER, EMPLOYEE }: { ORDER: Delivery; EMPLOYEE: Employee | null }) =>
    assignDeliveryOrder(ORDER, EMPLOYEE),
  // The payload of these three is a bare id, so the event's name alone decides which date is set.
  // Arriving and delivering are separate steps with a date each.
  ORDER_DELIVERY_STARTED: (id: Id) => markDelivery(id, "DATE_STARTED"),
  ORDER_ARRIVED: (id: Id) => markDelivery(id, "DATE_ARRIVED"),
  ORDER_DELIVERED: (id: Id) => markDelivery(id, "DATE_DELIVERED"),

  // The card payment that checkout waits for
  PAYMENT_PROCESSING: followPaymentIntent,
  // The status stands after the spread so that it wins over the one the intent came with: `{
  // status: "processing" }` goes on as `"payment_failed"`. In the other order, checkout would be
  // told the old status.
  PAYMENT_FAILED: (intent: ProcessorPaymentIntent) => followPaymentIntent({ ...intent, status: "payment_failed" }),

  // The menu
  TICKET_TYPE_INSERT: addOrderType,
  PRODUCT_UPDATE: outlastingLoads(takeProduct),
  MODIFIER_UPDATE: outlastingLoads(editModifier),
  OPTION_UPDATE: outlastingLoads(editOption),
  CREATE_PRODUCT: addProduct,
  SERVICE_FEE_UPSERT: upsertServiceFee,
  SERVICE_FEE_ARCHIVED: upsertServiceFee,
  SERVICE_FEE_UPDATE: upsertServiceFee,
  SERVICE_FEE_INSERT: upsertServiceFee,
  CATEGORY_INSERT: addCategory,

  // A customer has scanned a register's code
  SCAN_CODE: hearScan,

  // House accounts
  BILL_INSERT: addBillingAccount,
  BILL_UPDATE: updateBillingAccount,
  BILL_PAID: billPaid,

  // Card readers
  CARD_READER_UPSERT: takeCardReader,
  STATUS_PONG: takePong,

  // Tickets
  TICKET_BATCH_SENT: withTicket(batchSent),
  TICKET_CAPTURED: withTicket(replaceTicket),
  TICKET_CREATE: withTicket(ticketCreated),
  TICKET_PRINT: withTicket(ticketToPrint),
  TICKET_PROCESSED: withTicket(ticketProcessed),
  // The ticket comes by a string here, which goes on as it is, while the lists of the two entries
  // below bring ids that pass through `wholeNumber` first.
  TICKET_COMPLETED: ({ TICKET }: { TICKET: string }) => completeTicket(TICKET),
  // `officeTime()` is called once for the list, so all its tickets get the same completion time.
  TICKETS_COMPLETED: ({ TICKETS }: { TICKETS: Id[] }) =>
    updateTicketDataPayload(TICKETS.map(wholeNumber), { DATE_COMPLETED: officeTime() }),
  TICKETS_CLOSED: ({ TICKETS }: { TICKETS: Id[] }) =>
    updateTicketDataPayload(TICKETS.map(wholeNumber), { DATE_CLOSED: officeTime() }),
  PAYMENT_INTENT_UPDATE: (intent: PaymentIntent) => followTax(updateTicketPaymentIntent(intent)),
  DELETE_TICKET: ticketDeleted,
  TICKET_STARTED: ({ TICKET }: { TICKET: Id }) => updateTicketPayload(TICKET, { DATE_STARTED: officeTime() }),
  TICKET_CLOSED: ({ TICKET }: { TICKET: Id }) => updateTicketPayload(TICKET, { DATE_CLOSED: officeTime() }),
  TICKET_VIEWED: (id: Id) => updateTicketPayload(id, { DATE_VIEWED: officeTime() }),
  TICKET_SENT: (ticket: TicketRecord | Id) =>
    typeof ticket === "object" ? ticketSent(required(ticket, isTicket)) : readSent(ticket),
  TICKET_UPDATE: withTicket(ticketUpdated),
  TICKET_SOFT_UPDATE: withTicket((ticket) => followTax(followLines(updateTicket(ticket)))),
  LINE_ITEM_INSERT: lineTold(updateLineItem),
  LINE_ITEM_UPDATE: lineTold(updateLineItem),
  LINE_ITEM_REMOVE: lineTold(removeLineItem),
  LINE_ITEMS_STARTED: ({ TICKET, ITEMS }: SomeLines) =>
    updateTicketLineItems(TICKET, ITEMS, { DATE_STARTED: officeTime() }),
  // Both dates are set to null, so that a line already completed goes back to not started.
  // Clearing only `DATE_COMPLETED` would leave it as started.
  LINE_ITEMS_RESET: ({ TICKET, ITEMS }: SomeLines) =>
    updateTicketLineItems(TICKET, ITEMS, { DATE_COMPLETED: null, DATE_STARTED: null }),
  LINE_ITEMS_COMPLETED: ({ TICKET, ITEMS }: SomeLines) =>
    updateTicketLineItems(TICKET, ITEMS, { DATE_COMPLETED: officeTime() }),
  ALL_LINE_ITEMS_COMPLETED: ({ ITEMS }: { ITEMS: { TICKET_ID: Id; ID: Id }[] }) =>
    updateArbitraryLineItems(ITEMS, { DATE_COMPLETED: officeTime() }),
  UPDATE_TICKET_TAX: ({ TICKET, TAX_STATUS }: { TICKET: string; TAX_STATUS: number }) =>
    takeTaxStatus(TICKET, TAX_STATUS),
  // The device is the one named in the payload, which need not be this one. It is written to the
  // claimed lines only, as `PREP_DEVICE_ID`.
  CLAIMED_ITEMS: ({ TICKET_ID, ITEMS, DEVICE_ID }: { TICKET_ID: string; ITEMS: number[]; DEVICE_ID: number }) =>
    updateTicketLineItems(TICKET_ID, ITEMS, { PREP_DEVICE_ID: DEVICE_ID }),

  // Orders and daily tabs of the older model
  checkout: putOrder,
  TICKET_CREATED: addOrder,
  TICKET_REMOVED: removeOrder,
  ORDER_UPDATE: ({ ID, DATA }: { ID: Id; DATA: Partial<LegacyOrder> }) => updateOrder(ID, DATA),
  ORDER_PREPARED: reported("ORDER_PREPARED", (id: Id) => updateOrder(id, { DATE_STARTED: officeTime() })),
  // Not wrapped in `reported`, unlike `ORDER_PREPARED`: the webhook hears of a start, but not of
  // its being taken back. A test holds this.
  ORDER_DEPREPARED: (id: Id) => updateOrder(id, { DATE_STARTED: null }),
  ORDER_FULFILLED: reported("ORDER_FULFILLED", (id: Id) => updateOrder(id, { DATE_COMPLETED: officeTime() })),
  ORDER_ALL_FULFILLED: completeOrders,
  ORDER_PICKUP: (id: Id) => updateOrder(id, { DATE_PICKUP_ARRIVED: officeTime() }),
  ORDER_VOIDED: reported("ORDER_VOIDED", (id: Id) => updateOrder(id, { VOIDED: 1 })),
  DAILY_TAB_INSERT: addDailyTab,
  DAILY_TAB_UPDATE: dailyTabUpdated,
  DAILY_TAB_SAVE: reported("DAILY_TAB_SAVE", printOrder),
  DAILY_TAB_REMOVE: removeDailyTab,
  TAB_PREPARED: reported("TAB_PREPARED", (id: Id) => updateDailyTab(id, { DATE_STARTED: officeTime() })),
  TAB_FULFILLED: reported("TAB_FULFILLED", (id: Id) => updateDailyTab(id, { DATE_COMPLETED: officeTime() })),
  TAB_DEPREPARED: (id: Id) => updateDailyTab(id, { DATE_STARTED: null }),
  // The `TYPE` of the line tells whether it is a daily tab's, and its `ID` means something else in
  // each case: in the tests, 6 with type `TAB` is a line's `ITEM_ID`, by which an order's line
  // isn't found.
  ITEM_STARTED: (line: LegacyLine) => changeLine(line, { DATE_STARTED: officeTime() }),
  ITEM_UNSTARTED: (line: LegacyLine) => changeLine(line, { DATE_STARTED: null }),
  ITEM_FULFILLED: (line: LegacyLine) => changeLine(line, { DATE_COMPLETED: officeTime() }),
  // Only the completion is taken back; the start time isn't named, in contrast to
  // `LINE_ITEMS_RESET`, which clears both.
  ITEM_UNFULFILLED: (line: LegacyLine) => changeLine(line, { DATE_COMPLETED: null }),

  // A scanner that stands apart
  SCAN_PRODUCT: productScanned,

  // Tables and their checks
  CHECK_INSERT: putCheck,
  CHECK_UPDATE: putCheck,
  CHECK_CAPTURED: putCheck,
  CHECK_READY: putCheck,
  CHECK_NOT_READY: putCheck,
  CHECK_CLOSED: putCheck,
  SPLIT_CHECK: putCheck,
  CHECK_VOIDED: putCheck,
  TABLE_CREATE: putTable,
  TABLE_UPDATE: putTable,
  TABLE_DELETE: putTable,
  TABLE_ARCHIVED: archiveTable,

  // Supplies
  INGREDIENT_UPDATE: putSupply,

  // The stock of products, and checklists as they are announced
  PARTNER_SYNC: ({ PRODUCTS }: { PRODUCTS: Product[] }) => updateProducts(required(PRODUCTS, Array.isArray)),
  PRODUCT_QUANTITY_UPDATE: outlastingLoads(({ id, quantity }: { id: Id; quantity: number }) =>
    updateProductStock(id, quantity),
  ),
  CHECKLIST_INSERT: addChecklistInstance,

  // What the customer has chosen on this register's display
  DISPLAY_STATE: takeAnswer,
} satisfies Record<string, (payload: never) => Thunk | UnknownAction>;
