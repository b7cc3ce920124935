import { memo } from "react";
import type { Product } from "@/records/menu";
import { TileGrid } from "@/ui/lists/TileGrid";
import { SPACE } from "@/ui/sizes";
import { NoProducts } from "./NoProducts";
import { CARD_HEIGHT, ProductCard } from "./ProductCard";
import { LONG_CARD_HEIGHT, ProductLongCard } from "./ProductLongCard";

interface Props {
  products: Product[];
  /** Tiles in so many columns; null: rows. */
  columns: number | null;
  /** The page and the search that they answer. */
  question: string;
  onPress: (product: Product) => void;
  onLongPress: (product: Product) => void;
}

/** Products to sell, as tiles or as rows. */
export const ProductGrid = memo(({ products, columns, question, onPress, onLongPress }: Props) => {
  if (products.length === 0) return <NoProducts />;
  const Card = columns ? ProductCard : ProductLongCard;
  return (
    <TileGrid
      key={columns}
      items={products}
      idOf={({ ID }) => ID}
      columns={columns ?? 1}
      rowHeight={(columns ? CARD_HEIGHT : LONG_CARD_HEIGHT) + SPACE.M}
      inset={SPACE.M / 2}
      question={question}
      renderItem={(product) => <Card product={product} onPress={onPress} onLongPress={onLongPress} />}
    />
  );
});
