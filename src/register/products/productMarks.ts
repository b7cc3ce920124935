import { areProductIngredientsAvailable } from "@/pricing/stock";
import { isSoldOut, type Product } from "@/records/menu";

/** Products, and what else is shown on a tile: it has a name. */
export type Shown = Partial<Product> & Pick<Product, "NAME">;

export const isTaxFree = (product: Shown): boolean => Boolean(product.TAX_DISABLED) || product.TAX_RATES?.length === 0;

/** Counted out, or short of something that it is made of, with what the cart needs already. */
export const isOutOfStock = (product: Shown): boolean =>
  isSoldOut(product) ||
  Boolean(product.INGREDIENTS?.some(({ STOCK, PRODUCT_QUANTITY }) => STOCK < PRODUCT_QUANTITY)) ||
  (product.RECIPES !== undefined && areProductIngredientsAvailable(product as Product) !== null);

/** The first product with this code. */
export const findByBarcode = (products: Product[], code: string): Product | undefined =>
  products.find(({ BARCODE }) => BARCODE != null && String(BARCODE) === code);
