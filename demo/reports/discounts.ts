import { exampleMenu } from "@/records/examples/menu";
import type { DiscountSummary, DiscountUse } from "@/records/reports";
import type { LineItemDiscount } from "@/records/tickets";
import type { Office } from "../office/office";
import { spread, sum } from "../office/sum";
import { exampleCoupons } from "../seed/promotions";
import { groupBy, groupsOf } from "./group";
import { type Entry, platformOf } from "./ledger";

export function discountSummary(office: Office, entries: Entry[]): DiscountSummary {
  const promotions = [...office.promotions.list(), ...exampleCoupons().map(({ PROMOTION }) => PROMOTION)];
  const LOG = groupsOf(entries.flatMap(sharesOf), ({ use }) => use)
    .map((shares): DiscountUse => {
      const [{ entry, discount }] = shares;
      const { DISCOUNT_ID = null, PROMOTION_ID = null } = discount;
      const AMOUNT = sum(shares, ({ amount }) => amount);
      return {
        ...describe(office, entry, discount),
        DISCOUNT_ID,
        PROMOTION_ID,
        PROMOTION_NAME: promotions.find(({ ID }) => ID === PROMOTION_ID)?.NAME ?? null,
        IS_LINE_ITEM: 0,
        IS_TICKET_DISCOUNT: discount.IS_TICKET_DISCOUNT ? 1 : 0,
        DATE_PAYED: entry.time,
        PLATFORM: platformOf(entry),
        ...{ AMOUNT, AMOUNT_ADJUSTED: AMOUNT, AMOUNT_DISCOUNT: AMOUNT },
      };
    })
    .sort((a, b) => a.DATE_PAYED - b.DATE_PAYED);
  const figures = (uses: DiscountUse[]) => ({ COUNT: uses.length, AMOUNT_DISCOUNT: sum(uses, ({ AMOUNT }) => AMOUNT) });
  const BREAKDOWN = [...groupBy(LOG, ({ NAME, PROMOTION_NAME }) => NAME || PROMOTION_NAME || "Custom Discount")]
    .map(([NAME, uses]) => ({ NAME, ...figures(uses) }))
    .sort((a, b) => b.AMOUNT_DISCOUNT - a.AMOUNT_DISCOUNT);
  return { BREAKDOWN, TOTALS: figures(LOG), LOG };
}

type Discount = Partial<LineItemDiscount>;

const identify = ({ DISCOUNT_ID, PROMOTION_ID, REDEEM_RULE_ID, PERCENT_AMOUNT }: Discount) =>
  [DISCOUNT_ID, PROMOTION_ID, REDEEM_RULE_ID, PERCENT_AMOUNT].join();

/** What each of its discounts took off a line. The shares of a ticket's discount are one use of it together. */
function sharesOf(entry: Entry) {
  const { line, ticket, time, DISCOUNTS } = entry;
  if (!line || !DISCOUNTS) return [];
  const named = (line.DISCOUNTS ?? []).filter(({ AMOUNT_ADJUSTED }) => AMOUNT_ADJUSTED);
  const discounts: Discount[] = named.length ? named : [{}];
  const weights = discounts.map(({ AMOUNT_ADJUSTED = 1 }) => AMOUNT_ADJUSTED);
  return spread(DISCOUNTS, weights).map((amount, at) => {
    const discount = discounts[at]!;
    const use = discount.IS_TICKET_DISCOUNT ? `${time} ${identify(discount)}` : `${line.ID} ${at}`;
    return { entry, discount, amount, use: `${ticket.ID} ${use}` };
  });
}

/** A share has no name of its own, and a discount of the menu may have come without it. */
function describe(office: Office, { ticket, line }: Entry, share: Discount) {
  const given = share.IS_TICKET_DISCOUNT
    ? ticket.DISCOUNTS.find((whole) => identify(whole) === identify(share))
    : share;
  const ofProduct = office.products.get(Number(line?.OBJECT_ID))?.PRODUCT_DISCOUNTS;
  const offered =
    exampleMenu.discounts.find(({ ID }) => ID === share.DISCOUNT_ID) ??
    ofProduct?.find(({ DISCOUNT_ID }) => DISCOUNT_ID === share.DISCOUNT_ID);
  const NAME = given?.NAME || offered?.NAME || null;
  return { NAME, NOTES: given?.NOTES ?? null };
}
