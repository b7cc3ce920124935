/*
 * Holds the chosen category and the search text, and hands both to the product list, which works
 * out what to show. The sidebar and the search box report back through handlers that set this
 * state, while the product and exit dialogs are opened through refs. A pressed tile opens the
 * product dialog, the cart button leads on to the cart, and leaving has to be confirmed before the
 * order is ended. Until the kiosk has a location, a loading notice stands in for the products.
 */
import { Component, createRef } from "react";
import { Keyboard, StyleSheet, View } from "react-native";
import { getItemTotalSum } from "@/pricing/totals";
import type { Product } from "@/records/menu";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, PALE_ACCENT, WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Spinner } from "@/ui/layout/Spinner";
import { RADIUS, SPACE } from "@/ui/sizes";
import { toDollars } from "@/values/money";
import { firstWord, withoutFee } from "../order";
import { Subtitle, Title } from "../parts";
import { type KioskProps, resetTo } from "../stack";
import { KioskProductModal } from "./KioskProductModal";
import { KioskProducts } from "./KioskProducts";
import { KioskSearch } from "./KioskSearch";
import { KioskSidebar } from "./KioskSidebar";

interface State {
  search: string;
  /** Its `ID`; null until one is chosen. */
  category: number | null;
}

/** The menu: the categories, and beside them their products or those that a search finds. */
class KioskScreen extends Component<KioskProps, State> {
  /**
   * Nothing here sets the category back to null, so once one is chosen the product list no longer
   * shows its invitation while this screen stays mounted.
   */
  override state: State = { search: "", category: null };
  /**
   * The dialogs and the search box are reached through refs, so opening or clearing them needs no
   * state here.
   */
  private readonly productModal = createRef<KioskProductModal>();
  private readonly searchBox = createRef<KioskSearch>();
  private readonly exitModal = createRef<ConfirmModal>();

  /**
   * The handlers are fields and not inline functions because the sidebar, the search box and the
   * grid skip a redraw only when they are given the same function again.
   */
  private readonly showCategory = (category: number) => {
    Keyboard.dismiss();
    // The box keeps its own text, so it has to be emptied by its own method. That also reports an
    // empty search to `setSearch`; otherwise the old matches would go on standing in for the
    // chosen category.
    this.searchBox.current?.clear();
    this.setState({ category });
  };

  private readonly setSearch = (search: string) => this.setState({ search });

  private readonly openProduct = (product: Product) => {
    // The keyboard may still be up from a search, and would otherwise remain as the product opens.
    Keyboard.dismiss();
    this.productModal.current?.open(product);
  };

  private readonly exitOrder = async () => {
    const { actions, navigation } = this.props;
    // Anything but a yes keeps the order, and so does a dialog that isn't mounted, as the result
    // is then undefined.
    if (!(await this.exitModal.current?.open())) return;
    // The move to Home is asked for before the order is ended, and both happen only after the
    // answer.
    resetTo(navigation, "Home");
    actions.endKioskOrder();
  };

  override render() {
    // The sidebar and both dialogs are rendered whether or not the menu has arrived, so the
    // customer can leave while it is still loading.
    const { actions, kiosk } = this.props;
    return (
      <BackgroundScreen containerStyle={styles.screen}>
        <KioskSidebar
          categories={kiosk.categories}
          settings={kiosk.settings}
          category={this.state.category}
          onCategory={this.showCategory}
          onExit={this.exitOrder}
        />
        <View style={styles.panel}>
          <View style={styles.top}>
            <KioskSearch ref={this.searchBox} onChange={this.setSearch} />
            <View style={styles.cart}>{this.renderCartButton()}</View>
          </View>
          {kiosk.location ? (
            <KioskProducts products={kiosk.products} {...this.state} onPress={this.openProduct} />
          ) : (
            <MenuOnItsWay />
          )}
        </View>
        <KioskProductModal ref={this.productModal} actions={actions} />
        <ConfirmModal ref={this.exitModal} title="Leave Order" message="Are you sure you want to exit this order?" />
      </BackgroundScreen>
    );
  }

  private renderCartButton() {
    const { kiosk, navigation } = this.props;
    // The fee is left out of the count and the sum alike: two chosen lines and a fee read as 2
    // items, and a cart that holds only a fee counts as empty. The button is then disabled and
    // greets the customer instead.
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

/** The kiosk was started without a line, and goes on trying. */
const MenuOnItsWay = () => (
  <View role="status" style={styles.loading}>
    <Title>Loading the menu...</Title>
    <Subtitle>If it doesn’t appear soon, please order at the counter.</Subtitle>
    <Spinner color={COLORS.ACCENT} size={64} />
  </View>
);

const styles = StyleSheet.create({
  screen: { flexDirection: "row", paddingLeft: 0 },
  panel: { flex: 1, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE },
  top: { flexDirection: "row", gap: SPACE.M, padding: SPACE.L + 2, paddingBottom: SPACE.M },
  cart: { flex: 4 },
  loading: { flex: 1, alignItems: "center", justifyContent: "center", gap: SPACE.XL, padding: SPACE.XL },
  button: { height: 68, overflow: "hidden", paddingVertical: 0, paddingHorizontal: SPACE.L },
  label: { flexShrink: 1 },
  welcome: { borderColor: PALE_ACCENT, backgroundColor: PALE_ACCENT },
  welcomeText: { color: COLORS.NEW_BACKGROUND },
});

export default setupReduxConnection(["kiosk"])(KioskScreen);
