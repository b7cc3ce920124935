import type { Product } from "@/records/menu";
import { TileGrid } from "@/ui/lists/TileGrid";
import { SPACE } from "@/ui/sizes";
import { CARD_HEIGHT, ProductCard, Veil } from "./ProductCard";

interface Props {
  products: Product[];
  /** Their ids, in the order in which they were chosen. */
  chosen: ReadonlySet<number>;
  onToggle: (product: Product) => void;
  columns: number;
  tileHeight?: number;
  /** What the products answer: another search begins at the top again. */
  question: string;
}

/** Tiles to choose a dashboard's products from. */
export const ProductChoices = ({ products, chosen, onToggle, tileHeight = CARD_HEIGHT, ...grid }: Props) => (
  <TileGrid
    {...grid}
    items={products}
    idOf={({ ID }) => ID}
    rowHeight={tileHeight + SPACE.M}
    inset={SPACE.XL - SPACE.M / 2}
    renderItem={(product) => (
      <ProductCard product={product} onPress={onToggle}>
        {chosen.has(product.ID) && <Veil>Selected</Veil>}
      </ProductCard>
    )}
  />
);

/** The choice after a tap on a product: it leaves, or joins at the end. */
export function toggled(chosen: ReadonlySet<number>, { ID }: Product): ReadonlySet<number> {
  const next = new Set(chosen);
  if (!next.delete(ID)) next.add(ID);
  return next;
}
