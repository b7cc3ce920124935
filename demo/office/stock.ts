// The counts of products, and the ingredients that they are made of.
import { exampleIngredients } from "@/records/examples/stock";
import type { Call } from "../call";

export const stockCache = (_: Call) => ({
  rules: [],
  buttons: [],
  consumptions: [],
  expires: [],
  ingredients: Object.fromEntries(exampleIngredients.map((ingredient) => [ingredient.ID, ingredient])),
});
