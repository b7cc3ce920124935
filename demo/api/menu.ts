/*
 * Stores the new SEQ of each listed product, leaving its other fields alone, and tells of each
 * change separately.
 */
import type { Routes } from "../call";
import { findProduct } from "../office/menu";

export const menuRoutes: Routes = {
  "POST products/seq": ({ office, list, tell }) => {
    for (const { PRODUCT_ID, SEQ } of list<{ PRODUCT_ID: number; SEQ: number }>("ITEMS")) {
      office.products.put({ ...findProduct(office, PRODUCT_ID), SEQ });
      tell("PRODUCT_UPDATE", { ID: PRODUCT_ID, SEQ });
    }
  },
};
