/*
 * Builds the paper that a customer gets for a ticket, and the code that leads to the page where it
 * is paid. Fetching the code is asynchronous and composing is not, so `fetchPayCode` has to be
 * awaited first and its result passed to `composeReceipt`. That one runs through head, lines,
 * totals, payments, signature and code in a fixed order, and the print functions add to the one
 * slip they share. Settings of the location and flags of the printer decide which of the optional
 * parts appear.
 */
import { getTicketPage } from "@/backoffice/config";
import { PRODUCT_SITE } from "@/backoffice/constants";
import { getTicketTipAmounts } from "@/pricing/tips";
import { DELIVERY_FEE_TYPE, FEE_TYPE } from "@/records/lineTypes";
import type { LegacyPrinter } from "@/records/printers";
import { type LocationSettings, locationSetting } from "@/records/settings";
import type { Location } from "@/records/shop";
import type { LineItem, Payment, PaymentType, TicketRecord } from "@/records/tickets";
import { dayjs } from "@/values/dates";
import { uniqueBy } from "@/values/lists";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import type { Dots } from "../pictures/dots";
import { fetchPrinterQRCode } from "../pictures/qrCode";
import { isOnReceipt } from "./printerFilters";
import { Slip } from "./Slip";

interface Shop {
  location: Location | null;
  settings: LocationSettings;
}

/** What the customer gets, of a ticket `asCharged`. Of a table's ticket there are two copies: the signed one stays here. */
export function composeReceipt(ticket: TicketRecord, printer: LegacyPrinter, shop: Shop, code?: PayCode | null): Slip {
  // Both copies of a table's ticket go onto this one slip, each ending in its own cut.
  const slip = new Slip();
  const { TICKET_TYPE_TYPE: type, PAYMENT_INTENT } = ticket;
  // An EXTENDED ticket is signed whatever the settings say; a table's only where the location has
  // switched it on. Other types have no room to sign.
  const isSigned =
    type === "EXTENDED" || (type === "TABLE" && locationSetting(shop.settings, "TABLE_SERVICE_PRINT_TIPS") === "1");
  for (const copy of type === "TABLE" ? ["Merchant Copy", "Customer Copy"] : ["Merchant Copy"]) {
    printHead(slip, ticket, shop.location);
    printItems(slip, ticket.ITEMS);
    printTotals(slip, ticket);
    if (printer.PRINT_PAYMENTS) printPayments(slip, PAYMENT_INTENT.PAYMENTS);
    if (isSigned) printSignature(slip);
    if (isSigned && printer.PRINT_SUGGESTED_TIPS) printSuggestedTips(slip, PAYMENT_INTENT.TOTAL, shop.settings);
    if (code) printPayCode(slip, code);
    // For a ticket that isn't served, the loop still runs once, but the name of the copy isn't
    // printed.
    if (isServed(ticket)) slip.feed(code ? 2 : 4).print(copy, { align: "center", bold: true });
    slip.feed(2).print(`Powered by ${PRODUCT_SITE}`, { align: "center", bold: true });
    slip.feed(3).cut();
  }
  return slip;
}

/** The page where a ticket is paid: as a code for the camera, or as its address where no code could be made. */
type PayCode = Dots | string;

/** Null: this ticket's receipt has none. */
export function fetchPayCode(ticket: TicketRecord, { settings }: Shop): Promise<PayCode> | null {
  // Null is returned at once and not as a promise, so a caller can tell without waiting that no
  // code will come.
  if (!isServed(ticket) || locationSetting(settings, "TABLE_SERVICE_PRINT_QR_CODE") !== "1") return null;
  const page = getTicketPage(ticket.UNIQUE_ID);
  // If the picture can't be made, the promise still resolves, with the address as text.
  // `printPayCode` tells the two apart by their type.
  return fetchPrinterQRCode(page).catch(() => page);
}

const isServed = ({ TICKET_TYPE_TYPE: type }: TicketRecord) => type === "TABLE" || type === "EXTENDED";

function printPayCode(slip: Slip, code: PayCode) {
  if (typeof code === "string") slip.feed(2).print(["Pay online at", code], { align: "center" });
  else slip.feed(2).picture(code).print(["", "Scan to pay online"], { align: "center" });
}

function printHead(slip: Slip, ticket: TicketRecord, location: Location | null) {
  const center = { align: "center" } as const;
  const title = { ...center, wide: true, bold: true };
  slip.feed(3);
  if (location) {
    const { NAME, ADDRESS, CITY, STATE, ZIPCODE } = location;
    slip
      .print(NAME, { ...center, wide: true })
      .print(ADDRESS, center)
      .print([`${CITY}, ${STATE} ${ZIPCODE}`, ""], center);
  }
  if (ticket.PAYMENT_INTENT.DATE_VOIDED) slip.print("VOIDED", title);
  slip.print([ticket.TICKET_TYPE_NAME ?? "", ""], title);
  slip.print(`#${ticket.TICKET_NUMBER} ${ticket.NAME ?? ""}`, { bold: true });
  // A scheduled ticket shows the time it is wanted for, not the time it was ordered.
  slip.print(dayjs(ticket.DATE_SCHEDULED ?? ticket.DATE_CREATED).format("ddd MM Do YYYY h:mma"));
  if (ticket.EMPLOYEE_NAME) slip.print(`Cashier - ${ticket.EMPLOYEE_NAME}`);
}

function printItems(slip: Slip, lines: LineItem[]) {
  slip.feed(2);
  // `filter` makes a new array, so sorting it leaves the order of the ticket's own `ITEMS` alone.
  // Lines without a `SEQ` count as 0 and come first.
  for (const line of lines.filter(isOnReceipt).sort((a, b) => (a.SEQ ?? 0) - (b.SEQ ?? 0))) {
    // A quantity that is missing or 0 prints as 1. The blanks belong to the indent: "2   " is 4
    // wide and "12   " is 5, so a name that wraps goes on below its own first letter.
    const quantity = `${line.QUANTITY || 1}   `;
    // A gift card's number is kept as a selection named PAN, and is shown behind the name in
    // brackets.
    const pan = line.SELECTIONS?.find(({ MODIFIER_NAME }) => MODIFIER_NAME === "PAN")?.OPTION_NAME;
    const name = line.TYPE === "GIFT_CARD" && pan ? `${line.NAME}  (${pan})` : line.NAME;
    slip.row(quantity + name, dollars(line.AMOUNT), { indent: quantity.length });
  }
  slip.feed(2);
}

function printTotals(slip: Slip, { ITEMS, PAYMENT_INTENT }: TicketRecord) {
  const { AMOUNT, AMOUNT_TAX, AMOUNT_TIP, AMOUNT_REFUNDED, TOTAL } = PAYMENT_INTENT;
  const isFee = ({ TYPE }: LineItem) => TYPE === DELIVERY_FEE_TYPE || TYPE === FEE_TYPE;
  // These lines go into a row of their own, so they have to be taken out of the subtotal below, or
  // they would show twice.
  const fees = sum(ITEMS.filter(isFee).map((line) => line.AMOUNT ?? 0));
  const taxes = ITEMS.flatMap((line) => line.TAX_RATES ?? []).filter(({ TAX_ID, TAX_RATE }) => TAX_ID && TAX_RATE);
  // The rate is named only if all taxed lines share one tax. With two different `TAX_ID`s a single
  // percentage would be wrong for some of them, so the row says just "Tax".
  const [tax, ...otherTaxes] = uniqueBy(taxes, "TAX_ID");
  // `AMOUNT` holds the tip and the fees but not the tax. For example 1695 - 200 - 150 = 1345,
  // printed as $13.45; with 111 tax the total is 1806.
  slip.row("Subtotal", dollars(AMOUNT - (AMOUNT_TIP ?? 0) - fees), { bold: true });
  slip.row(tax && !otherTaxes.length ? `Tax (${tax.TAX_RATE?.RATE}%)` : "Tax", dollars(AMOUNT_TAX));
  slip.row("Fees", dollars(fees));
  if (AMOUNT_TIP) slip.row("Tip", dollars(AMOUNT_TIP));
  slip.row("Total", dollars(TOTAL), { bold: true });
  // The sum is stored as a positive number, so the minus is written here, in front of the dollar
  // sign.
  if (AMOUNT_REFUNDED > 0) slip.row("Refunds", `-${dollars(AMOUNT_REFUNDED)}`);
}

function printPayments(slip: Slip, payments: Payment[]) {
  // Without payments the heading is left out too.
  if (!payments.length) return;
  slip.feed(2).print("Payments", { bold: true });
  for (const payment of payments) slip.row(getPaymentTypeText(payment), dollars(payment.AMOUNT));
}

function printSignature(slip: Slip) {
  const blank = "_".repeat(17);
  slip.feed(3).print(`Tip: ${blank}`, { align: "right", bold: true });
  slip.feed(2).print(`Total: ${blank}`, { align: "right", bold: true });
  slip.feed(3).print(["_".repeat(44), "Signature"], { align: "center", bold: true });
  slip.feed(3);
}

function printSuggestedTips(slip: Slip, total: number, settings: LocationSettings) {
  slip.print("Suggested Tip", { align: "center" });
  // The percentages are worked out on the total with tax: for 1028 a tip of 15% is 154, which
  // makes 1182.
  for (const tip of getTicketTipAmounts(settings, total)) {
    const text = `${tip.label}: (Tip - ${toDollars(tip.amount)}) (Total - ${toDollars(tip.total)})`;
    slip.print(text, { align: "center" });
  }
}

/** How a payment is called on paper. */
export function getPaymentTypeText({ TYPE, AMOUNT, CONTENT, CARD }: Payment): string {
  switch (TYPE) {
    case "CASH": {
      // `CONTENT` is what the customer handed over: 1872 for a payment of 1806 gives 66 back. If
      // it is undefined the result is NaN, which isn't above 0, so the row says plain "Cash".
      const change = Number(CONTENT) - AMOUNT;
      return change > 0 ? `Cash (Change Due ${toDollars(change, true)})` : "Cash";
    }
    case "CARD_PRESENT":
    case "CARD_NOT_PRESENT":
      return CARD ? `${CARD.BRAND} ${CARD.FUNDING} *${CARD.LAST_FOUR}`.toUpperCase() : "Card";
    default:
      // The types promise a label for each kind, but records come from outside, and a kind that
      // isn't listed prints as an empty text.
      return labels[TYPE] ?? "";
  }
}

/**
 * The three types left out are handled by the switch. If `PaymentType` gains a member, the
 * compiler asks for its label here.
 */
const labels: Record<Exclude<PaymentType, "CASH" | "CARD_PRESENT" | "CARD_NOT_PRESENT">, string> = {
  CUSTOM_TYPE: "Custom Payment",
  CHECK: "Check",
  BILLING: "Billing Account",
  GIFT_CARD: "Gift Card",
  E_GIFT_CARD: "Gift Card",
  REWARD: "Reward",
  BALANCE: "Balance",
};

const dollars = (cents: number) => `$${toDollars(cents)}`;
