/*
 * Lays out the sidebar, the products and the cart, and decides what a scanned barcode does. Keys
 * from the counter scanner are gathered by the wedge scanner, which calls scan with a finished
 * code; the camera comes in through scanWithCamera. Both look the product up in the store's menu
 * and end in sell, which adds it directly or opens its dialog. An unknown code leads to an offer
 * to assign it, or to an alert if it came from the camera.
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { announceRegister } from "@/devices/peer/announceRegister";
import { ScannerKeys } from "@/platform/ScannerKeys";
import type { Product } from "@/records/menu";
import type { RegisterRoutes } from "@/records/routes";
import { deviceSetting } from "@/records/settings";
import { getContentContainer, getStore } from "@/running";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { showAlert, showConfirm } from "@/ui/dialogs/alerts";
import { topSheet } from "@/ui/dialogs/openSheets";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { SPACE } from "@/ui/sizes";
import CartPanel from "./cart/CartPanel";
import { findByBarcode } from "./products/productMarks";
import RegisterProducts from "./products/RegisterProducts";
import RegisterSidebar from "./products/RegisterSidebar";
import { RegisterFeed } from "./RegisterFeed";
import ScannerModal from "./scanner/ScannerModal";
import { areScansResting, canSaleGrow, sellScanned } from "./scanner/sellScanned";
import { makeWedgeScanner } from "./scanner/wedgeScanner";

const pick = ({ shop }: RootState) => ({ hasScanner: deviceSetting(shop.deviceSettings, "BARCODE_SCANNER") === "1" });

type Props = NativeStackScreenProps<RegisterRoutes, "Cart"> & ReturnType<typeof pick> & WithActions;

/** The register: pages, products and the cart side by side, and the barcode scanner on the counter. */
class RegisterScreen extends Component<Props> {
  private readonly products = createRef<ComponentRef<typeof RegisterProducts>>();
  private readonly scannerModal = createRef<ComponentRef<typeof ScannerModal>>();
  /**
   * Wrapped in an arrow function because scan is an ordinary method and would lose its this if it
   * were passed bare.
   */
  private readonly scanner = makeWedgeScanner((code) => this.scan(code));
  /**
   * True while the question about an unknown code is on screen, so that a second scan does not ask
   * again.
   */
  private isAsking = false;
  private stopAnnouncing?: () => void;

  override componentDidMount() {
    this.stopAnnouncing = announceRegister();
  }

  /**
   * Undoes what the screen started: the scanner is stopped, and the function returned by
   * announceRegister is called.
   */
  override componentWillUnmount() {
    this.scanner.stop();
    this.stopAnnouncing?.();
  }

  /** A code from the scanner on the counter, which works as long as the register is in front and sells, in checkout too. */
  private scan(code: string) {
    // The parent navigator is asked, not this screen: with Checkout on top the Cart is no longer
    // focused, yet scans still count. Without a parent the register is taken to be in front.
    const isInFront = this.props.navigation.getParent()?.isFocused() ?? true;
    if (!isInFront || areScansResting()) return;
    // The camera's screen asks for a code, maybe for a gift card that pays.
    if (getContentContainer()?.getCurrentRoute()?.name === "Barcode") {
      // This comes before the check on whether the sale can grow, so a gift card's code still gets
      // through while the sale is being paid.
      return this.props.actions.updateGiftCardBarcode(code);
    }
    if (!canSaleGrow()) {
      return showAlert("Not Added", "This sale is being paid. Finish it, then scan the product again.");
    }
    // The menu is read from the store at the moment of the scan, so this screen need not subscribe
    // to the products.
    const product = findByBarcode(getStore()!.getState().menu.products, code);
    if (product) this.sell(product);
    else this.offerToAssign(code);
  }

  /**
   * Two guards cover two stretches of time: isAsking while the question is open, and the modal's
   * own isOpen once it has been accepted. A code that arrives in either is dropped.
   */
  private async offerToAssign(code: string) {
    // Who isn't sure that it was read scans it again.
    if (this.isAsking || this.scannerModal.current?.isOpen()) return;
    this.isAsking = true;
    try {
      await showConfirm("Barcode not Found", "Would you like to assign it to a new product?");
      this.scannerModal.current?.open(code);
    } catch {
      // Declined.
    } finally {
      // Runs after both answers. If it were skipped on a refusal, no later unknown code would be
      // offered again.
      this.isAsking = false;
    }
  }

  /** A code from the camera, whose screen is closing. */
  private readonly scanWithCamera = (code: string) => {
    // The sale is put off to a later timer turn, so the handler that closes the camera's screen
    // returns before a dialog may open.
    const product = findByBarcode(getStore()!.getState().menu.products, code);
    if (product) setTimeout(() => this.sell(product));
    else showAlert("Product not found", `Product not found with the following Barcode: ${code}`);
  };

  /**
   * Shared by the counter scanner, the camera and the modal that assigns codes; it is passed to
   * that modal as a prop, hence the arrow function.
   */
  private readonly sell = (product: Product) => {
    // A truthy result means the product has been dealt with and nothing has to be asked. Otherwise
    // it needs a choice: with a sheet open the cashier is only told so, and without one the
    // product's dialog opens.
    if (getStore()!.dispatch(sellScanned(product, tellNotSent))) return;
    // The dialog would take the place of what is being put together in another one.
    if (topSheet())
      showAlert(product.NAME, "Something has to be chosen for it. Close this dialog, then scan it again.");
    else this.products.current?.openProductModal(product, null, true);
  };

  override render() {
    return (
      <SafeAreaView style={styles.screen}>
        {this.props.hasScanner && <ScannerKeys onKey={this.scanner.onKey} />}
        <ScannerModal ref={this.scannerModal} onAssigned={this.sell} />
        <RegisterSidebar />
        <RegisterFeed>
          <RegisterProducts ref={this.products} navigation={this.props.navigation} onScan={this.scanWithCamera} />
        </RegisterFeed>
        <CartPanel navigation={this.props.navigation} />
      </SafeAreaView>
    );
  }
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    flexDirection: "row",
    paddingTop: SPACE.M,
    paddingRight: SPACE.M,
    paddingBottom: SPACE.M,
    backgroundColor: COLORS.NEW_BACKGROUND,
  },
});

export default setupReduxConnection(pick)(RegisterScreen);
