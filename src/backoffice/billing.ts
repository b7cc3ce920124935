/*
 * Reads and changes billing accounts, records payments for their tickets, and sends invoices and
 * receipts. Nearly every function is a single request, but an invoice goes through sendOnce, which
 * compares the account's invoices before and after. Mind which id a path takes: reading, changing
 * and paying use the UNIQUE_ID, deleting and sending use the ID.
 */
import type { Cents } from "@/records/common";
import type { BillingAccount, BillingInvoice, BillingPayment, BillingPaymentDetail } from "@/records/customers";
import { listOf } from "./fillGaps";
import type { Contact } from "./patrons";
import { request } from "./request";
import { type Doubt, sendOnce } from "./sendOnce";

type AccountFields = Pick<BillingAccount, "NAME" | "PHONE" | "EMAIL" | "PIN" | "NOTES">;

export interface BillingSource {
  TYPE: "CARD_NOT_PRESENT" | "CHECK" | "CASH";
  /** With the tip. */
  AMOUNT: Cents;
  AMOUNT_TIP?: Cents;
  /** The card payment's id, the check's number, or nothing. */
  CONTENT: string;
}

/** One payment for some of an account's tickets. */
export interface BillingPayload {
  TICKETS: number[];
  /**
   * Exactly one source: a payment can't be split between card and cash.
   */
  SOURCES: [BillingSource];
}

export const fetchAccounts = () => listOf(request<BillingAccount[]>("billing", "GET", undefined, { isLong: true }));
export const fetchAccount = (uniqueID: string) => request<BillingAccount>(`billing/${uniqueID}`);
export const createAccount = (fields: AccountFields) => request("billing", "POST", fields);
export const changeAccount = ({ UNIQUE_ID }: BillingAccount, fields: AccountFields) =>
  request(`billing/${UNIQUE_ID}`, "PATCH", fields);
export const deleteAccount = ({ ID }: BillingAccount) => request(`billing/${ID}`, "DELETE");

export const recordPayment = (uniqueID: string, payload: BillingPayload) =>
  request(`billing/${uniqueID}/process`, "POST", payload);
export const fetchPayment = ({ UNIQUE_ID }: BillingPayment) =>
  request<BillingPaymentDetail>(`billing/payment/${UNIQUE_ID}`);

/** After a failure it can be asked for the same again: one whose answer was lost is among the account's invoices. */
export const sendInvoice = (
  { ID, UNIQUE_ID }: BillingAccount,
  to: Contact & { CC?: string[] | null },
  doubt: Doubt<unknown>,
) =>
  sendOnce(doubt, async () => {
    // The phone decides when there is one, and the email otherwise. Copies in CC aren't compared.
    const isIt = ({ PHONE, EMAIL }: BillingInvoice) => (PHONE || EMAIL) === (to.PHONE || to.EMAIL);
    const countSent = async () => ((await fetchAccount(UNIQUE_ID)).INVOICES ?? []).filter(isIt).length;
    // Must be read before sending, or the new invoice would be counted in it. If this reading
    // fails, nothing has been sent.
    const before = await countSent();
    return {
      send: () => request(`billing/${ID}/receipt`, "POST", to),
      // With one such invoice before, two now mean that it arrived, and still one that it didn't.
      trace: async () => (await countSent()) > before,
    };
  });

export const sendPaymentReceipt = ({ ID }: BillingPayment, to: Contact) =>
  request(`billing/payment/${ID}/receipt`, "POST", to);
