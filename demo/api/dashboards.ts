// The register's pages that a location puts together itself. No event tells of them: devices follow at their next load.
import type { Dashboard } from "@/records/menu";
import { type Call, Refusal, type Routes } from "../call";
import { FIRST_ID, findOwn } from "../office/located";
import { findProduct } from "../office/menu";

/**
 * Stores a location's dashboards and, separately, the products placed on them. A placement has the
 * same ID as its dashboard, so the two are found and removed together. Both ways of setting
 * products end in place, which replaces the whole list.
 */
export const dashboardRoutes: Routes = {
  "POST register/dashboard": (call) => save(call, call.office.db.next("dashboard", FIRST_ID)),
  "PATCH register/dashboard/:id": (call) => save(call, idOf(call)),
  "DELETE register/dashboard/:id": (call) => {
    // Read once before the removals, because idOf needs the dashboard to be still there.
    const id = idOf(call);
    call.office.dashboards.remove(id);
    call.office.placements.remove(id);
  },

  "PATCH products/dashboard/:id": (call) => {
    // SEQ serves only for sorting here; place numbers afresh from 0, so 10, 20 and 40 become 0, 1
    // and 2.
    const order = call.list<{ ID: string; SEQ: number }>("PRODUCTS").sort((a, b) => a.SEQ - b.SEQ);
    return place(
      call,
      order.map(({ ID }) => ID),
    );
  },
  "POST products/dashboard/:id/batch": (call) => place(call, call.list("PRODUCTS")),
};

const idOf = (call: Call) => findOwn(call, call.office.dashboards).ID;

/**
 * Writes the whole record, so a PATCH must send every field again: a missing ICON clears the old
 * one.
 */
function save({ office, location, body, text, number }: Call, ID: number): Dashboard {
  const NAME = text("NAME").trim();
  if (!NAME) throw new Refusal("REQUEST_INVALID", "A dashboard needs a name");
  const ICON = body.ICON == null ? null : text("ICON");
  return office.dashboards.put({ ID, NAME, TYPE: number("TYPE"), ICON, LOCATION_ID: location.ID });
}

/** The dashboard's products, in their new order. */
function place(call: Call, products: unknown[]) {
  const { office } = call;
  const ID = idOf(call);
  const PRODUCTS = products.map((id, SEQ) => ({ DASHBOARD_ID: ID, PRODUCT_ID: findProduct(office, id).ID, SEQ }));
  return office.placements.put({ ID, PRODUCTS }).PRODUCTS;
}
