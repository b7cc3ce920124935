/*
 * Calls each listed operation with request mocked, and compares the path, method and body that it
 * hands over. The expectations are one text, parsed here into name, method and path, so an
 * operation that isn't in the text goes unchecked.
 */
import { request } from "./request";
import * as tables from "./SupplyRequests";

jest.mock("./request");

/** With the id 7. The back office minds a slash at the end. */
const REQUESTS = `
  fetchIngredients GET recipes/ingredients, fetchIngredient GET recipes/ingredients/7,
  createIngredient POST recipes/ingredients, updateIngredient PATCH recipes/ingredients/7,
  deleteIngredient DELETE recipes/ingredients/7, attachIngredient POST recipes/ingredients/7/attach,
  fetchUnits GET recipes/units, fetchUnit GET recipes/units/7, updateUnit PATCH recipes/units/7,
  createUnit POST recipes/units/, deleteUnit DELETE recipes/units/7,
  fetchVendors GET vendors/, fetchVendor GET vendors/7, createVendor POST vendors, updateVendor PATCH vendors/7,
  createVendorContact POST vendor-contacts, updateVendorContact PATCH vendor-contacts/7,
  deleteVendorContact DELETE vendor-contacts/7, createVendorItem POST vendor/items,
  updateVendorItem PATCH vendor/items/7, deleteVendorItem DELETE vendor/items/7,
  fetchPurchaseOrders GET purchase/orders/, fetchPurchaseOrder GET purchase/orders/7,
  createPurchaseOrder POST purchase/orders, updatePurchaseOrder PATCH purchase/orders/7,
  deletePurchaseOrder DELETE purchase/orders/7, receivePurchaseOrder POST purchase/orders/receive/7,
  sendPurchaseOrder POST purchase/orders/send/7,
  fetchCategories GET recipes/categories, fetchCategory GET recipes/categories/7, createCategory POST recipes/categories,
  fetchCounts GET counts/, fetchCount GET counts/7, updateCount PATCH counts/7, createCount POST counts/,
  execute POST counts/7/execute,
  fetchRecipes GET recipes/, fetchRecipe GET recipes/7, createRecipe POST recipes/, updateRecipe PATCH recipes/7,
  deleteRecipe DELETE recipes/7, attachRecipe POST recipes/product/7,
  quickStock POST stocks/quick/7, resetStock PATCH stocks/reset/7, executeRecipe POST stocks/recipe/7,
  createConversion POST recipes/units/conversions, updateConversion PATCH recipes/units/conversions/7,
  fetchWasteTypes GET wastes/types, fetchWasteType GET wastes/types/7, createWasteType POST wastes/types,
  updateWasteType PATCH wastes/types/7, recordWasteEvent POST wastes/record`;

test("each operation goes out with its method, its path and its body", () => {
  // All tables are merged into one by operation name. If two tables shared a name, the later one
  // would hide the earlier.
  const operations: Record<string, (...given: unknown[]) => unknown> = Object.assign({}, ...Object.values(tables));
  for (const entry of REQUESTS.split(",")) {
    // Entries are cut at commas, so the trim takes off the line breaks and indents before the
    // three words are split.
    const [name = "", method = "", path = ""] = entry.trim().split(" ");
    // The name serves as the body, so a body left over from another call would not match. Sending
    // a purchase order is a POST that goes out without one.
    const body = /POST|PATCH/.test(method) && name !== "sendPurchaseOrder" ? { name } : undefined;
    // A 7 in the expected path tells that the operation takes an id: "counts/7" is called with 7
    // and the body, "counts/" with the body alone.
    operations[name]!(...(path.includes("7") ? [7, body] : [body]));
    // The fourth argument, the patience of long lists, is cut off and not compared.
    expect(jest.mocked(request).mock.lastCall!.slice(0, 3)).toEqual([path, method, body]);
  }
});
