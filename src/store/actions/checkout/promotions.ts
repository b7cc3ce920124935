import { request } from "@/backoffice/request";
import { productIdOf } from "@/pricing/menuProducts";
import { attachPromotionDiscount, countPromotionDiscounts, removePromotionDiscount } from "@/pricing/promotions";
import type { AppliedPromotion } from "@/records/checkout";
import type { Promotion } from "@/records/menu";
import type { Thunk } from "@/store/reducer";
import { changeSale } from "./changeSale";

// Promotions, picked from the list or behind a coupon's code. The promises are those of `changeSale`.

/** A code that the back office has accepted. */
interface Coupon {
  ID: number;
  CODE: string;
  PROMOTION: Promotion;
}

/** Rejects with the back office's reason why this customer can't use the code on this sale. */
export const validateCoupon =
  (CODE: string): Thunk<Promise<Coupon>> =>
  (_, getState) => {
    const { accountID: ACCOUNT, promotions: PROMOTIONS } = getState().ticket;
    return request<Coupon>("promotions/device/coupon/validate", "POST", { CODE, ACCOUNT, PROMOTIONS });
  };

export const applyPromotion = (promotion: Promotion) => attach({ ...promotion, PROMOTION_ID: promotion.ID });

/** `sale` is the `uniqueID` of the one that the code was checked for: the answer may come when another is being paid. */
export const applyCoupon =
  ({ ID, CODE, PROMOTION }: Coupon, sale: string | null): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const entry = { ...PROMOTION, COUPON_ID: PROMOTION.COUPON_ID ?? ID, CODE: PROMOTION.CODE ?? CODE };
    return getState().ticket.uniqueID === sale && dispatch(attach(entry));
  };

const attach =
  (entry: Promotion & AppliedPromotion): Thunk<Promise<boolean>> =>
  (dispatch, getState) =>
    dispatch(
      changeSale(({ discounts, promotions, ...sale }) => {
        const { products } = getState().menu;
        const items = sale.items.map((line) =>
          line.product ? line : { ...line, product: products.find(({ ID }) => ID === productIdOf(line)) },
        );
        const count = () => countPromotionDiscounts(entry.ID, items, discounts);
        const before = count();
        attachPromotionDiscount(entry, items, discounts);
        if (count() === before) throw new Error("The promotion covers no line");
        return { ...sale, items, discounts, promotions: [...promotions, entry] };
      }),
    );

/** Every entry of that promotion goes with its discounts. */
export const takePromotionOff = (entry: AppliedPromotion) =>
  changeSale((sale) => {
    removePromotionDiscount(entry, sale.items, sale.discounts);
    return sale;
  });
