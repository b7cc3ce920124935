/*
 * Builds a menu of any size by repeating the example products, and swaps it into the replies that
 * a page gets from the server. The index at the end of each name keeps it unique, so a bench can
 * find a tile by `nameOf`.
 */
import type { Page } from "playwright-core";
import { exampleMenu } from "@/records/examples/menu";

export const PRODUCTS = 2000;
export const CATEGORIES = 60;

const examples = exampleMenu.products;
export const nameOf = (index: number) => `${examples[index % examples.length]!.NAME} ${index}`;
export const categoryOf = (ID: number) => `Category ${ID}`;

/** Each product lies in the category after that of the one before it, and is sold with one tap. */
export function largeMenu(count: number) {
  const categories = Array.from({ length: CATEGORIES }, (_, index) => {
    return { ID: index + 1, NAME: categoryOf(index + 1), SEQ: index + 1, POS_ENABLED: 1 as const };
  });
  // Product 0 lies in category 1, product 59 in category 60, and product 60 in category 1 again.
  const products = Array.from({ length: count }, (_, index) => ({
    ...examples[index % examples.length]!,
    ID: 10_000 + index,
    NAME: nameOf(index),
    SEQ: index + 1,
    CATEGORY_ID: 1 + (index % CATEGORIES),
    ONE_CLICK: 1 as const,
    INVENTORY: null,
  }));
  return { products, categories };
}

/**
 * Call it before the page loads its menu. The rest of the server's reply stays as it was.
 */
export async function giveLargeMenu(page: Page, count = PRODUCTS) {
  const menu = largeMenu(count);
  await page.route("**/partner/cache*", async (route) => {
    const response = await route.fetch();
    const reply = await response.json();
    Object.assign(reply.data, menu);
    await route.fulfill({ response, json: reply });
  });
}
