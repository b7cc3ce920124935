import type { PatronScan } from "@/records/customers";
import { Refusal } from "../call";
import { giftCardsOf } from "./giftCards";
import { findPatron } from "./loyalty";
import type { Office } from "./office";

/** What a register hears when the customer with this phone scans its code. */
export function scanOf(office: Office, phone: string, device: number): PatronScan {
  const PATRON = findPatron(office, { PHONE: phone });
  if (!PATRON) throw new Refusal("ACCOUNT_INVALID", "Nobody has this phone number");
  const { ACCOUNT_ID, FULL_NAME, PHONE, EMAIL } = PATRON;
  const ACCOUNT = { ID: ACCOUNT_ID!, FULL_NAME, PHONE, EMAIL };
  return { CODE: String(device), ACCOUNT, PATRON, GIFT_CARDS: giftCardsOf(office, PATRON) };
}
