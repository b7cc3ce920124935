import type { NavigationProp } from "@react-navigation/native";
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import DigitalCardModal from "@/customers/giftCards/DigitalCardModal";
import EditProductModal from "@/menu/edit/EditProductModal";
import type { Product } from "@/records/menu";
import type { RegisterRoutes } from "@/records/routes";
import { deviceSetting } from "@/records/settings";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import EnhancedProductModal from "../productDialog/EnhancedProductModal";
import ProductModal from "../productDialog/ProductModal";
import { DISCOUNTS_AND_FEES } from "./menuPages";
import { ProductPage } from "./ProductPage";
import { SpecialPage } from "./SpecialPage";

const pick = ({ register, cart, shop, hardware }: RootState) => ({
  isSpecialPage: register.category === DISCOUNTS_AND_FEES,
  isEditing: cart.edit,
  hasTabs: deviceSetting(shop.deviceSettings, "PRODUCT_MODAL_V2_ENABLED") === "1",
  isScanning: hardware.scanning,
});

interface Props extends ReturnType<typeof pick>, WithActions {
  navigation: NavigationProp<RegisterRoutes>;
  /** Gets each code that the camera reads. */
  onScan: (code: string) => void;
}

/** The products, and the dialogs that a tap on one opens. */
class RegisterProducts extends Component<Props> {
  private readonly classicModal = createRef<ComponentRef<typeof ProductModal>>();
  private readonly tabbedModal = createRef<ComponentRef<typeof EnhancedProductModal>>();
  private readonly editor = createRef<ComponentRef<typeof EditProductModal>>();
  private readonly giftCard = createRef<ComponentRef<typeof DigitalCardModal>>();
  private stopListening = () => {};

  override componentDidMount() {
    this.stopListening = this.props.navigation.addListener("focus", () => {
      if (!this.props.isScanning) return; // else the gift card dialog has sent the user to the camera
      setTimeout(() => this.giftCard.current?.open(), 1);
      this.props.actions.updateScanning(false);
    });
  }

  override componentWillUnmount() {
    this.stopListening();
  }

  /** Sells a product at once, or opens its dialog: always with `forceModal`, and for a line that is in the cart. */
  readonly openProductModal = (
    product: Product,
    line: LineItem | null = null,
    forceModal = false,
    presetSelections: LineItemSelection[] | null = null,
  ) => {
    const modal = this.props.hasTabs ? this.tabbedModal : this.classicModal;
    modal.current?.open(product, line, forceModal, presetSelections);
  };

  private readonly press = (product: Product) => {
    if (this.props.isEditing) this.editor.current?.open(product);
    else this.openProductModal(product);
  };

  private readonly longPress = (product: Product) => this.openProductModal(product, null, true);

  private readonly scan = () => {
    const { navigation, actions, onScan } = this.props;
    actions.sendDisplay("camera", false, { barcodeType: "POS_BARCODE" });
    navigation.navigate("Barcode", { mode: "Barcode", onScan });
  };

  override render() {
    return (
      <View style={styles.area}>
        <ProductModal ref={this.classicModal} />
        <EnhancedProductModal ref={this.tabbedModal} />
        {this.props.isEditing && <EditProductModal ref={this.editor} />}
        <DigitalCardModal ref={this.giftCard} />
        {this.props.isSpecialPage ? (
          <SpecialPage onScan={this.scan} onSellGiftCard={() => this.giftCard.current?.open()} />
        ) : (
          <ProductPage onPress={this.press} onLongPress={this.longPress} />
        )}
      </View>
    );
  }
}

const styles = StyleSheet.create({ area: { flex: 1 } });

export default setupReduxConnection(pick)(RegisterProducts);
