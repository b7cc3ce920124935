/*
 * Chooses which products the menu shows and draws them as a grid of two columns. The products pass
 * through three steps: those the kiosk offers at this minute, those a search finds among them, and
 * the ones to show. With neither a category nor a search result there is nothing to show, and an
 * invitation to tap a category takes the grid's place. The steps are memoised so that the grid,
 * itself memoised, redraws only when its list, its question or its handler changes.
 */
import { memo, useMemo, useState } from "react";
import { Image, StyleSheet, View } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import { MINUTE } from "@/records/common";
import type { Product } from "@/records/menu";
import { BY_NAME, isItemAvailable } from "@/register/products/menuPages";
import { TileGrid } from "@/ui/lists/TileGrid";
import { useFuzzySearch } from "@/ui/lists/useFuzzySearch";
import { SPACE } from "@/ui/sizes";
import { uniqueBy } from "@/values/lists";
import { compareSequence } from "@/values/sequence";
import { Subtitle, Title } from "../parts";
import { KioskTile, TILE_HEIGHT } from "./KioskTile";

interface Props {
  products: Product[];
  category: number | null;
  search: string;
  onPress: (product: Product) => void;
}

/** The tiles of a category. A search looks through all of them. */
export function KioskProducts({ products, category, search, onPress }: Props) {
  // Rounded down so that the number stays the same within a minute and the list below is kept
  // between renders. With MINUTE at 60,000, a time of 150,000 gives 2, and availability is then
  // asked for 120,000. No timer runs here: a new minute is noticed at the next render.
  const minute = Math.floor(officeTime() / MINUTE);
  const offered = useMemo(() => {
    const isOffered = (product: Product) =>
      product.KIOSK_ENABLED === 1 && isItemAvailable(product, minute * MINUTE) !== "HIDE_ITEM";
    // One product may be listed more than once, and the grid tells its tiles apart by `ID`.
    return uniqueBy(products.filter(isOffered), "ID");
  }, [products, minute]);
  const found = useFuzzySearch(offered, search, BY_NAME);
  const shown = useMemo(() => {
    // Without a category the matches keep the search's own order, and without a search either this
    // is undefined, which brings up the invitation.
    if (category === null) return found?.items;
    // Matches come from all offered products, not just from this category. They are copied first
    // because `sort` works in place and would reorder the list that belongs to the search.
    return [...(found?.items ?? offered.filter(({ CATEGORY_ID }) => CATEGORY_ID === category))].sort(compareSequence);
  }, [offered, found, category]);
  if (!shown) return <Invitation />;
  // Only a search gets this message. A category without offered products gives an empty list and
  // an empty grid.
  if (found && shown.length === 0) return <Subtitle style={styles.nothing}>Nothing on the menu has that name</Subtitle>;
  return <Tiles products={shown} question={`${category} ${found?.search}`} onPress={onPress} />;
}

/**
 * The memo holds only while `products` and `onPress` keep their identity, so the caller has to
 * pass a memoised list and a fixed handler.
 */
const Tiles = memo(({ products, question, onPress }: Pick<Props, "products" | "onPress"> & { question: string }) => (
  <TileGrid
    items={products}
    idOf={({ ID }) => ID}
    columns={2}
    rowHeight={TILE_HEIGHT + SPACE.M}
    inset={SPACE.M}
    question={question}
    renderItem={(product) => <KioskTile product={product} onPress={onPress} />}
  />
));

const Invitation = memo(() => {
  // Zero until the first layout is known. The side is then the smaller of the height divided by
  // 1.7 and the width less both margins: a height of 850 gives 500 if the width allows it, which
  // leaves room for the hint above the picture.
  const [side, setSide] = useState(0);
  return (
    <View
      style={styles.invitation}
      onLayout={({ nativeEvent: { layout } }) => setSide(Math.min(layout.height / 1.7, layout.width - 2 * SPACE.XL))}
    >
      <View style={styles.hint}>
        <Image source={require("../../../assets/images/kiosk/arrow.png")} aria-hidden style={styles.arrow} />
        <Title style={styles.hintText}>Tap a category to get started</Title>
      </View>
      <Image
        source={require("../../../assets/images/kiosk/products.png")}
        aria-hidden
        style={{ width: side, height: side }}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  nothing: { marginTop: 96, marginHorizontal: SPACE.XL },
  invitation: { flex: 1, alignItems: "center", justifyContent: "center", gap: SPACE.XXL, overflow: "hidden" },
  hint: { maxWidth: "100%", flexDirection: "row", alignItems: "center", gap: SPACE.L, paddingHorizontal: SPACE.XL },
  arrow: { width: 108, height: 72 },
  hintText: { flexShrink: 1, fontSize: 30 },
});
