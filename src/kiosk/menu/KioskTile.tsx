/*
 * Draws one product of the menu grid: its picture, name, lowest price and a line of description. A
 * product that is sold out stays visible under a veil but can't be pressed. The height is exported
 * because the grid computes its rows from it, so the tile's contents have to fit a size that is
 * fixed in advance.
 */
import { memo } from "react";
import { StyleSheet, Text, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { Picture } from "@/platform/Picture";
import { fetchMinimumProductPrice } from "@/pricing/products";
import { isSoldOut, type Product } from "@/records/menu";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, GRAY, PALE_ACCENT, VEILS, WHITE } from "@/ui/colors";
import { textStyle } from "@/ui/fonts";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { RADIUS, SPACE } from "@/ui/sizes";
import { toDollars } from "@/values/money";

/**
 * The 92 added below is the room for the texts. Two lines of the name at 26 and one of the
 * description at 22 take 74 of it, and the rest goes to the gap and the space around them. Larger
 * type or another line needs a larger number there, and the grid's rows follow.
 */
const PICTURE_HEIGHT = 200;
export const TILE_HEIGHT = PICTURE_HEIGHT + 92;

/** A product as the customer sees it: with the least that it costs. */
export const KioskTile = memo(({ product, onPress }: { product: Product; onPress: (product: Product) => void }) => {
  // Decides two things together: the press is disabled, and the veil is drawn last so that it lies
  // over the picture and texts.
  const isOut = isSoldOut(product);
  // The plus says that the price is a lower bound, as customizations may add to it. A product
  // without any shows the bare price.
  const price = `${toDollars(fetchMinimumProductPrice(product), true)}${product.CUSTOMIZATIONS.length ? "+" : ""}`;
  return (
    <Touchable disabled={isOut} onPress={() => onPress(product)} style={styles.touch}>
      <ShadowBox light style={styles.tile}>
        <View style={styles.picture}>
          <Picture uri={getObjectImage(product, "LOGO", "appicon.png")} width="100%" height={PICTURE_HEIGHT} />
        </View>
        <View style={styles.texts}>
          <View style={styles.row}>
            <Text numberOfLines={2} style={styles.name}>
              {product.NAME}
            </Text>
            <Text style={styles.price}>{price}</Text>
          </View>
          <Text numberOfLines={1} style={styles.description}>
            {product.DESCRIPTION}
          </Text>
        </View>
        {isOut && (
          <View style={styles.veil}>
            <Text style={styles.soldOut}>Out of Stock</Text>
          </View>
        )}
      </ShadowBox>
    </Touchable>
  );
});

/**
 * The name starts from a basis of 120 and may shrink, and the row may wrap, so a price that
 * doesn't fit beside the name moves below it.
 */
const styles = StyleSheet.create({
  touch: { flex: 1, borderRadius: RADIUS },
  tile: { flex: 1, marginTop: 0, overflow: "hidden" },
  picture: { height: PICTURE_HEIGHT, backgroundColor: PALE_ACCENT },
  texts: { flex: 1, justifyContent: "center", gap: SPACE.XS, paddingHorizontal: SPACE.L },
  row: { flexDirection: "row", flexWrap: "wrap", columnGap: SPACE.M },
  name: textStyle({
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 120,
    fontSize: 22,
    lineHeight: 26,
    fontWeight: "700",
    color: COLORS.TEXT_LIGHT_BLACK,
  }),
  price: textStyle({ fontSize: 22, lineHeight: 26, fontWeight: "700", color: COLORS.ACCENT }),
  description: textStyle({ fontSize: 16, lineHeight: 22, color: GRAY }),
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: VEILS.SOLD_OUT_AT_KIOSK,
  },
  soldOut: textStyle({ fontSize: 34, fontWeight: "700", color: WHITE }),
});
