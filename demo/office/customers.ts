// The regulars, their gift cards and house accounts, and what they write to the café.
import type { BillingAccount, GiftCardRecord, Patron } from "@/records/customers";
import { examplePatrons } from "@/records/examples/customers";
import { exampleFundraiser, exampleRedeemRules } from "@/records/examples/offers";
import type { SupportText } from "@/records/shop";
import type { Call } from "../call";
import { exampleBillingAccounts, exampleGiftCards, exampleSupportText } from "../seed/customers";
import type { Database } from "./database";

export const customerTables = (db: Database, now = Date.now()) => ({
  patrons: db.table<Patron>("patrons", examplePatrons(5000)),
  giftCards: db.table<GiftCardRecord & { ID: number }>("giftCards", exampleGiftCards as []),
  billings: db.table<BillingAccount>("billings", exampleBillingAccounts),
  /** Cards whose sales earn points for an account by themselves. */
  linkedCards: db.table<{ ID: string; ACCOUNT_ID: number }>("linkedCards", []),
  // Read already: on the register an unread one is a dot that nothing on it would take away.
  supportTexts: db.table<SupportText>("supportTexts", [{ ...exampleSupportText(now), ID: 1, DATE_CLOSED: now }]),
  fundraisers: [exampleFundraiser(now)],
});

export const customerCache = ({ office }: Call) => ({
  supportTexts: office.supportTexts.list(),
  redeemRules: Object.values(exampleRedeemRules),
  giftCardImages: [],
  textCampaigns: [],
  billings: office.billings.list(),
});
