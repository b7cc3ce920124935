// The regulars, what is kept about them, and what they write to the café.
import type { Address, MarketingSubscription, Patron, PatronSavedCard } from "@/records/customers";
import { exampleFundraiser, exampleRedeemRules } from "@/records/examples/offers";
import type { SupportText } from "@/records/shop";
import { type Call, Refusal } from "../call";
import type { Tell } from "../counter/cardReader";
import { exampleAddresses, exampleSavedCards, exampleSubscriptions, exampleTexts, regulars } from "../seed/customers";
import { listAccounts } from "./billing";
import type { Database } from "./database";
import { findPatron } from "./loyalty";
import type { Office } from "./office";

/** A record of one customer's account. */
export type Owned<Kind> = Kind & { ID: number; ACCOUNT_ID: number };

export const customerTables = (db: Database, now = Date.now()) => ({
  patrons: db.table<Patron>("patrons", regulars),
  addresses: db.table<Owned<Address>>("addresses", exampleAddresses),
  savedCards: db.table<Owned<PatronSavedCard>>("savedCards", exampleSavedCards),
  subscriptions: db.table<Owned<MarketingSubscription>>("subscriptions", exampleSubscriptions),
  /** Cards whose sales earn points for an account by themselves. */
  linkedCards: db.table<{ ID: string; ACCOUNT_ID: number }>("linkedCards", []),
  supportTexts: db.table<SupportText>("supportTexts", exampleTexts(now)),
  fundraisers: [exampleFundraiser(now)],
});

export const customerCache = ({ office }: Call) => ({
  supportTexts: office.supportTexts.list(),
  redeemRules: Object.values(exampleRedeemRules),
  giftCardImages: ["giftcard1.png", "giftcard2.png", "giftcard3.png"],
  textCampaigns: [],
  billings: listAccounts(office),
});

export const isPhone = (text: unknown): text is string => typeof text === "string" && /^1\d{10}$/.test(text);
export const isEmail = (text: unknown): text is string => typeof text === "string" && /^\S+@\S+\.\S+$/.test(text);

/** The customer with this phone or e-mail address: a new one only when nobody has either. */
export function signUp(office: Office, { FULL_NAME, PHONE, EMAIL, BIRTH_DATE_UTC }: Record<string, unknown>): Patron {
  if ((!PHONE && !EMAIL) || (PHONE && !isPhone(PHONE)) || (EMAIL && !isEmail(EMAIL))) {
    throw new Refusal("REQUEST_INVALID", "A customer needs a phone number or an e-mail address");
  }
  const known = findPatron(office, { PHONE, EMAIL });
  if (known) return known;
  const ID = office.db.next("patron", 10_001);
  return office.patrons.put({
    ID,
    ACCOUNT_ID: 100_000 + ID,
    MEMBER_ID: `cus_example${ID}`,
    FULL_NAME: String(FULL_NAME ?? ""),
    PHONE: isPhone(PHONE) ? PHONE : null,
    EMAIL: isEmail(EMAIL) ? EMAIL : null,
    NOTES: null,
    POINTS: 0,
    LIFETIME: 0,
    ...(BIRTH_DATE_UTC ? { BIRTH_DATE_UTC } : {}),
  });
}

/** Keeps a text between the café and a customer, and tells the devices. The café's own need nobody's attention. */
export function addText(office: Office, tell: Tell, PHONE: string, CONTENT: string, from: "customer" | "café"): void {
  if (!isPhone(PHONE)) throw new Refusal("PHONE_INVALID", `No phone number: ${PHONE}`);
  const now = Date.now();
  const text = office.supportTexts.put({
    ID: office.db.next("text", 1001),
    PHONE,
    NAME: findPatron(office, { PHONE })?.FULL_NAME ?? null,
    CONTENT,
    DATE_CREATED: now,
    DATE_CLOSED: from === "café" ? now : null,
    USER_TEXT: from === "café" ? 0 : 1,
  });
  tell("SUPPORT_TEXT", text);
}
