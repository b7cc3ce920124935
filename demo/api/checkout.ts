// What checkout asks before it pays: gift cards to choose from, and coupons.
import type { AppliedPromotion } from "@/records/checkout";
import type { Routes } from "../call";
import { withoutLogs } from "../office/giftCards";
import { validateCoupon } from "../office/promotions";
import { pageBelow } from "./paging";

export const checkoutRoutes: Routes = {
  /** By the end of the number, or all of it. */
  "POST cards/dumb": ({ office, body }) => {
    const search = String(body.SEARCH ?? "").replaceAll(" ", "");
    const found = office.giftCards.filter(({ PAN_ID }) => (PAN_ID ?? "").endsWith(search));
    const data = pageBelow(found, (body.CURSOR as { VALUE?: number } | null)?.VALUE ?? Number.POSITIVE_INFINITY);
    return { data: data.map(withoutLogs), hasMore: pageBelow(found, data.at(-1)?.ID).length > 0 };
  },
  "POST promotions/device/coupon/validate": ({ office, body, list }) =>
    validateCoupon(office, String(body.CODE), body.ACCOUNT, list<AppliedPromotion>("PROMOTIONS")),
};
