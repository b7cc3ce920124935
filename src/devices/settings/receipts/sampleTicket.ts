// A paid ticket as the back office sends it, with all that a template can name: the previews print it.
import type { LineItem, LineItemSelection, PaymentType, TicketRecord } from "@/records/tickets";

/**
 * Lines, payments and the intent all point at each other by these numbers. The ticket's number
 * also stands as plain text in the NOTES of the transaction below, so a new one has to be written
 * in both places.
 */
const [TICKET_ID, PAYMENT_INTENT_ID, PAYMENT_ACTION_ID] = [19540, 19805, 7301];
/**
 * In milliseconds. DATE_SENT at the end lies 10,101 later and DATE_PAYED 84,000 later, which keeps
 * the order created, sent, paid. Move all of them together.
 */
const DATE_CREATED = 1686701472547;
const DATE_PAYED = DATE_CREATED + 84_000;

/**
 * The keys have to be there: blockText prints null as nothing, but leaves the placeholder of a
 * missing key standing, so a preview would show {{PHONE}} on the paper. The const type parameter
 * keeps the literal names, so the type checker knows which fields a spread brings in.
 */
const nulls = <const Key extends string>(...keys: Key[]) =>
  Object.fromEntries(keys.map((key) => [key, null])) as Record<Key, null>;
/**
 * The length counts what follows the underscore: unique("card", 1, 11) gives "card_Sample1xxxx".
 * Kind and number together make an id, so the same pair gives the same id again.
 */
const unique = (kind: string, number: number, length = 24) => `${kind}_${`Sample${number}`.padEnd(length, "x")}`;

const TAX_RATE = { ID: 15, NAME: "Default Tax Rate", TYPE: "SALES", RATE: 5.5, NOTES: "", DATE_ARCHIVED: null };

type Option = [name: string, type: number, group: number | null, option: string];
type Figures = [amount: number, tax: number, quantity: number, seq: number];

/**
 * An option without a group gets a null OPTION_ID, since `null && ID` is null; with group 1055 and
 * ID 11 it is 11. TOTAL is derived, as 200 + 11 = 211 for the cold one. In TAX_RATES the money is
 * in AMOUNT, while AMOUNT_TAX repeats the rate of 5.5.
 */
const selection = (ID: number, LINE_ITEM_ID: number, option: Option, figures: Figures): LineItemSelection => {
  const [MODIFIER_NAME, MODIFIER_TYPE, MODIFIER_ID, OPTION_NAME] = option;
  const [AMOUNT, AMOUNT_TAX, QUANTITY, SEQ] = figures;
  return {
    ...{ ID, LINE_ITEM_ID, MODIFIER_NAME, MODIFIER_TYPE, MODIFIER_ID, OPTION_NAME, OPTION_ID: MODIFIER_ID && ID },
    ...{ AMOUNT, AMOUNT_TAX, AMOUNT_DISCOUNT: 0, TOTAL: AMOUNT + AMOUNT_TAX, QUANTITY, SEQ },
    TAX_RATES: [{ TAX_ID: 15, LINE_ITEM_SELECTION_ID: ID, AMOUNT_TAX: 5.5, AMOUNT: AMOUNT_TAX, AMOUNT_ADJUSTED: null }],
  };
};

/**
 * The tax is read out of `more` before the record is built, because TOTAL and TAX_RATES are worked
 * out from it: 550 with a tax of 31 makes 581, and a line without tax gets an empty list. `more`
 * is spread last and wins over every default, but an AMOUNT in it would not change the TOTAL.
 */
function line(ID: number, NAME: string, TYPE: string, AMOUNT: number, more: Partial<LineItem> = {}): LineItem {
  const { AMOUNT_TAX = 0 } = more;
  const tax = { TAX_ID: 15, AMOUNT: AMOUNT_TAX, PRODUCT_TAX_ID: null, UNIQUE_ID: unique("linet", ID) };
  return {
    ...{ ID, NAME, TYPE, QUANTITY: 1, NOTES: "", TICKET_ID, PAYMENT_ACTION_ID, DATE_CREATED, DATE_PAYED },
    ...{ AMOUNT, AMOUNT_TAX, AMOUNT_FEES: TYPE === "FEE" ? AMOUNT : 0, TOTAL: AMOUNT + AMOUNT_TAX },
    ...{ AMOUNT_DISCOUNT: 0, AMOUNT_REFUNDED: 0, DISCOUNTS: [], SELECTIONS: [] },
    ...nulls("OBJECT_ID", "LOGO", "BATCH_ID", "DATE_STARTED", "DATE_COMPLETED", "DATE_REFUNDED", "METADATA"),
    AUTO_COMPLETED: 0,
    TAX_RATES: AMOUNT_TAX ? [{ ...tax, TAX_RATE: { ...TAX_RATE, IS_INCLUSIVE: 0, IS_DEFAULT: 0 } }] : [],
    ...more,
  };
}

const price: Option = ["Price", 6, null, "Price"];
/**
 * Both options of group 1055 have the ID 11 and differ in name, quantity and text; the receipt's
 * test expects them under one "Temperature:" heading. With their 200 counted once, the selections
 * add up to the line: 200 + 50 + 300 = 550, and 11 + 3 + 17 = 31 of tax.
 */
const coldBrew = line(1, "Cold Brew", "PRODUCT", 550, {
  ...{ NOTES: "Light Ice", OBJECT_ID: "9", AMOUNT_TAX: 31, LOGO: "cold-brew.png" },
  SELECTIONS: [
    selection(11, 1, ["Temperature", 3, 1055, "Cold"], [200, 11, 1, 1]),
    selection(11, 1, ["Multi Quantity", 3, 1055, "text"], [200, 11, 3, 1]),
    selection(12, 1, ["Syrup", 0, 4, "Vanilla"], [50, 3, 2, 0]),
    selection(13, 1, price, [300, 17, 1, 127]),
  ],
});
/**
 * With no modifiers, its price selection carries the whole line: 222 and a tax of 12.
 */
const croissant = line(2, "Croissant", "PRODUCT", 222, {
  OBJECT_ID: "782",
  AMOUNT_TAX: 12,
  SELECTIONS: [selection(21, 2, price, [222, 12, 1, 127])],
});
const tip = line(3, "Tip", "TIP", 380);
const processing = line(4, "Processing Fee", "FEE", 85);
const service = line(5, "Flat Fee + Tax", "FEE", 1000, { NOTES: "Service Fee", OBJECT_ID: unique("servfee", 5) });

/**
 * Typed in, not summed, so they have to follow the five lines above: 550 + 222 + 380 + 85 + 1000 =
 * 2237, the tax is 31 + 12 = 43, the fees are 85 + 1000 = 1085, and 2237 + 43 = 2280.
 * ticketContext takes fees and tip off again, which makes {{AMOUNT}} print from 772.
 */
const amounts = {
  ...{ AMOUNT: 2237, AMOUNT_TAX: 43, AMOUNT_FEES: 1085, AMOUNT_TIP: 380, TOTAL: 2280 },
  ...{ AMOUNT_PROCESSING: 96, AMOUNT_DISCOUNT: 0, AMOUNT_REFUNDED: 0 },
};

/**
 * Ties the payments' CONTENT, the card and the balance transaction together. The intent's own
 * UNIQUE_ID is made with the number 2 and differs.
 */
const PROCESSOR_ID = unique("pi", 1);
const payment = (ID: number, TYPE: PaymentType, AMOUNT: number, AMOUNT_TIP: number) => ({
  ...{ ID, UNIQUE_ID: unique("pay", ID), PAYMENT_INTENT_ID, TYPE, AMOUNT, AMOUNT_TIP, AMOUNT_REFUNDED: 0 },
  ...{ CONTENT: PROCESSOR_ID, DATE_CREATED: DATE_PAYED, DATE_CAPTURED: DATE_PAYED },
});
/**
 * Together with the reward of 1000 further down it covers the total: 1280 + 1000 = 2280.
 */
const byCard = payment(1, "CARD_NOT_PRESENT", 1280, 380);
const CARD = {
  ...{ BRAND: "visa", FUNDING: "credit", LAST_FOUR: "4242", COUNTRY: "US", FINGERPRINT: unique("card", 1, 11) },
  ...{ AMOUNT_CHARGED: 1280, PAYMENT_ID: PROCESSOR_ID, PAYMENT_INTENT_ID, TICKET_ID },
};

/**
 * AMOUNT comes after the spread amounts and replaces their 2237 with 772, the two products alone
 * (550 + 222); TOTAL stays 2280. The balance is what remains of that after processing: 2280 - 96 =
 * 2184.
 */
const transaction = {
  ...{ ID: 1, UNIQUE_ID: unique("trans", 1), TYPE: "PAYMENT", DATE_CREATED: DATE_PAYED, DATE_CAPTURED: DATE_PAYED },
  ...{ ...amounts, AMOUNT: 772, NOTES: "Payment transaction for 19540 source of CARD_NOT_PRESENT" },
  PAYMENT: { ...byCard, AMOUNT: 2280 },
  BALANCE_TRANSACTION_ID: 1,
  BALANCE_TRANSACTION: {
    ...{
      ID: 1,
      UNIQUE_ID: unique("bal", 1),
      TYPE: "PAYMENT",
      STATUS: "SUCCEEDED",
      NOTES: "Sample Coffee manual card order",
    },
    ...{ AMOUNT: 2280, AMOUNT_PROCESSING: 96, TOTAL: 2184, DATE_CREATED: DATE_PAYED, DATE_AVAILABLE: DATE_PAYED },
    ...{
      OBJECT_ID: unique("txn", 1),
      SOURCE_ID: unique("ch", 1),
      TRANSFER_ID: unique("tr", 1),
      PAYMENT_ID: PROCESSOR_ID,
    },
    ...nulls("PAYOUT", "PAYOUT_ID"),
  },
};

/** What the payment has paid of each line. */
const shares = [service, coldBrew, croissant, processing, tip].map(({ ID, NAME, TYPE, AMOUNT, AMOUNT_TAX, TOTAL }) => ({
  ...{ ID, UNIQUE_ID: unique("share", ID), LINE_ITEM_ID: ID, NAME, TYPE: "PAYMENT", DATE_CREATED: DATE_PAYED },
  ...{ AMOUNT: TYPE === "PRODUCT" ? AMOUNT : 0, AMOUNT_TAX, TOTAL },
  ...{ AMOUNT_FEES: TYPE === "FEE" ? AMOUNT : 0, AMOUNT_TIP: TYPE === "TIP" ? AMOUNT : 0 },
  ...{ AMOUNT_PROCESSING: 0, AMOUNT_DISCOUNT: 0, AMOUNT_REFUNDED: 0 },
}));

/**
 * The intent holds this one object twice, in ACTIONS and as LAST_ACTION, and shares the
 * transaction with it. Whoever changes one in place changes it everywhere.
 */
const action = {
  ...{ ID: PAYMENT_ACTION_ID, UNIQUE_ID: unique("action", 1), STATUS: "SUCCEEDED", DEVICE_ID: 1, EMPLOYEE_ID: null },
  ...{ ...amounts, DATE_CREATED: DATE_PAYED, TRANSACTIONS: [transaction], ITEMS: shares },
};

/**
 * The second and third shares, of the cold brew and the croissant, are renamed "Cookie" and
 * "TestProduct"; null and the places past the list's end fall back to the share's own name. Those
 * names don't reach a receipt's lines, because ticketContext spreads the ticket over the intent
 * and so the ticket's ITEMS win.
 */
const PAYMENT_INTENT = {
  ...{ ID: PAYMENT_INTENT_ID, UNIQUE_ID: unique("pi", 2), LOCATION_ID: 1, TAX_STATUS: 2 },
  ...{ ...amounts, AMOUNT_PAYED: 2280, DATE_CREATED, DATE_PAYED, DATE_CAPTURED: DATE_PAYED },
  ...nulls("PRE_AUTHORIZATION_ID", "DATE_REFUNDED", "DATE_VOIDED"),
  ...{ REQUESTS: [], TRANSACTIONS: [transaction], ACTIONS: [action], LAST_ACTION: action },
  PAYMENTS: [{ ...byCard, CARD }, payment(2, "REWARD", 1000, 0)].map((one) => ({
    ...one,
    BANK: null,
    CUSTOM_TYPE: null,
  })),
  ITEMS: shares.map((share, at) => ({ ...share, NAME: [null, "Cookie", "TestProduct"][at] ?? share.NAME })),
};

/**
 * Each `value` is the name of a date field of the ticket. Of the three, only DATE_CREATED is set
 * below; the other two are null, as on an order that nobody has started.
 */
const TICKET_VERBIAGES = [
  ["Confirmed", "has been confirmed by the kitchen", "DATE_CREATED", "store"],
  ["In-Progress", "has been started and is being made", "DATE_STARTED", "hat-chef"],
  ["Completed", "has been completed and is ready for pickup", "DATE_COMPLETED", "utensils"],
].map(([label, description, value, icon]) => ({ label, description, value, icon }));

/**
 * The second half of the type admits fields that TicketRecord doesn't name. Where the store has a
 * location, ticketContext replaces the name, address, city, state and zip code given here, so a
 * preview shows the café's own.
 */
export const SAMPLE_TICKET: TicketRecord & Record<string, unknown> = {
  ...{ ID: TICKET_ID, UNIQUE_ID: unique("tick", 1, 27), TICKET_NUMBER: 4591, TYPE: "TAVERO", STATUS: "PROCESSED" },
  ...{ COMPANY_ID: 1, LOCATION_ID: 1, PAYMENT_INTENT_ID, PLATFORM: "POS", DEVICE_ID: 1, DEVICE_NAME: "Front Register" },
  ...{ APPLICATION_ID: 1, APPLICATION_NAME: "Tavero Point of Sale", EMPLOYEE_NAME: "Robin Marsh" },
  ...{ NAME: "Alex Rivera", NOTES: "Ticket Notes", DATE_CREATED, DATE_SENT: 1686701482648 },
  ...{ TICKET_TYPE_ID: 4, TICKET_TYPE_NAME: "For Here", TICKET_TYPE_TYPE: "IN-STORE", TICKET_TYPE_COLOR: "0F9E68" },
  ...{ TICKET_TYPE_TYPE_TAX_DISABLED: 0, TICKET_TYPE_INSTRUCTIONS: "" },
  ...({ FROM_CHECKOUT: 1, FROM_OFFLINE: 0, TEST_DATA: 0, TAX_ENABLED: 1 } as const),
  ...{ LOCATION_NAME: "Sample Coffee", LOCATION_ADDRESS: "1 Main Street", LOCATION_CITY: "Springfield" },
  ...{ LOCATION_STATE: "WI", LOCATION_ZIPCODE: "53000", LOCATION_LATITUDE: 43.1, LOCATION_LONGITUDE: -89.4 },
  ...{
    LOCATION_LOGO: "https://pictures.tavero.example/logo.png",
    LOCATION_ICON: "icon.png",
    TIMEZONE: "America/Chicago",
  },
  ...{ LOYALTY_POINTS_VERBIAGE: "Coffee Beans", TICKET_VERBIAGES, PROMPT_RESPONSES: [], BATCHES: [], DISCOUNTS: [] },
  ...nulls("EMPLOYEE_ID", "PHONE", "EMAIL", "ACCOUNT_ID", "INTERNAL_NOTES", "DELIVERY"),
  ...nulls("DATE_SCHEDULED", "DATE_VIEWED", "DATE_VOIDED", "DATE_STARTED", "DATE_COMPLETED", "DATE_CLOSED"),
  ...nulls("REVENUE_CENTER_ID", "ORDER_ID", "PAYOUT_ID", "TAX_PAYOUT_ID", "CART_ID", "META", "SUPPORT_ID"),
  ITEMS: [coldBrew, croissant, tip, processing, service],
  PAYMENT_INTENT,
};
