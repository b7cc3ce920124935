/*
 * Tags the example products by matching their names, so a product can have several tags or none.
 */
import { exampleMenu } from "@/records/examples/menu";

/**
 * Matches anywhere in the name: "Iced Latte" would get the first two tags.
 */
const tag = (ID: number, NAME: string, name: RegExp) => ({
  ID,
  NAME,
  PRODUCTS: exampleMenu.products.filter((product) => name.test(product.NAME)).map((product) => product.ID),
});

/** What the owner has marked products with, across their categories. */
export const exampleTags = [
  tag(1, "With Milk", /latte|cappuccino|mocha|flat white|cortado|macchiato/i),
  tag(2, "Served Cold", /iced|cold|smoothie|lemonade|juice/i),
  tag(3, "Baked Here", /croissant|muffin|scone|roll|cookie|bread|brownie|cake/i),
];
