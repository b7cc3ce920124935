// Promotions, and the coupons that stand for them. A coupon is redeemed by the paid tickets that name it.
import type { AppliedPromotion } from "@/records/checkout";
import type { Promotion } from "@/records/menu";
import type { TicketRecord } from "@/records/tickets";
import { Refusal } from "../call";
import { type Coupon, exampleCoupons, examplePromotions } from "../seed/promotions";
import type { Database } from "./database";
import type { Office } from "./office";

export const promotionTables = (db: Database) => ({
  /** Those that cashiers pick from. */
  promotions: db.table<Promotion>("promotions", Object.values(examplePromotions)),
  coupons: db.table<Coupon>("coupons", exampleCoupons()),
});

/** The customer of each time that it was redeemed; null for one who wasn't known. */
export const redemptionsOf = (office: Office, { ID, REDEEMED_BEFORE = [] }: Coupon): (number | null)[] => [
  ...REDEEMED_BEFORE,
  ...office.tickets
    .filter(({ PROMOTION_USAGES, PAYMENT_INTENT, DATE_VOIDED }) => {
      return (
        !DATE_VOIDED &&
        PAYMENT_INTENT.PAYMENTS.length > 0 &&
        PROMOTION_USAGES?.some(({ COUPON_ID }) => COUPON_ID === ID)
      );
    })
    .map(({ ACCOUNT_ID }) => ACCOUNT_ID),
];

export function validateCoupon(office: Office, code: string, account: unknown, entries: AppliedPromotion[]) {
  const coupon = office.coupons.find(({ CODE }) => CODE === code.toUpperCase());
  if (!coupon) throw new Refusal("COUPON_INVALID", "No such coupon");
  const { ID, CODE, PROMOTION, DATE_START = 0, DATE_END, ACCOUNT_ID, MAX_REDEMPTIONS, MAX_PER_ACCOUNT } = coupon;
  const redemptions = redemptionsOf(office, coupon);
  const reasons = {
    COUPON_ALREADY_ADDED: entries.some(({ COUPON_ID }) => COUPON_ID === ID),
    COUPON_OUT_OF_DATE: Date.now() < DATE_START,
    COUPON_EXPIRED: DATE_END && Date.now() > DATE_END,
    COUPON_MAX_REDEMPTIONS_EXCEEDED: MAX_REDEMPTIONS && redemptions.length >= MAX_REDEMPTIONS,
    // Who has used it can be counted only for somebody who is known.
    COUPON_INCORRECT_ACCOUNT: ACCOUNT_ID ? account !== ACCOUNT_ID : MAX_PER_ACCOUNT && !account,
    COUPON_MAX_ACCOUNT_REDEMPTIONS_EXCEEDED:
      MAX_PER_ACCOUNT && redemptions.filter((by) => by === account).length >= MAX_PER_ACCOUNT,
  };
  const [reason] = Object.entries(reasons).find(([, holds]) => holds) ?? [];
  if (reason) throw new Refusal(reason);
  return { ID, CODE, PROMOTION };
}

/** What a ticket keeps of the entries that a register sends. */
export const toUsages = (office: Office, entries: AppliedPromotion[]): TicketRecord["PROMOTION_USAGES"] =>
  entries.map(({ ID, COUPON_ID = null, CODE = null }) => {
    const promotion = COUPON_ID ? office.coupons.get(COUPON_ID)?.PROMOTION : office.promotions.get(ID);
    if (promotion?.ID !== ID) throw new Refusal("PROMOTION_INVALID", `No such promotion: ${ID}`);
    return { PROMOTION_ID: ID, COUPON_ID, CODE };
  });
