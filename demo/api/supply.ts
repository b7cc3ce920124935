// The stock of ingredients: what comes in, is made, is thrown away and is counted.
import { exampleUnits } from "@/records/examples/stock";
import type { Ingredient, PurchaseOrderItem } from "@/records/stock";
import { type Call, Refusal, type Routes } from "../call";
import { changeStock, displaySizeOf, findIngredient, sizeOf } from "../office/ingredients";
import { FIRST_ID, findOwn, listOwn } from "../office/located";
import { byPin } from "../office/staff";

/**
 * Turns stock requests into signed changes of an ingredient's CURRENT_STOCK. The routes that move
 * stock work out a STOCK_DELTA in the ingredient's base unit and hand it to changeStock with a
 * TYPE that tells why it moved. Quantities that come with a unit go through readAmount, while
 * resets and counts name a new level from which the current stock is subtracted. The waste type
 * IDs are positions in this list plus one, so a type put in the middle would renumber those after
 * it.
 */
const wasteTypes = ["Expired", "Spilled", "Made Wrong", "Damaged"].map((NAME, at) => ({ ID: at + 1, NAME }));

export const supplyRoutes: Routes = {
  "GET ingredients/cache": ({ office }) => ({
    ingredients: office.ingredients.list(),
    ingredientUnits: exampleUnits,
    stockUnits: exampleUnits,
  }),
  "GET recipes/ingredients/:id": ingredientOf,

  "POST stocks/quick/:id": (call) => {
    const ingredient = ingredientOf(call);
    const STOCK_DELTA = readAmount(call, ingredient);
    changeStock(call.office, call.tell, ingredient.ID, { TYPE: "STOCK", STOCK_DELTA, COST: call.number("COST") });
  },
  "PATCH stocks/reset/:id": (call) => {
    const { ID, CURRENT_STOCK } = ingredientOf(call);
    // The request names the new level, so going from 12 to 9 gives -3. No unit is read, so
    // NEW_QUANTITY has to be in the unit of CURRENT_STOCK.
    const STOCK_DELTA = readQuantity(call.body.NEW_QUANTITY) - CURRENT_STOCK;
    // Only a fall can be waste: from 12 to 15 stays a RESET even with RECORD_WASTE set.
    const TYPE = call.body.RECORD_WASTE && STOCK_DELTA < 0 ? "WASTE" : "RESET";
    changeStock(call.office, call.tell, ID, { TYPE, STOCK_DELTA });
  },
  "POST stocks/recipe/:id": (call) => {
    const { office, tell } = call;
    const ingredient = ingredientOf(call);
    // A negative quantity would run the recipe backwards, giving the children back and lowering
    // the product.
    if (call.number("QUANTITY") <= 0) throw new Refusal("QUANTITY_INVALID");
    const made = readAmount(call, ingredient);
    for (const { ID, NAME, QUANTITY } of ingredient.CHILDREN ?? []) {
      // A child's QUANTITY is for one base unit of the product: at 0.5 each, making 4 needs 2, and
      // a stock of exactly 2 is enough.
      if (findIngredient(office, ID).CURRENT_STOCK < QUANTITY * made) {
        const name = "INGREDIENT_OUT_OF_STOCK";
        throw new Refusal(name, name, { error: { name, extra: { ID, NAME } } });
      }
      changeStock(office, tell, ID, { TYPE: "PRODUCTION", STOCK_DELTA: -QUANTITY * made });
    }
    changeStock(office, tell, ingredient.ID, { TYPE: "PRODUCTION", STOCK_DELTA: made });
  },

  "GET wastes/types": () => wasteTypes,
  "POST wastes/record": (call) => {
    const { office, tell, text, number } = call;
    const employee = byPin(office, text("EMPLOYEE_PIN"));
    if (!employee) throw new Refusal("EMPLOYEE_INVALID");
    const WASTE_TYPE_ID = number("WASTE_TYPE_ID");
    if (!wasteTypes.some(({ ID }) => ID === WASTE_TYPE_ID)) throw new Refusal("WASTE_TYPE_INVALID");
    const ingredient = findIngredient(office, number("INGREDIENT_ID"));
    const wasted = readAmount(call, ingredient, true);
    if (wasted <= 0) throw new Refusal("QUANTITY_INVALID");
    // The request gives waste as a positive amount; the sign is turned here, so 3 wasted is booked
    // as -3.
    const change = { TYPE: "WASTE", STOCK_DELTA: -wasted, WASTE_TYPE_ID, EMPLOYEE_ID: employee.ID } as const;
    changeStock(office, tell, ingredient.ID, change);
  },

  "GET purchase/orders": (call) => listOwn(call, call.office.purchaseOrders),
  "POST purchase/orders/receive/:id": (call) => {
    const { office, tell, list } = call;
    const order = findOwn(call, office.purchaseOrders);
    // The RECEIVED status stored at the end makes a second request for the same order stop here,
    // before it adds the stock again.
    if (order.STATUS !== "SENT") throw new Refusal("PURCHASE_ORDER_INVALID", `The order is ${order.STATUS}`);
    // Goes by the lines of the stored order: one that the request leaves out refuses it, and an
    // extra one in the request is ignored.
    const ITEMS = order.ITEMS.map((ordered) => {
      const came = list<PurchaseOrderItem>("ITEMS").find(({ ID }) => ID === ordered.ID);
      if (!came) throw new Refusal("REQUEST_INVALID", `${ordered.NAME} is missing`);
      const { QUANTITY, AMOUNT, AMOUNT_TAX, TOTAL } = came;
      // Number.isInteger turns down text and undefined as well. A line of which nothing came is
      // sent with 0.
      if (![QUANTITY, AMOUNT, AMOUNT_TAX].every((each) => Number.isInteger(each) && each >= 0)) {
        throw new Refusal("QUANTITY_INVALID", `${ordered.NAME} needs whole numbers of 0 or more`);
      }
      if (TOTAL !== AMOUNT + AMOUNT_TAX) throw new Refusal("AMOUNT_INVALID", "Cost and tax aren't the total");
      const { INGREDIENT_ID, CASE_SIZE, UNIT_ID } = ordered;
      // 3 cases of 12, in a unit of size 2, add 72. Case size and unit are taken from the order,
      // not from the request.
      const STOCK_DELTA = QUANTITY * CASE_SIZE * sizeOf(findIngredient(office, INGREDIENT_ID), UNIT_ID);
      // TOTAL is for one case, so 3 cases at 550 cost 1650.
      changeStock(office, tell, INGREDIENT_ID, { TYPE: "PURCHASE", STOCK_DELTA, COST: QUANTITY * TOTAL });
      return { ...ordered, QUANTITY, AMOUNT, AMOUNT_TAX, TOTAL };
    });
    return office.purchaseOrders.put({ ...order, STATUS: "RECEIVED", ITEMS });
  },

  "GET counts": (call) => listOwn(call, call.office.ingredientCounts),
  "POST counts": ({ office, location, text }) => {
    const ID = office.db.next("ingredientCount", FIRST_ID);
    const draft = { STATUS: "DRAFT", EXECUTED_ON: null };
    return office.ingredientCounts.put({ ID, LOCATION_ID: location.ID, NAME: text("NAME"), ...draft });
  },
  "GET counts/:id": (call) => findOwn(call, call.office.ingredientCounts),
  /** Its quantities are in the display units; null leaves an ingredient alone. */
  "POST counts/:id/execute": (call) => {
    const { office, tell, record } = call;
    const count = findOwn(call, office.ingredientCounts);
    if (count.STATUS !== "DRAFT") throw new Refusal("COUNT_INVALID", "The count was executed already");
    for (const [id, counted] of Object.entries(record("INGREDIENTS"))) {
      // A counted 0 isn't skipped: it brings the stock down to nothing.
      if (counted === null) continue;
      const ingredient = findIngredient(office, id);
      // 4 counted at a display size of 10 make 40; against a stock of 45 that is a change of -5.
      const STOCK_DELTA = readQuantity(counted) * displaySizeOf(ingredient) - ingredient.CURRENT_STOCK;
      changeStock(office, tell, ingredient.ID, { TYPE: "COUNT", STOCK_DELTA });
    }
    return office.ingredientCounts.put({ ...count, STATUS: "EXECUTED", EXECUTED_ON: Date.now() });
  },
};

function ingredientOf({ office, param }: Call): Ingredient {
  return findIngredient(office, param("id"));
}

/** The request's quantity, in the ingredient's base unit. */
const readAmount = ({ body }: Call, ingredient: Ingredient, isWaste?: boolean): number =>
  readQuantity(body.QUANTITY) * sizeOf(ingredient, body.UNIT_ID, isWaste);

/** A number, or the text of one. */
function readQuantity(quantity: unknown): number {
  // Blank text stays text and is refused below, since Number would make it 0.
  const number = typeof quantity === "string" && quantity.trim() ? Number(quantity) : quantity;
  if (typeof number === "number" && Number.isFinite(number)) return number;
  throw new Refusal("QUANTITY_INVALID", `${JSON.stringify(quantity)} is no number`);
}
