/*
 * Checks the customer's receipt as text: tickets are composed into a slip, and `read` turns that
 * into one string for each piece of paper. The first test fixes the whole layout; the others look
 * for single passages with a pattern. `sale` builds a paid ticket, and `print` composes it for a
 * printer whose fields and settings a test can vary. `read` shortens runs of blank lines, so the
 * exact feeds aren't checked here.
 */
import { fetchCustomLineItem, fetchTipLineItem } from "@/pricing/lines";
import { exampleDevices, exampleLocation, exampleSettings } from "@/records/examples";
import { exampleReceiptPrinter } from "@/records/examples/devices";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { LocationSettings } from "@/records/settings";
import type { Payment, TicketRecord } from "@/records/tickets";
import { read } from "../../../tests/paper";
import { composeReceipt, getPaymentTypeText } from "./customerReceipt";

const printer = exampleReceiptPrinter(1, exampleDevices.front, "192.168.50.21");
/**
 * `ITEMS` stands behind `more`, so lines have to come as the second argument: an `ITEMS` within
 * `more` would be overwritten. Months count from 0 in a Date, so the 2 is March.
 */
const sale = (more: Partial<TicketRecord> = {}, ITEMS = [exampleLine(exampleProducts.latte, { QUANTITY: 2 })]) =>
  examplePaidTicket({ TICKET_NUMBER: 42, NAME: "Ada", DATE_CREATED: +new Date(2024, 2, 5, 14, 5), ...more, ITEMS });
const print = (ticket: TicketRecord, more: object = {}, settings: LocationSettings = {}) =>
  read(composeReceipt(ticket, { ...printer, ...more }, { location: exampleLocation, settings }));

test("prints what was bought and how it was paid", () => {
  const lines = [
    exampleLine(exampleProducts.latte, { QUANTITY: 2 }),
    exampleLine(exampleProducts.croissant),
    fetchCustomLineItem(150, "Packaging", "FEE"),
    fetchTipLineItem(200),
  ];
  const ticket = sale({}, lines);
  const paid = ticket.PAYMENT_INTENT.TOTAL;
  // These sums are set by hand after the ticket is built. The tip has to equal the tip line of
  // 200, since the subtotal is what remains without it: 2 x 4.75 + 3.95 = 13.45. With 1.11 tax,
  // 1.50 fees and 2.00 tip this makes 18.06.
  Object.assign(ticket.PAYMENT_INTENT, { AMOUNT_TIP: 200, AMOUNT_REFUNDED: 395 });
  // The customer handed over 66 cents more than was due, which gives the change on the cash row.
  Object.assign(ticket.PAYMENT_INTENT.PAYMENTS[0]!, { CONTENT: paid + 66 });
  expect(print(ticket)).toEqual([
    `Marigold Café
18 Harbor Lane
Alder Bay, WA 98399

For Here

#42 Ada
Tue 03 5th 2024 2:05pm
Cashier - Theo Okafor Bell

2   Latte                                  $9.50
1   Butter Croissant                       $3.95

Subtotal                                  $13.45
Tax (8.25%)                                $1.11
Fees                                       $1.50
Tip                                        $2.00
Total                                     $18.06
Refunds                                   -$3.95

Payments
Cash (Change Due $0.66)                   $18.06

Powered by tavero.example`,
  ]);
});

test("a fee that the cashier has added stands among the fees, not unseen in the subtotal", () => {
  const [slip] = print(sale({}, [exampleLine(), fetchCustomLineItem(100, "Custom Fee", "TICKET_FEE")]));
  // A dot doesn't match a line break, so `.*\n` skips just the tax row. Tax is 39 cents: 4.75 +
  // 1.00 + 0.39 = 6.14.
  expect(slip).toMatch(/Subtotal +\$4\.75\n.*\nFees +\$1\.00\nTotal +\$6\.14/);
});

test("gives a table's customer a copy, and room to sign where that is wanted", () => {
  const signed = { TABLE_SERVICE_PRINT_TIPS: "1", ...exampleSettings };
  const table = sale({ TICKET_TYPE_TYPE: "TABLE" });
  const copies = print(table, { PRINT_SUGGESTED_TIPS: 1 }, signed);
  expect(copies).toEqual([
    expect.stringContaining("Merchant Copy\n\nPowered"),
    expect.stringContaining("Customer Copy\n\nPowered"),
  ]);
  // Two lattes with tax come to 10.28; 15% of that is 1.542, so the tip is 1.54 and the total
  // 11.82.
  expect(copies[0]).toMatch(
    /Tip: _+\n\nTotal: _+\n\n_+\nSignature\n\nSuggested Tip\n15%: \(Tip - 1\.54\) \(Total - 11\.82\)/,
  );
  expect(print(table).join()).not.toContain("Signature");
  // An EXTENDED ticket is signed without the setting that a table needs, and has one copy only.
  const extended = print(sale({ TICKET_TYPE_TYPE: "EXTENDED" }));
  expect(extended).toEqual([expect.stringMatching(/Signature\n\nMerchant Copy/)]);
});

test("tells what is special about a ticket", () => {
  const water = exampleLine(exampleProducts.sparklingWater);
  const card = fetchCustomLineItem(2500, "Gift Card", "GIFT_CARD");
  const pan = { ...water.SELECTIONS[0]!, MODIFIER_NAME: "PAN", OPTION_NAME: "6006490012345671" };
  const voided = sale();
  voided.PAYMENT_INTENT.DATE_VOIDED = Date.now();
  // A string has to occur in the receipt as it stands, blanks included; a pattern is searched for.
  // Two different taxes leave the tax row without a rate, and a donation counts in the subtotal,
  // unlike a fee.
  const cases: [ticket: TicketRecord, text: string | RegExp][] = [
    [voided, "VOIDED\nFor Here"],
    [sale({}, [exampleLine(), water]), /\nTax {2}/],
    [sale({}, [{ ...card, SELECTIONS: [pan] }]), "1   Gift Card  (6006490012345671)         $25.00"],
    [
      sale({}, [exampleLine(), fetchCustomLineItem(25, "Harbor Donation", "FUNDRAISER")]),
      /Latte +\$4\.75\n1 {3}Harbor Donation +\$0\.25\n\nSubtotal +\$5\.00/,
    ],
    [sale({}, [fetchCustomLineItem(123456, "Catering", "CUSTOM_PRODUCT")]), "$1234.56"],
  ];
  for (const [ticket, text] of cases) expect(print(ticket)[0]).toMatch(text);
});

test("names every kind of payment", () => {
  const payment = sale().PAYMENT_INTENT.PAYMENTS[0]!;
  const CARD = { BRAND: "visa", FUNDING: "credit", LAST_FOUR: "4242" };
  // The last type has no label, which gives an empty text instead of an error.
  const cases: [{ TYPE: string; CARD?: Payment["CARD"] }, string][] = [
    [{ TYPE: "CASH" }, "Cash"],
    [{ TYPE: "CARD_PRESENT", CARD }, "VISA CREDIT *4242"],
    [{ TYPE: "CARD_NOT_PRESENT" }, "Card"],
    [{ TYPE: "E_GIFT_CARD" }, "Gift Card"],
    [{ TYPE: "US_BANK" }, ""],
  ];
  for (const [fields, text] of cases) expect(getPaymentTypeText({ ...payment, ...fields } as Payment)).toBe(text);
});
