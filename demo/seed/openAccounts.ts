/*
 * Seeds sales that were charged to house accounts, some of them paid since by check, and a text
 * message from a customer. A sale is built as a paid ticket, its payments are turned into charges
 * on the account, and the ticket is stored before the account is charged. The ID and total that
 * come back are what a later payment needs, so a sale has to be charged before it can be paid off.
 * openAccounts does all of it in one database change, and nothing when there is a payoff already.
 */
import type { PaymentSource } from "@/records/checkout";
import { DAY, MINUTE } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { Product } from "@/records/menu";
import { registersOf } from "../office/banks";
import { chargeAccount, findAccount, withInvoice } from "../office/billing";
import type { Office } from "../office/office";
import { payOff } from "../office/payoffs";
import { atShopTime } from "../office/shopTime";
import { newcomers } from "./customers";
import { pastTicketID } from "./pastIDs";

const { latte, croissant, cappuccino, turkeyClub, lemonade, drip, cinnamonRoll } = exampleProducts;

/** The customers' unfinished business: house accounts that owe, with a payment and an invoice behind them; a question. */
export function openAccounts(office: Office): void {
  if (office.payoffs.list().length) return;
  const now = Date.now();
  const location = exampleLocation.ID;
  const charge = (account: number, days: number, quantity: number, ...products: Product[]) =>
    chargePastSale(office, { account, location, days }, quantity, ...products);

  office.db.change(() => {
    const first = charge(1, 30, 8, latte, croissant);
    // Looked up after the first charge, so that the account is read as that sale has left it. The
    // sale is 30 days old, its invoice 26 and the check that pays it 21.
    const harbor = findAccount(office, 1);
    office.billings.put(
      withInvoice(office, harbor, { LOCATION_ID: location, DATE_CREATED: now - 26 * DAY, EMAIL: harbor.EMAIL }),
    );
    payPastSale(office, { account: 1, location, days: 21 }, "1042", first);
    charge(1, 12, 6, cappuccino, cinnamonRoll);
    charge(1, 5, 4, turkeyClub, lemonade);
    charge(1, 1, 3, latte);
    charge(2, 9, 12, drip, croissant);
    charge(2, 2, 10, lemonade);
    // The inner charge runs first: a sale of 15 days ago, paid in full by check 377 a week later.
    payPastSale(office, { account: 3, location, days: 8 }, "377", charge(3, 15, 9, drip, cinnamonRoll));

    office.supportTexts.put({
      ID: office.db.next("text", 1001),
      PHONE: newcomers.june.PHONE!,
      NAME: newcomers.june.FULL_NAME,
      CONTENT: "Hi! Do you have oat milk for a birthday order of twelve lattes?",
      DATE_CREATED: now - 20 * MINUTE,
      DATE_CLOSED: null,
      USER_TEXT: 1,
    });
  });
}

/** On whose account, where, and how many days ago. */
interface Past {
  account: number;
  location: number;
  days: number;
}

/** A sale that was handed out long since. */
export function chargePastSale(
  office: Office,
  { account, location, days }: Past,
  QUANTITY: number,
  ...products: Product[]
) {
  const time = atShopTime(location, days, 9, 30);
  const done = { DATE_STARTED: time, DATE_COMPLETED: time + 5 * MINUTE };
  const [register] = registersOf(office, location);
  const sale = examplePaidTicket({
    ID: pastTicketID(office, time),
    NAME: findAccount(office, account).NAME,
    LOCATION_ID: location,
    DEVICE_ID: register?.ID ?? null,
    DEVICE_NAME: register?.NAME ?? null,
    DATE_SENT: time,
    ITEMS: products.map((product) => exampleLine(product, { QUANTITY, ...done })),
    ...done,
  });
  const intent = sale.PAYMENT_INTENT;
  const paid = { DATE_CREATED: time, DATE_CAPTURED: time };
  // Whatever tender the example came with is replaced: the type says that an account was billed,
  // and CONTENT holds the account's number.
  const PAYMENTS = intent.PAYMENTS.map((payment) => ({
    ...payment,
    ...paid,
    TYPE: "BILLING" as const,
    CONTENT: account,
  }));
  office.tickets.put({
    ...sale,
    TICKET_NUMBER: office.db.next("ticket number", 101),
    ITEMS: sale.ITEMS.map((line) => ({ ...line, DATE_PAYED: time })),
    PAYMENT_INTENT: { ...intent, ...paid, DATE_PAYED: time, PAYMENTS },
  });
  chargeAccount(office, account, sale, intent.TOTAL);
  return { ID: sale.ID, TOTAL: intent.TOTAL };
}

/** By the check with this number. */
export function payPastSale(
  office: Office,
  past: Past,
  CONTENT: string,
  sale: ReturnType<typeof chargePastSale>,
): void {
  // The check is made out for the sale's whole total, and sale.ID tells payOff which ticket it
  // settles.
  const source = { TYPE: "CHECK" as PaymentSource["TYPE"], AMOUNT: sale.TOTAL, CONTENT };
  const account = findAccount(office, past.account);
  payOff(office, past.location, account, [sale.ID], source, Date.now() - past.days * DAY);
}
