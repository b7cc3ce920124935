/*
 * Shows a box for each coupon, with its code drawn as a QR picture and a count of its redemptions.
 */
import { create } from "qrcode";
import { redemptionsOf } from "../office/promotions";
import type { Demo } from "../server";
import { html } from "./layout";

/** The coupons that customers bring. */
export const couponsPage = ({ office }: Demo) =>
  html`<h1>Coupons</h1>
<p class="hint">At checkout, open "+ Coupon &amp; Promotions" and type a code, or hold it to the camera. The second
location has the other things to try: a free item for 100 points, a fundraiser, and a gratuity from six items on.</p>
<div class="row">${office.coupons.list().map(
    (coupon) => html`<section class="box coupon">${drawCode(coupon.CODE)}<h2>${coupon.CODE}</h2>
<p>${coupon.PROMOTION.NAME}</p><small>${coupon.NOTE}<br>Redeemed: ${redemptionsOf(office, coupon).length}.</small></section>`,
  )}</div>`;

function drawCode(text: string) {
  const { size, data } = create(text).modules;
  // The modules lie row by row in one flat list: with size 21, index 45 is column 3 of row 2, so
  // "M3 2h1v1h-1z". Spreading into an array matters, because map on a typed array would turn these
  // strings into numbers.
  const squares = [...data].map((isDark, at) => (isDark ? `M${at % size} ${Math.floor(at / size)}h1v1h-1z` : ""));
  // Leaves four modules of blank margin on each side, which scanners need: size 21 makes a box of
  // 29.
  return html`<svg role="img" aria-label="QR code of ${text}" viewBox="-4 -4 ${size + 8} ${size + 8}"
shape-rendering="crispEdges"><path d="${squares.join("")}"/></svg>`;
}
