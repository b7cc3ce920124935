import type { Customization, Product, TaxRate } from "@/records/menu";
import type { MenuState } from "./slices/menu";

type Part = Customization | TaxRate;

/**
 * The menu as it lies on the device. Products repeat the modifier groups and taxes that they share, which make up more
 * than half of it: here each stands once, and a product names its place. Nothing shows before the menu is read.
 */
interface SavedMenu extends Omit<MenuState, "products"> {
  products: (Omit<Product, "CUSTOMIZATIONS" | "TAX_RATES"> & { CUSTOMIZATIONS?: number[]; TAX_RATES?: number[] })[];
  parts: Part[];
}

export function packMenu({ products, ...menu }: MenuState): SavedMenu {
  const places = new Map<string, number>();
  const parts: Part[] = [];
  const placeOf = (part: Part) => {
    const text = JSON.stringify(part);
    if (!places.has(text)) places.set(text, parts.push(part) - 1);
    return places.get(text)!;
  };
  const pack = (product: Partial<Product>) => ({
    CUSTOMIZATIONS: product.CUSTOMIZATIONS?.map(placeOf), // news of a product may come without
    TAX_RATES: product.TAX_RATES?.map(placeOf),
  });
  return { ...menu, products: products.map((product) => ({ ...product, ...pack(product) })), parts };
}

/** Works in place on what was just read. Earlier versions have saved the menu as it is. */
export function unpackMenu(saved: SavedMenu | MenuState): object {
  if (!("parts" in saved)) return saved;
  const { parts, ...menu } = saved;
  const open = (places?: number[]) => places?.map((place) => parts[place]);
  for (const product of menu.products) {
    const { CUSTOMIZATIONS, TAX_RATES } = product;
    Object.assign(product, { CUSTOMIZATIONS: open(CUSTOMIZATIONS), TAX_RATES: open(TAX_RATES) });
  }
  return menu;
}
