import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import {
  buildCustomItem,
  type CustomItemForm,
  previewCustomItem,
  readCustomItem,
  startCustomItem,
} from "@/pricing/customItem";
import type { LineItem } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FormButtons } from "@/ui/buttons/FormButtons";
import { Sheet } from "@/ui/dialogs/Sheet";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { ProductSetting } from "@/ui/settings/ProductSetting";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { maskQuantity } from "@/values/masks";
import { changeLine } from "../cart/changeLine";

interface State {
  /** The line that is being changed; null for a new one. */
  item: LineItem | null;
  form: CustomItemForm;
}

/** Sells something that isn't on the menu, at a typed price. */
class CustomItemModal extends Component<WithActions, State> {
  private readonly sheet = createRef<Sheet>();
  private readonly price = createRef<ModalText>();

  override state: State = { item: null, form: startCustomItem(null) };

  open = (item: LineItem | null = null) => {
    this.setState({ item, form: startCustomItem(item) });
    this.sheet.current?.open();
    if (!item) focusSoon(this.price, 250);
  };

  close = () => this.sheet.current?.close();

  private change(fields: Partial<CustomItemForm>) {
    const form = { ...this.state.form, ...fields };
    this.setState({ form: { ...form, ...previewCustomItem(form, this.props.actions.fetchDefaultTaxRate()) } });
  }

  private readonly submit = () => {
    const { actions } = this.props;
    const { form, item } = this.state;
    const typed = readCustomItem(form, actions.fetchDefaultTaxRate());
    if (!typed) {
      this.price.current?.setError("Price is required.");
      return this.price.current?.focus();
    }
    logBreadcrumb("TICKET_CUSTOM_PRODUCT_ADDED", typed);
    const line = buildCustomItem(typed, actions.fetchDefaultTaxRates(), item);
    (item ? changeLine(line) : actions.addCartLine(line)).catch(tellNotSent);
    this.close();
  };

  private readonly remove = () => {
    this.props.actions.removeCartLine(this.state.item!).catch(tellNotSent);
    this.close();
  };

  override render() {
    const height = this.state.item ? 692 : 620; // with what a message takes
    return (
      <Sheet ref={this.sheet} anchor="center" width={600} height={height} animated={false} label="Custom Product">
        {() => this.renderForm()}
      </Sheet>
    );
  }

  private renderForm() {
    const { item, form } = this.state;
    return (
      <>
        <KeyboardScrollView contentContainerStyle={styles.content}>
          <TaveText style={styles.title}>Custom Product</TaveText>
          <View style={styles.row}>
            <ModalText
              ref={this.price}
              flex
              dollars
              label="Product Price"
              placeholder="$1.50"
              value={form.price}
              onChangeText={(price) => {
                this.price.current?.clearError();
                this.change({ price });
              }}
            />
            <ModalText
              flex
              label="Quantity"
              placeholder="1"
              keyboardType="number-pad"
              value={form.quantity}
              onChangeText={(typed) => this.change({ quantity: maskQuantity(typed) })}
            />
          </View>
          <ModalText
            label="Product Name (Optional)"
            placeholder="Custom Priced Item"
            value={form.name}
            onFocus={() => this.change({ name: "" })}
            onChangeText={(name) => this.change({ name })}
          />
          <View style={styles.row}>
            <ModalText {...shown} label="Subtotal" value={form.total} />
            <ModalText {...shown} label="Tax Amount" value={form.tax} />
          </View>
          <ProductSetting
            label="Enable Tax"
            value={form.enableTax}
            onPress={() => this.change({ enableTax: !form.enableTax })}
            containerStyle={styles.switch}
          />
        </KeyboardScrollView>
        {/* Above the tablet's keyboard. */}
        <View style={styles.buttons}>
          <FormButtons
            submitText={item ? "Update" : "Add"}
            onSubmit={this.submit}
            onCancel={this.close}
            remove={item ? { text: "Remove Line Item", onPress: this.remove } : undefined}
          />
        </View>
      </>
    );
  }
}

const styles = StyleSheet.create({
  content: { padding: SPACE.XXL, paddingBottom: 0 },
  buttons: { paddingHorizontal: SPACE.XXL, paddingBottom: SPACE.XXL },
  title: { fontSize: 26 },
  row: { flexDirection: "row", gap: SPACE.L },
  switch: { marginTop: SPACE.XL, marginBottom: 0 },
});

/** Fields that nobody types in. */
const shown = {
  flex: true,
  simple: true,
  dollars: true,
  disabled: true,
  placeholder: "$1.50",
  textInputStyle: { backgroundColor: "transparent" },
};

export default setupReduxConnection(() => ({}))(CustomItemModal);
