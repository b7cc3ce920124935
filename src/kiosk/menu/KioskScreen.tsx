import { Component, createRef } from "react";
import { Image, Keyboard, ScrollView, StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { getItemTotalSum } from "@/pricing/totals";
import type { Product } from "@/records/menu";
import { RegisterCategory } from "@/register/products/RegisterSidebar";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { firstWord, withoutFee } from "../order";
import { TINT } from "../parts";
import { type KioskProps, resetTo } from "../stack";
import { KioskProductModal } from "./KioskProductModal";
import { KioskProducts } from "./KioskProducts";
import { KioskSearch } from "./KioskSearch";

interface State {
  search: string;
  /** Its `ID`; null until one is chosen. */
  category: number | null;
}

/** The menu: the categories, and beside them their products or those that a search finds. */
class KioskScreen extends Component<KioskProps, State> {
  override state: State = { search: "", category: null };
  private readonly productModal = createRef<KioskProductModal>();
  private readonly searchBox = createRef<KioskSearch>();
  private readonly exitModal = createRef<ConfirmModal>();

  private readonly showCategory = (category: number) => {
    Keyboard.dismiss();
    this.searchBox.current?.clear();
    this.setState({ category });
  };

  private readonly setSearch = (search: string) => this.setState({ search });

  private readonly openProduct = (product: Product) => {
    Keyboard.dismiss();
    this.productModal.current?.open(product);
  };

  private readonly exitOrder = async () => {
    const { actions, navigation } = this.props;
    if (!(await this.exitModal.current?.open())) return;
    resetTo(navigation, "Home");
    actions.endKioskOrder();
  };

  override render() {
    const { actions } = this.props;
    return (
      <BackgroundScreen containerStyle={styles.screen}>
        {this.renderCategories()}
        <View style={styles.panel}>
          <View style={styles.top}>
            <KioskSearch ref={this.searchBox} onChange={this.setSearch} />
            <View style={styles.cart}>{this.renderCartButton()}</View>
          </View>
          {this.renderProducts()}
        </View>
        <KioskProductModal ref={this.productModal} actions={actions} />
        <ConfirmModal ref={this.exitModal} title="Leave Order" message="Are you sure you want to exit this order?" />
      </BackgroundScreen>
    );
  }

  private renderProducts() {
    return <KioskProducts products={this.props.kiosk.products} {...this.state} onPress={this.openProduct} />;
  }

  private renderCategories() {
    const { categories, settings } = this.props.kiosk;
    const offered = categories.filter(({ PRODUCTS, KIOSK_ENABLED }) => KIOSK_ENABLED === 1 && PRODUCTS?.length);
    const uri = getObjectImage(settings, "KIOSK_LOGO", "appicon.png");
    return (
      <View style={styles.side}>
        <Image source={{ uri }} aria-hidden style={styles.logo} />
        <ScrollView
          role="tablist"
          aria-label="Categories"
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.tabs}
        >
          {offered.map(({ ID, NAME }) => (
            <RegisterCategory
              key={ID}
              page={ID}
              label={NAME}
              active={ID === this.state.category}
              onPress={this.showCategory}
            />
          ))}
        </ScrollView>
        <Touchable onPress={this.exitOrder} style={styles.exit}>
          <TaveText style={styles.exitText}>Exit Order</TaveText>
        </Touchable>
      </View>
    );
  }

  private renderCartButton() {
    const { kiosk, navigation } = this.props;
    const lines = withoutFee(kiosk.cart);
    const isEmpty = lines.length === 0;
    return (
      <TaveButton
        disabled={isEmpty}
        onPress={() => navigation.navigate("Cart")}
        containerStyle={[styles.button, isEmpty && styles.welcome]}
        textStyle={[styles.label, isEmpty && styles.welcomeText]}
      >
        {isEmpty
          ? `Welcome ${firstWord(kiosk.name)}, add items to checkout!`
          : `View Cart - ${lines.length} items $${toDollars(getItemTotalSum(lines))}`}
      </TaveButton>
    );
  }
}

const styles = StyleSheet.create({
  screen: { flexDirection: "row", paddingLeft: 0 },
  side: { width: 175 },
  logo: {
    width: 82,
    height: 82,
    alignSelf: "center",
    marginTop: SPACE.S,
    marginBottom: SPACE.XL,
    borderRadius: RADIUS,
  },
  tabs: { gap: SPACE.S },
  exit: {
    marginHorizontal: SPACE.M,
    marginTop: SPACE.M,
    paddingVertical: SPACE.M,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: "rgba(255, 255, 255, 0.35)",
  },
  exitText: { fontSize: 20, textAlign: "center", color: WHITE },
  panel: { flex: 1, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE },
  top: { flexDirection: "row", gap: SPACE.M, padding: SPACE.L + 2, paddingBottom: SPACE.M },
  cart: { flex: 4 },
  button: { height: 68, overflow: "hidden", paddingVertical: 0, paddingHorizontal: SPACE.L },
  label: { flexShrink: 1 },
  welcome: { borderColor: TINT, backgroundColor: TINT },
  welcomeText: { color: COLORS.NEW_BACKGROUND },
});

export default setupReduxConnection(["kiosk"])(KioskScreen);
