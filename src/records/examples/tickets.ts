import { MINUTE } from "../common";
import { CUSTOMIZATION_TYPES, type Customization, type CustomizationOption, type Product } from "../menu";
import {
  type LineItem,
  type LineItemSelection,
  type Payment,
  type PaymentIntent,
  TAX_STATUSES,
  type TicketRecord,
} from "../tickets";
import { exampleDevices, exampleEmployees, exampleLocation } from ".";
import { exampleOrderTypes } from "./menu";
import { exampleProducts, exampleTaxes } from "./products";

// Below what the demo back office makes while it runs, since its lists go by `ID`.
let lastID = 1_500_000;
const nextID = () => ++lastID;

const sum = <Key extends string>(records: Partial<Record<Key, number>>[], key: Key) =>
  records.reduce((total, record) => total + (record[key] ?? 0), 0);

/** One priced selection of a line: an option of the product, or its plain price. */
function exampleSelection(of: Product, modifier: Customization | null, option: CustomizationOption | null) {
  const price = option?.PRICE ?? of.PRICE;
  const TAX_RATES = of.TAX_RATES.map((rate) => {
    const tax = rate.IS_INCLUSIVE
      ? price - Math.round(price / (rate.RATE / 100 + 1))
      : Math.round((rate.RATE / 100) * price);
    const AMOUNT_ADJUSTED = rate.IS_INCLUSIVE ? tax : null;
    return { TAX_ID: rate.ID, LINE_ITEM_SELECTION_ID: null, AMOUNT_ADJUSTED, AMOUNT_TAX: rate.RATE, AMOUNT: tax };
  });
  const AMOUNT = price - TAX_RATES.reduce((included, rate) => included + (rate.AMOUNT_ADJUSTED ?? 0), 0);
  const AMOUNT_TAX = sum(TAX_RATES, "AMOUNT");
  return {
    MODIFIER_ID: modifier?.ID ?? null,
    MODIFIER_NAME: modifier?.NAME ?? "Price",
    MODIFIER_TYPE: modifier?.TYPE ?? CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT,
    OPTION_ID: option?.ID ?? null,
    OPTION_NAME: option?.NAME ?? "Price",
    MODIFIER: option?.MODIFIER ?? 1,
    QUANTITY: 1,
    SEQ: modifier?.SEQ ?? 127,
    AMOUNT,
    AMOUNT_TAX,
    AMOUNT_DISCOUNT: 0,
    TOTAL: AMOUNT + AMOUNT_TAX,
    TAX_RATES,
    DISCOUNTS: [],
  } satisfies LineItemSelection;
}

/** A priced line of a cart: the product in its default size, without extras. `QUANTITY` counts in its amounts. */
export function exampleLine(of: Product = exampleProducts.latte, more: Partial<LineItem> = {}): LineItem {
  const size = of.CUSTOMIZATIONS.find(({ TYPE }) => TYPE === CUSTOMIZATION_TYPES.VARIANT) ?? null;
  const option = size?.OPTIONS.find(({ ID }) => ID === size.DEFAULT_OPTION) ?? null;
  const selection = exampleSelection(of, option && size, option);
  const QUANTITY = more.QUANTITY ?? 1;
  return {
    ID: nextID(),
    NAME: of.NAME,
    TYPE: "PRODUCT",
    OBJECT_ID: of.ID,
    LOGO: of.LOGO_LOW || of.LOGO || null,
    QUANTITY,
    NOTES: null,
    AMOUNT: selection.AMOUNT * QUANTITY,
    AMOUNT_TAX: selection.AMOUNT_TAX * QUANTITY,
    AMOUNT_DISCOUNT: 0,
    AMOUNT_REFUNDED: 0,
    TOTAL: selection.TOTAL * QUANTITY,
    TAX_RATES: selection.TAX_RATES.map(({ TAX_ID, AMOUNT_ADJUSTED, AMOUNT_TAX, AMOUNT }) => {
      return { TAX_ID, AMOUNT_ADJUSTED: AMOUNT_ADJUSTED ?? 0, AMOUNT_TAX, AMOUNT };
    }),
    DISCOUNTS: [],
    SELECTIONS: [selection],
    product: of,
    ...more,
  };
}

/** The line as the back office gives it back: without its product, its details numbered, its tax rates whole. */
export function exampleStoredLine({ product: _, ...line }: LineItem): LineItem {
  const rates = Object.values(exampleTaxes);
  return {
    ...line,
    OBJECT_ID: line.OBJECT_ID == null ? null : String(line.OBJECT_ID),
    SELECTIONS: (line.SELECTIONS ?? []).map((selection, at) => {
      return { ...selection, ID: line.ID * 100 + at, LINE_ITEM_ID: line.ID };
    }),
    TAX_RATES: (line.TAX_RATES ?? []).map(({ TAX_ID, AMOUNT }, at) => ({
      ID: line.ID * 100 + at,
      LOCATION_ID: exampleLocation.ID,
      LINE_ITEM_ID: line.ID,
      PRODUCT_TAX_ID: null,
      TAX_ID,
      UNIQUE_ID: `linet_${line.ID}_${TAX_ID}`,
      AMOUNT,
      DATE_CREATED: line.DATE_CREATED ?? Date.now(),
      TAX_RATE: rates.find(({ ID }) => ID === TAX_ID),
    })),
  };
}

/** The payment record of a ticket with these lines, nothing paid yet. */
export function examplePaymentIntent(items: LineItem[], more: Partial<PaymentIntent> = {}): PaymentIntent {
  const ID = nextID();
  return {
    ID,
    UNIQUE_ID: `pi_example${ID}`,
    LOCATION_ID: exampleLocation.ID,
    AMOUNT: sum(items, "AMOUNT"),
    AMOUNT_TAX: sum(items, "AMOUNT_TAX"),
    TOTAL: sum(items, "TOTAL"),
    AMOUNT_TIP: 0,
    AMOUNT_FEES: 0,
    AMOUNT_DISCOUNT: sum(items, "AMOUNT_DISCOUNT"),
    AMOUNT_PAYED: 0,
    AMOUNT_REFUNDED: 0,
    AMOUNT_PROCESSING: 0,
    TAX_STATUS: TAX_STATUSES.USE_ORDER_TYPE,
    PRE_AUTHORIZATION_ID: null,
    DATE_CREATED: Date.now(),
    DATE_PAYED: null,
    DATE_CAPTURED: null,
    DATE_REFUNDED: null,
    DATE_VOIDED: null,
    PAYMENTS: [],
    REFUNDS: [],
    TRANSACTIONS: [],
    ...more,
  };
}

/**
 * An order as the back office holds it: one latte for here, sent to the kitchen a minute ago, untouched and unpaid.
 * Its lines, batch and payment record agree with each other, also with other `ITEMS`.
 */
export function exampleTicket(more: Partial<TicketRecord> = {}): TicketRecord {
  const ID = more.ID ?? nextID();
  const now = Date.now();
  const sent = more.DATE_SENT === undefined ? now - MINUTE : more.DATE_SENT;
  const batch = { ID: nextID(), DATE_CREATED: sent ?? now, DATE_SENT: sent };
  const ITEMS = (more.ITEMS ?? [exampleLine()]).map(
    (line, at): LineItem => ({
      TICKET_ID: ID,
      BATCH_ID: sent ? batch.ID : null,
      SEQ: at + 1,
      PAYMENT_ACTION_ID: null,
      DATE_CREATED: sent ?? now,
      DATE_PAYED: null,
      DATE_STARTED: null,
      DATE_COMPLETED: null,
      DATE_REFUNDED: null,
      AUTO_COMPLETED: 0,
      ...exampleStoredLine(line),
    }),
  );
  const PAYMENT_INTENT = more.PAYMENT_INTENT ?? examplePaymentIntent(ITEMS);
  const type = exampleOrderTypes.forHere;
  return {
    ID,
    UNIQUE_ID: `tick_example${ID}`,
    TICKET_NUMBER: ID % 1000,
    NAME: "Register Order",
    PHONE: null,
    EMAIL: null,
    ACCOUNT_ID: null,
    PATRON: null,
    COMPANY_ID: exampleLocation.COMPANY_ID,
    LOCATION_ID: exampleLocation.ID,
    PAYMENT_INTENT_ID: PAYMENT_INTENT.ID,
    TYPE: "TAVERO",
    PLATFORM: "POS",
    DEVICE_ID: exampleDevices.front.ID,
    DEVICE_NAME: exampleDevices.front.NAME,
    EMPLOYEE_ID: exampleEmployees.barista.ID,
    EMPLOYEE_NAME: exampleEmployees.barista.FULL_NAME,
    TICKET_TYPE_ID: type.ID,
    TICKET_TYPE_NAME: type.NAME,
    TICKET_TYPE_TYPE: type.TYPE,
    TICKET_TYPE_COLOR: type.COLOR,
    NOTES: null,
    INTERNAL_NOTES: null,
    STATUS: "CREATED",
    DATE_CREATED: sent ?? now,
    DATE_SENT: sent,
    DATE_SCHEDULED: null,
    DATE_VIEWED: null,
    DATE_STARTED: null,
    DATE_COMPLETED: null,
    DATE_CLOSED: null,
    DATE_VOIDED: null,
    FROM_CHECKOUT: 0,
    THIRD_PARTY_ID: null,
    DISCOUNTS: [],
    BATCHES: sent ? [batch] : [],
    PROMPT_RESPONSES: [],
    DELIVERY: null,
    ...more,
    ITEMS,
    PAYMENT_INTENT,
  };
}

/** The same, paid in cash to the cent. */
export function examplePaidTicket(more: Partial<TicketRecord> = {}): TicketRecord {
  const ticket = exampleTicket(more);
  const now = Date.now();
  const { ID, TOTAL } = ticket.PAYMENT_INTENT;
  const payment: Payment = {
    ID: nextID(),
    UNIQUE_ID: `pay_example${ID}`,
    PAYMENT_INTENT_ID: ID,
    TYPE: "CASH",
    AMOUNT: TOTAL,
    AMOUNT_TIP: 0,
    AMOUNT_REFUNDED: 0,
    CONTENT: TOTAL,
    DATE_CREATED: now,
    DATE_CAPTURED: now,
    CARD: null,
  };
  return {
    ...ticket,
    STATUS: "PROCESSED",
    ITEMS: ticket.ITEMS.map((line) => ({ ...line, DATE_PAYED: now })),
    PAYMENT_INTENT: {
      ...ticket.PAYMENT_INTENT,
      AMOUNT_PAYED: TOTAL,
      DATE_PAYED: now,
      DATE_CAPTURED: now,
      PAYMENTS: [payment],
    },
  };
}
