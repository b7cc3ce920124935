/*
 * Shows three fixed cards above the discount tiles. The first opens a modal that lives here,
 * reached through a ref; the other two only call back to the parent, which does the scanning and
 * the gift card sale. The cards are passed to `DiscountTiles` as its header, so that they belong
 * to its list.
 */
import { type ComponentRef, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import DiscountTiles from "../discounts/DiscountTiles";
import CustomItemModal from "./CustomItemModal";
import { ProductLongCard } from "./ProductLongCard";

interface Props {
  onScan: () => void;
  onSellGiftCard: () => void;
}

/** What is sold or given without being on the menu: custom products, gift cards, discounts, fees. */
export function SpecialPage({ onScan, onSellGiftCard }: Props) {
  // Null until the modal has mounted, hence the optional call in the first card's `onPress`.
  const customItem = useRef<ComponentRef<typeof CustomItemModal>>(null);
  // These aren't products of the menu: each card gets just a name and a description, without an
  // `ID` or a price.
  const rows = (
    <View style={styles.rows}>
      <ProductLongCard
        custom
        product={{ NAME: "Custom Product", DESCRIPTION: "Sell a product with a custom price." }}
        logo={<Icon name="apple-alt" size={64} color={COLORS.ACCENT} />}
        onPress={() => customItem.current?.open()}
      />
      <ProductLongCard
        custom
        product={{ NAME: "Gift Card", DESCRIPTION: "Sell a physical or digital gift card." }}
        logo={<Icon name="gift-card" size={64} color={COLORS.ACCENT} />}
        onPress={onSellGiftCard}
      />
      <ProductLongCard
        custom
        product={{ NAME: "Barcode", DESCRIPTION: "Add product to cart by barcode." }}
        logo={<Icon name="barcode" size={64} color={COLORS.ACCENT} />}
        onPress={onScan}
      />
    </View>
  );
  return (
    <>
      {/* Outside of the list, which turning the tablet makes anew. */}
      <CustomItemModal ref={customItem} />
      <DiscountTiles header={rows} />
    </>
  );
}

const styles = StyleSheet.create({ rows: { gap: SPACE.M, padding: SPACE.M / 2 } });
