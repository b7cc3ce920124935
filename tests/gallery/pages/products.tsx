/*
 * Opens products in either of two dialogs and lists the lines of the cart beside them. Loading the
 * module sets up the store with menu, supplies and settings, before the component first renders
 * and reads the cart. Both dialogs stay mounted and are opened through refs, with a product alone
 * or with the cart line to open again.
 */
import { type ComponentRef, useRef, useState } from "react";
import { ScrollView, View } from "react-native";
import { useSelector } from "react-redux";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleIngredients } from "@/records/examples/stock";
import type { Product } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import EnhancedProductModal from "@/register/productDialog/EnhancedProductModal";
import ProductModal from "@/register/productDialog/ProductModal";
import type { RootState } from "@/store/reducer";
import { setupStore } from "@/store/setupStore";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import { updateSupplyData } from "@/store/slices/supply";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";

const { latte, icedLatte, omelette, turkeyClub, saladBar, catering, croissant, tumbler } = exampleProducts;
/**
 * Builds a product with many flags from the omelette. It takes the second and third option groups
 * of the latte and the club, and turns off the options at odd positions. Groups and options are
 * copied, so the example products keep theirs. The ID is still the omelette's, which is why the
 * buttons are keyed by NAME, and that must stay unique.
 */
const marked: Product = {
  ...omelette,
  NAME: "Everything Marked",
  ENABLED: 0,
  KIOSK_ENABLED: 0,
  TAX_RATES: [],
  CUSTOMIZATIONS: [latte, turkeyClub].flatMap(({ CUSTOMIZATIONS }) =>
    CUSTOMIZATIONS.slice(1, 3).map((group) => ({
      ...group,
      OPTIONS: group.OPTIONS.map((option, at) => ({ ...option, ENABLED: at % 2 ? 0 : 1 })),
    })),
  ),
  RECIPES: [2203, 2302].map((OPTION_ID) => ({
    ID: 3,
    NAME: "Oat Milk",
    RECIPE_COST: 1e6,
    PRODUCT_ID: omelette.ID,
    OPTION_ID,
    VARIANT_OPTION_ID: null,
  })),
};
const products = [latte, icedLatte, omelette, turkeyClub, saladBar, catering, croissant, tumbler, marked];

/** The product dialogs, with the café's menu. A tap on a line of the cart opens it again. */
export default function Products() {
  const [hasTabs, setTabs] = useState(false);
  const classic = useRef<ComponentRef<typeof ProductModal>>(null);
  const tabbed = useRef<ComponentRef<typeof EnhancedProductModal>>(null);
  const items = useSelector((state: RootState) => state.cart.items);
  // The dialog is picked at the moment of the tap, so Tabs affects the next opening only. Before
  // the refs are set, the call does nothing.
  const open = (product: Product, line?: LineItem) => (hasTabs ? tabbed : classic).current?.open(product, line);
  // Tapping a line's price opens the classic dialog with this product, whatever Tabs says, to show
  // a line whose product has no customizations to offer. Tapping its name uses the line's own
  // product.
  const notFound = { NAME: "Product Not Found", CUSTOMIZATIONS: [] };
  return (
    <View style={{ flex: 1, flexDirection: "row", backgroundColor: "#292C4B" }}>
      <ScrollView contentContainerStyle={{ padding: 24, gap: 12, flexDirection: "row", flexWrap: "wrap" }}>
        <TaveButton onPress={() => setTabs(!hasTabs)}>Tabs</TaveButton>
        {products.map((product) => (
          <TaveButton key={product.NAME} alt onPress={() => open(product)}>
            {product.NAME}
          </TaveButton>
        ))}
      </ScrollView>
      <View style={{ width: 275, margin: 12, padding: 12, backgroundColor: "white", borderRadius: 12 }}>
        {items.map((line) => (
          <View key={line.ID}>
            <TaveButton alt onPress={() => open(line.product!, line)}>
              {`${line.QUANTITY} ${line.NAME}`}
            </TaveButton>
            <TaveText onPress={() => classic.current?.open(notFound, line)}>{toDollars(line.TOTAL, true)}</TaveText>
          </View>
        ))}
      </View>
      <ProductModal ref={classic} />
      <EnhancedProductModal ref={tabbed} />
    </View>
  );
}

const { dispatch } = setupStore();
/**
 * Takes ruleDiscounts out of the menu, so the update below carries the other keys only.
 */
const { ruleDiscounts: _, ...menu } = exampleMenu;
dispatch(updateMenu(menu));
dispatch(updateSupplyData(exampleIngredients));
dispatch(updateShop({ settings: { KIOSK_ENABLED: "1" } }));
