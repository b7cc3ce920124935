/*
 * Asks which product a scanned code belongs to and saves the code to that product. `open` takes
 * the code and shows the sheet, `onSelectProduct` sends the request, and success closes the sheet.
 * Only when it has closed does `finish` report the product to the parent. Closing the sheet
 * without a saved choice reports nothing.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { Product } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { PillButton } from "@/ui/buttons/PillButton";
import { Sheet } from "@/ui/dialogs/Sheet";
import { Submission } from "@/ui/dialogs/Submission";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

const pick = ({ menu }: RootState) => ({ products: menu.products });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Gets the product that has the code now, once the dialog is gone. */
  onAssigned: (product: Product) => void;
}

interface State {
  /** The `ID` of the chosen product. */
  product: number | null;
  /**
   * The code to give away, set by `open` and kept until the next `open`.
   */
  barcode: string;
}

/** Gives a code that no product has to one. */
class ScannerModal extends Component<Props, State> {
  override state: State = { product: null, barcode: "" };
  private readonly sheet = createRef<Sheet>();
  private readonly saving = new Submission(this);
  /**
   * Carries the product from the answered request to `finish`. It stays undefined when the sheet
   * is merely dismissed.
   */
  private assigned: Product | undefined;

  open = (barcode = "") => {
    // Clears the last choice, so that a new code can't be confirmed for the product chosen before.
    this.setState({ product: null, barcode });
    this.sheet.current?.open();
  };

  /**
   * False as well before the sheet has mounted.
   */
  isOpen = () => this.sheet.current?.isOpen() ?? false;

  readonly onSelectProduct = async () => {
    // Held fast for the whole request, since the state may have another code by the time the
    // answer comes.
    const { barcode: BARCODE } = this.state;
    const product = this.props.products.find(({ ID }) => ID === this.state.product);
    // Nothing chosen, or the product has left the menu since it was chosen.
    if (!product) return;
    await this.saving.run({
      send: () => request(`products/${product.ID}`, "PATCH", { BARCODE }),
      done: () => {
        // Say code A is being saved, the sheet is closed and opened anew for B: the answer for A
        // finds B in the state and must not close the sheet or report a product.
        if (!this.isOpen() || this.state.barcode !== BARCODE) return; // left meanwhile: nothing is sold
        // Has to be set before closing, because `finish` reads it when the sheet reports that it
        // has closed.
        this.assigned = product;
        this.sheet.current?.close();
      },
      failed: (failure) => {
        logException("POS_SAVE_BARCODE_FAILURE", failure, LOG_SEVERITY.warning, { PRODUCT: product.ID, BARCODE });
        return ["Barcode Not Saved", `The barcode could not be given to ${product.NAME}. Please try again.`];
      },
    });
  };

  private readonly finish = () => {
    const { assigned } = this;
    // Emptied before the callback, so that the next closing doesn't report the same product again.
    this.assigned = undefined;
    if (assigned) this.props.onAssigned(assigned);
  };

  override render() {
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={600}
        height={170}
        backdropOpacity={0.9}
        onClosed={this.finish}
        label="Select a Product"
        style={styles.sheet}
      >
        {() => this.renderBody()}
      </Sheet>
    );
  }

  /**
   * The body reads the state when it is called. Until a product is chosen, `product` is null and
   * the button stays disabled.
   */
  private renderBody() {
    const { product } = this.state;
    return (
      <View style={styles.content}>
        <TaveText style={styles.title}>Select a Product</TaveText>
        <Dropdown
          placeholder="Product"
          searchPlaceholder="Search for a product"
          items={this.props.products.map(({ ID, NAME }) => ({ label: NAME, value: ID as number | null }))}
          value={product}
          onChange={(ID) => this.setState({ product: ID })}
        />
        <PillButton
          label="Confirm"
          loading={this.saving.isBusy}
          disabled={product === null}
          aria-disabled={product === null}
          onTouch={this.onSelectProduct}
        />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  sheet: { overflow: "visible" }, // the open list hangs out of it
  content: { flex: 1, justifyContent: "space-between", padding: SPACE.M },
  title: { fontSize: 20, fontWeight: "500" },
});

export default setupReduxConnection(pick)(ScannerModal);
