import { Refusal, type Routes } from "../call";
import { findProduct } from "../office/menu";
import type { Office } from "../office/office";

/** The products of a page that the location put together itself, in their new order. */
function place(office: Office, dashboard: string, products: unknown[]) {
  const ID = Number(dashboard);
  if (!office.placements.get(ID)) throw new Refusal("RECORD_NOT_FOUND", "No such dashboard");
  const PRODUCTS = products.map((id, SEQ) => ({ DASHBOARD_ID: ID, PRODUCT_ID: findProduct(office, id).ID, SEQ }));
  return office.placements.put({ ID, PRODUCTS }).PRODUCTS;
}

export const menuRoutes: Routes = {
  "POST products/seq": ({ office, list, tell }) => {
    for (const { PRODUCT_ID, SEQ } of list<{ PRODUCT_ID: number; SEQ: number }>("ITEMS")) {
      office.products.put({ ...findProduct(office, PRODUCT_ID), SEQ });
      tell("PRODUCT_UPDATE", { ID: PRODUCT_ID, SEQ });
    }
  },
  "PATCH products/dashboard/:id": ({ office, param, list }) => {
    const order = list<{ ID: string; SEQ: number }>("PRODUCTS").sort((a, b) => a.SEQ - b.SEQ);
    return place(
      office,
      param("id"),
      order.map(({ ID }) => ID),
    );
  },
  "POST products/dashboard/:id/batch": ({ office, param, list }) => place(office, param("id"), list("PRODUCTS")),
};
