/*
 * Pins down what the view of a ticket reads off its record: the order of lines, the rows of tax,
 * the tag for the payment and the wording of each way to pay. Tickets come from the shared
 * examples with a few fields replaced, so a change to those examples can move the sums expected
 * here, which are in cents.
 */
import { getServiceFees } from "@/pricing/serviceFees";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import { type Payment, type PaymentIntent, TAX_STATUSES } from "@/records/tickets";
import { feeTax, isToPay, linesInOrder, paymentLabel, paymentState, shownTotal, taxRows } from "./ticketFacts";

// The kind of line decides first and SEQ only within a kind: products 0 and 2, then the tip with
// 1, then the fees 3 and 5.
test("lines are listed as sold, tipped and charged for, and the record stays as it is", () => {
  const kinds = [
    ["TIP", 1],
    ["TICKET_FEE", 5],
    ["FEE", 3],
    ["PRODUCT", 2],
    ["PRODUCT", 0],
  ] as const;
  const ticket = examplePaidTicket({ ITEMS: kinds.map(([TYPE, SEQ]) => exampleLine(undefined, { TYPE, SEQ })) });
  // Sorting a frozen array in place throws, so this passes only while `linesInOrder` sorts a copy.
  Object.freeze(ticket.ITEMS);
  expect(linesInOrder(ticket).map(({ SEQ }) => SEQ)).toEqual([0, 2, 1, 3, 5]);
});

test("the tax rows come to the ticket's tax, also for several units; without tax there are none", () => {
  const ticket = examplePaidTicket({ ITEMS: [exampleLine(exampleProducts.latte, { QUANTITY: 3 })] });
  expect(taxRows(ticket)).toMatchObject([{ RATE: 8.25, AMOUNT: ticket.PAYMENT_INTENT.AMOUNT_TAX }]);
  const PAYMENT_INTENT = { ...ticket.PAYMENT_INTENT, TAX_STATUS: TAX_STATUSES.OFF };
  expect([taxRows({ ...ticket, PAYMENT_INTENT }), shownTotal(PAYMENT_INTENT)]).toEqual([[], 1425]);
  // Null is read as an empty list of rates, so such a line adds no row instead of throwing.
  const ITEMS = ticket.ITEMS.map((line) => ({ ...line, TAX_RATES: null as never })); // as some lines come
  expect(taxRows({ ...ticket, ITEMS })).toEqual([]);
});

test("with the tax of a service fee, too", () => {
  const sale = { type: 3, isTaxed: true, total: 514, amount: 475, reward: 0 };
  const ticket = examplePaidTicket({ ITEMS: [exampleLine(), getServiceFees(exampleMenu.serviceFees, sale)[0]!.line] });
  // The fee's 2 cents stand in no row, so the row's 39 and `feeTax` together make the ticket's 41.
  expect([taxRows(ticket)[0]!.AMOUNT, feeTax(ticket), ticket.PAYMENT_INTENT.AMOUNT_TAX]).toEqual([39, 2, 41]);
});

/**
 * Laid over a paid ticket. The empty list of payments sums to 0, which is not the total, so the
 * ticket doesn't count as covered.
 */
const unpaid = { PAYMENTS: [], AMOUNT_PAYED: 0, DATE_PAYED: null, DATE_CAPTURED: null };

// Money still owed after a void is told before anything else: 866 paid less 100 refunded leaves
// $7.66. A void that was never paid owes nothing and keeps its pending tag, but it can't be paid
// off any more.
test.each<[Partial<PaymentIntent>, type: string, tag: string | null, toPay: boolean]>([
  [{}, "TAVERO", null, false],
  [unpaid, "TAVERO", "Pending Payment", true],
  [unpaid, "INVOICE", "Un-captured", true],
  [{ ...unpaid, PRE_AUTHORIZATION_ID: "pm_1" }, "TAVERO", "Pre-Auth Pending", true],
  [{ ...unpaid, DATE_VOIDED: 1 }, "TAVERO", "Pending Payment", false],
  [{ DATE_VOIDED: 1, AMOUNT_PAYED: 866, AMOUNT_REFUNDED: 866 }, "TAVERO", "Voided", false],
  [{ DATE_VOIDED: 1, AMOUNT_PAYED: 866, AMOUNT_REFUNDED: 100 }, "TAVERO", "Voided, $7.66 not refunded", false],
  [{ DATE_VOIDED: 1, AMOUNT_PAYED: 866, DATE_CAPTURED: null }, "TAVERO", "Voided, $8.66 not refunded", false],
])("%j of %s is tagged %s, and can be paid off: %s", (intent, TYPE, tag, toPay) => {
  const paid = examplePaidTicket({ TYPE });
  const ticket = { ...paid, PAYMENT_INTENT: { ...paid.PAYMENT_INTENT, ...intent } };
  expect([paymentState(ticket), isToPay(ticket)]).toEqual([tag, toPay]);
});

// For cash, CONTENT is what was handed over: 2000 less 1575 gives $4.25 change. For a custom type
// it is the ID of the payment, as text or number, and an ID not on the menu leaves the bare label.
test.each<[Partial<Omit<Payment, "TYPE">> & { TYPE: string }, string]>([
  [{ TYPE: "CASH", AMOUNT: 1575, CONTENT: "2000" }, "$20.00 Cash ($4.25 Change Given)"],
  [
    { TYPE: "CARD_PRESENT", CARD: { BRAND: "VISA", FUNDING: "credit", LAST_FOUR: "4242" } },
    "Card Reader - Visa Credit 4242",
  ],
  [{ TYPE: "CARD_NOT_PRESENT" }, "Online Card"],
  [{ TYPE: "CUSTOM_TYPE", CONTENT: "1" }, "Other Payment Type - Meal Voucher"],
  [{ TYPE: "CUSTOM_TYPE", CONTENT: 99 }, "Other Payment Type"],
  [{ TYPE: "BARTER" }, ""],
])("%j reads %j", (payment, label) => {
  expect(paymentLabel(payment as Payment, exampleMenu.otherPayments)).toBe(label);
});
