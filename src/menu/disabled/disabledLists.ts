import { type Customization, isSoldOut, type Product } from "@/records/menu";

/** The kinds of disabled products: what the menu and its button say, and which products each keeps. */
export const SHOW_OPTIONS: { label: string; button: string; keeps: (product: Product) => unknown }[] = [
  { label: "All Disabled Products", button: "Show All", keeps: () => true },
  { label: "Out of Stock", button: "Out of Stock", keeps: isSoldOut },
  { label: "Disabled on Mobile", button: "Mobile", keeps: (product) => !isSoldOut(product) && product.KIOSK_ENABLED },
  { label: "Disabled on Kiosk", button: "Kiosk", keeps: ({ KIOSK_ENABLED }) => KIOSK_ENABLED === 0 },
];

export interface DisabledFilter {
  category: number | null;
  /** A place in `SHOW_OPTIONS`. */
  showOption: number;
}

/** What can't be ordered online: first what is out of stock, then what kiosks still sell, each by its name. */
export function listDisabledProducts(products: Product[], { category, showOption }: DisabledFilter): Product[] {
  return products
    .filter(({ ENABLED, CATEGORY_ID }) => ENABLED === 0 && (category === null || CATEGORY_ID === category))
    .filter(SHOW_OPTIONS[showOption]!.keeps)
    .map((product) => ({ product, key: `${rankOf(product)}${product.NAME.toLowerCase()}` }))
    .sort((a, b) => Number(a.key > b.key) - Number(a.key < b.key)) // much faster than by the locale's rules
    .map(({ product }) => product);
}

const rankOf = (product: Product) => (isSoldOut(product) ? 0 : 2) + (product.KIOSK_ENABLED ? 0 : 1);

/** Every group that is switched off, once for each product that has it, in the menu's order. */
export const listDisabledGroups = (products: Product[]): { product: Product; group: Customization }[] =>
  products.flatMap((product) =>
    (product.CUSTOMIZATIONS ?? []).filter(({ ENABLED }) => ENABLED === 0).map((group) => ({ product, group })),
  );
