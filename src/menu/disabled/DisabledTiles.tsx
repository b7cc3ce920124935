/*
 * Shows products in a grid of five columns, or a line of text when there are none. Pressing a card
 * passes its product to the one `EditProductModal` that all tiles share. That editor stands
 * outside the choice between grid and text, so it stays mounted when an edit empties the list.
 */
import { type ComponentRef, useCallback, useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Customization, Product } from "@/records/menu";
import { CARD_HEIGHT, ProductCard } from "@/register/products/ProductCard";
import { COLORS } from "@/ui/colors";
import { TileGrid } from "@/ui/lists/TileGrid";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import EditProductModal from "../edit/EditProductModal";

interface Props {
  tiles: { product: Product; group?: Customization }[];
  /** Stands there when there are none. */
  nothing: string;
  /** What they answer: another filter begins at the top again. */
  question?: string;
}

/** Two lines of a group's name. */
const LABEL_HEIGHT = 34;

/** Tiles of products, each of which opens the product editor. */
export function DisabledTiles({ tiles, nothing, question }: Props) {
  const editor = useRef<ComponentRef<typeof EditProductModal>>(null);
  // Keeps its identity between renders, so the cards don't get a new `onPress` each time.
  const edit = useCallback((product: Product) => editor.current?.open(product), []);
  // The first tile decides the row height for all, so either every tile has a group or none has.
  // Ids join product and group, since one product can appear once for each of its groups.
  return (
    <View style={styles.area}>
      {tiles.length === 0 ? (
        <TaveText style={styles.nothing}>{nothing}</TaveText>
      ) : (
        <TileGrid
          items={tiles}
          idOf={({ product, group }) => `${product.ID} ${group?.ID}`}
          columns={5}
          rowHeight={CARD_HEIGHT + SPACE.M + (tiles[0]?.group ? LABEL_HEIGHT : 0)}
          inset={SPACE.XL - SPACE.M / 2}
          question={question}
          renderItem={({ product, group }) => (
            <ProductCard product={product} modifierLabel={group?.NAME || undefined} onPress={edit} />
          )}
        />
      )}
      <EditProductModal ref={editor} />
    </View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, justifyContent: "center", paddingTop: SPACE.M, borderTopWidth: 1, borderColor: COLORS.BORDER },
  nothing: { fontSize: 20, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
});
