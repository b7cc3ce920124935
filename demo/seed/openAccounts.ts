import type { PaymentSource } from "@/records/checkout";
import { DAY, HOUR, MINUTE } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import { chargeAccount, findAccount } from "../office/billing";
import type { Office } from "../office/office";
import { payOff } from "../office/payoffs";
import { newcomers } from "./customers";
import { pastTicketID } from "./pastIDs";

const { latte, croissant, cappuccino, turkeyClub, lemonade, drip, cinnamonRoll } = exampleProducts;

/** The customers' unfinished business: house accounts that owe, with a payment and an invoice behind them; a question. */
export function openAccounts(office: Office): void {
  if (office.payoffs.list().length) return;
  const now = Date.now();

  /** A sale of so many days ago, handed out long since. */
  const charge = (account: number, days: number, QUANTITY: number, ...products: (typeof latte)[]) => {
    const time = now - days * DAY - HOUR;
    const done = { DATE_STARTED: time, DATE_COMPLETED: time + 5 * MINUTE };
    const ITEMS = products.map((product) => exampleLine(product, { QUANTITY, ...done }));
    const sale = examplePaidTicket({
      ID: pastTicketID(office, time),
      NAME: findAccount(office, account).NAME,
      DATE_SENT: time,
      ITEMS,
      ...done,
    });
    const intent = sale.PAYMENT_INTENT;
    const paid = { DATE_CREATED: time, DATE_CAPTURED: time };
    const PAYMENTS = intent.PAYMENTS.map((payment) => ({ ...payment, ...paid, TYPE: "BILLING", CONTENT: account }));
    office.tickets.put({
      ...sale,
      TICKET_NUMBER: office.db.next("ticket number", 101),
      ITEMS: sale.ITEMS.map((line) => ({ ...line, DATE_PAYED: time })),
      PAYMENT_INTENT: { ...intent, ...paid, DATE_PAYED: time, PAYMENTS },
    });
    chargeAccount(office, account, sale, intent.TOTAL);
    return { ID: sale.ID, TOTAL: intent.TOTAL };
  };
  const payByCheck = (account: number, days: number, CONTENT: string, ticket: ReturnType<typeof charge>) => {
    const source = { TYPE: "CHECK" as PaymentSource["TYPE"], AMOUNT: ticket.TOTAL, CONTENT };
    const register = office.devices.get(exampleDevices.front.ID)!;
    payOff(office, register, findAccount(office, account), [ticket.ID], source, now - days * DAY);
  };

  office.db.change(() => {
    const first = charge(1, 30, 8, latte, croissant);
    const harbor = findAccount(office, 1);
    const invoice = { ID: office.db.next("invoice"), DATE_CREATED: now - 26 * DAY, TOTAL: first.TOTAL };
    office.billings.put({ ...harbor, INVOICES: [{ ...invoice, EMAIL: harbor.EMAIL }] });
    payByCheck(1, 21, "1042", first);
    charge(1, 12, 6, cappuccino, cinnamonRoll);
    charge(1, 5, 4, turkeyClub, lemonade);
    charge(1, 1, 3, latte);
    charge(2, 9, 12, drip, croissant);
    charge(2, 2, 10, lemonade);
    payByCheck(3, 8, "377", charge(3, 15, 9, drip, cinnamonRoll));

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
