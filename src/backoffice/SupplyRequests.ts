// Ingredients and their stock. Each operation is one request, and its path goes out as it stands here: the back office
// minds a slash at the end.
import type { Ingredient, IngredientCount, PurchaseOrder, WasteType } from "@/records/stock";
import type { Answer } from "./fillGaps";
import { request } from "./request";
import type { Method, Patience } from "./transport";

type Id = number | string;
/**
 * The parameters follow from the literal types of path and method. A PATCH of "counts/{ID}" takes
 * an id and a body, a GET of "counts/" takes nothing. A path typed as plain string would lose its
 * id parameter, so pass literals.
 */
type Arguments<Path, Verb> = [
  ...(Path extends `${string}{ID}${string}` ? [id: Id] : []),
  ...(Verb extends "POST" | "PATCH" ? [body?: object] : []),
];

/** Takes the id where the path has a place for one, and then the body. */
const operation =
  <Verb extends Method>(method: Verb, patience?: Patience) =>
  <Path extends string>(path: Path) =>
  <Reply = unknown>(...given: Arguments<Path, Verb>): Promise<Answer<Reply>> => {
    // A path without a place for an id gets an empty one put in front, so that the body is second
    // either way: createUnit(body) becomes ["", body]. The cast is needed because the compiler
    // can't work out the tuple while path and method are still generic.
    const [id, body] = (path.includes("{ID}") ? given : ["", ...given]) as unknown as [Id, object?];
    // With the id 7, "counts/{ID}/execute" becomes "counts/7/execute". A path without the mark
    // stays as it is, since the split then yields a single piece.
    return request<Reply>(path.split("{ID}").join(String(id)), method, body, patience);
  };

/**
 * Method, path and arguments are given in three separate calls, and only the last one sends
 * anything. That lets a table fix the reply's type after the path, as in
 * get("counts/{ID}")<IngredientCount>; without it the reply is unknown.
 */
const get = operation("GET");
/**
 * For whole lists, the orders and the counts: request is told that the answer may take long.
 */
const getWhole = operation("GET", { isLong: true });
/**
 * The body is optional for the compiler, so it won't notice one that was forgotten.
 */
const post = operation("POST");
const patch = operation("PATCH");
const remove = operation("DELETE");

/**
 * The type after a path only informs the compiler; nothing here checks the reply against it.
 */
export const IngredientRequests = {
  fetchIngredients: get("recipes/ingredients"),
  fetchIngredient: get("recipes/ingredients/{ID}")<Ingredient>,
  createIngredient: post("recipes/ingredients"),
  updateIngredient: patch("recipes/ingredients/{ID}"),
  deleteIngredient: remove("recipes/ingredients/{ID}"),
  attachIngredient: post("recipes/ingredients/{ID}/attach"),
};

/**
 * Creating a unit has the slash at the end and listing them has not, so don't copy one path to the
 * other.
 */
export const UnitRequests = {
  fetchUnits: get("recipes/units"),
  fetchUnit: get("recipes/units/{ID}"),
  updateUnit: patch("recipes/units/{ID}"),
  createUnit: post("recipes/units/"),
  deleteUnit: remove("recipes/units/{ID}"),
};

/**
 * Contacts and items have paths of their own, where the id is the contact's or the item's, not the
 * vendor's.
 */
export const VendorRequests = {
  fetchVendors: get("vendors/"),
  fetchVendor: get("vendors/{ID}"),
  createVendor: post("vendors"),
  updateVendor: patch("vendors/{ID}"),
  createVendorContact: post("vendor-contacts"),
  updateVendorContact: patch("vendor-contacts/{ID}"),
  deleteVendorContact: remove("vendor-contacts/{ID}"),
  createVendorItem: post("vendor/items"),
  updateVendorItem: patch("vendor/items/{ID}"),
  deleteVendorItem: remove("vendor/items/{ID}"),
};

export const PurchaseOrderRequests = {
  fetchPurchaseOrders: getWhole("purchase/orders/")<PurchaseOrder[]>,
  fetchPurchaseOrder: get("purchase/orders/{ID}"),
  createPurchaseOrder: post("purchase/orders"),
  updatePurchaseOrder: patch("purchase/orders/{ID}"),
  deletePurchaseOrder: remove("purchase/orders/{ID}"),
  receivePurchaseOrder: post("purchase/orders/receive/{ID}"),
  sendPurchaseOrder: post("purchase/orders/send/{ID}"),
};

export const IngredientCategoryRequests = {
  fetchCategories: get("recipes/categories"),
  fetchCategory: get("recipes/categories/{ID}"),
  createCategory: post("recipes/categories"),
};

export const IngredientCountRequests = {
  fetchCounts: getWhole("counts/")<IngredientCount[]>,
  fetchCount: get("counts/{ID}")<IngredientCount>,
  updateCount: patch("counts/{ID}"),
  createCount: post("counts/")<IngredientCount>,
  execute: post("counts/{ID}/execute"),
};

/**
 * The id of attachRecipe stands after "product/", unlike that of attachIngredient, which comes
 * before the verb.
 */
export const RecipeRequests = {
  fetchRecipes: get("recipes/"),
  fetchRecipe: get("recipes/{ID}"),
  createRecipe: post("recipes/"),
  updateRecipe: patch("recipes/{ID}"),
  deleteRecipe: remove("recipes/{ID}"),
  attachRecipe: post("recipes/product/{ID}"),
};

export const StockRequests = {
  quickStock: post("stocks/quick/{ID}"),
  resetStock: patch("stocks/reset/{ID}"),
  executeRecipe: post("stocks/recipe/{ID}"),
};

export const ConversionRequests = {
  createConversion: post("recipes/units/conversions"),
  updateConversion: patch("recipes/units/conversions/{ID}"),
};

export const WasteRequests = {
  fetchWasteTypes: get("wastes/types")<WasteType[]>,
  fetchWasteType: get("wastes/types/{ID}"),
  createWasteType: post("wastes/types"),
  updateWasteType: patch("wastes/types/{ID}"),
  recordWasteEvent: post("wastes/record"),
};
