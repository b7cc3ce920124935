import { type Cents, HOUR, MINUTE } from "@/records/common";
import type { BillingAccount, GiftCardRecord, Patron } from "@/records/customers";
import { exampleLocation, OPENED } from "@/records/examples";
import { examplePatrons } from "@/records/examples/customers";
import type { SupportText } from "@/records/shop";

export const exampleSupportText = (now = Date.now()): SupportText => ({
  ID: 1,
  PHONE: "14155550161",
  NAME: "June Abara",
  CONTENT: "Hi! Do you have oat milk for a birthday order of twelve lattes?",
  DATE_CREATED: now - 20 * MINUTE,
  DATE_CLOSED: null,
  USER_TEXT: 1,
});

const giftCard = (ID: number, PAN_ID: string | null, BALANCE: Cents, patron: Patron | null): GiftCardRecord => ({
  ID,
  PAN_ID,
  LAST_EIGHT: PAN_ID?.slice(-8) ?? null,
  FULL_NAME: patron?.FULL_NAME ?? null,
  PHONE: patron?.PHONE ?? null,
  BALANCE,
  DATE_CREATED: OPENED + ID * 24 * HOUR,
  DATE_SCHEDULED: null,
  LOCATION_ID: exampleLocation.ID,
  PATRON_ID: patron?.ID ?? null,
  ACCOUNT_ID: patron?.ACCOUNT_ID ?? null,
  LOGO: null,
});

const [ada = null, ben = null, cleo = null] = examplePatrons(3);

/** Physical cards have a printed number, digital ones belong to a patron. */
export const exampleGiftCards: GiftCardRecord[] = [
  giftCard(1, "6006490012345671", 2500, null),
  giftCard(2, "6006490012345689", 500, null),
  giftCard(3, "6006490012345697", 0, null),
  giftCard(4, null, 5000, ada),
  giftCard(5, null, 1275, ben),
];

const account = (ID: number, NAME: string, PHONE: string, PIN: number, member: Patron | null): BillingAccount => ({
  ID,
  UNIQUE_ID: `bill_example${ID}`,
  NAME,
  PHONE,
  EMAIL: null,
  PIN,
  NOTES: null,
  TOTAL: 0,
  TICKETS: [],
  PAYMENTS: [],
  INVOICES: [],
  MEMBERS: member ? [{ ID: member.ID, FULL_NAME: member.FULL_NAME }] : [],
});

export const exampleBillingAccounts: BillingAccount[] = [
  account(1, "Harbor Books", "14155550171", 4021, ada),
  account(2, "Alder Bay Elementary", "14155550172", 5530, cleo),
];
