import { Component, type ComponentRef, createRef } from "react";
import { Image, StyleSheet, View } from "react-native";
import CreateProductModal from "@/menu/create/CreateProductModal";
import DisabledModifiersModal from "@/menu/disabled/DisabledModifiersModal";
import DisabledProductsModal from "@/menu/disabled/DisabledProductsModal";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** Stands in the cart's place while the menu is being edited on the register. */
class EditMode extends Component<WithActions> {
  private readonly wizard = createRef<ComponentRef<typeof CreateProductModal>>();
  private readonly products = createRef<ComponentRef<typeof DisabledProductsModal>>();
  private readonly modifiers = createRef<ComponentRef<typeof DisabledModifiersModal>>();

  override render() {
    return (
      <View style={styles.panel}>
        <TaveText style={styles.title}>Edit Mode</TaveText>
        <TaveText style={styles.text}>Tap a product to edit availability and info.</TaveText>
        <View style={styles.middle}>
          <Image
            source={require("../../../assets/images/register/edit.png")}
            resizeMode="contain"
            aria-hidden
            style={styles.picture}
          />
        </View>
        {this.renderButton("Add New Product", this.wizard)}
        {this.renderButton("View Disabled Products", this.products)}
        {this.renderButton("View Disabled Modifiers", this.modifiers)}
        <TaveButton onPress={() => this.props.actions.updateCartMode(false)} containerStyle={styles.button}>
          Exit
        </TaveButton>
        <CreateProductModal ref={this.wizard} />
        <DisabledProductsModal ref={this.products} />
        <DisabledModifiersModal ref={this.modifiers} />
      </View>
    );
  }

  private renderButton(label: string, dialog: { current: { open(): void } | null }) {
    return (
      <TaveButton alt onPress={() => dialog.current?.open()} containerStyle={styles.button}>
        {label}
      </TaveButton>
    );
  }
}

const styles = StyleSheet.create({
  panel: { flex: 1, padding: SPACE.M, gap: SPACE.M },
  title: { marginTop: SPACE.M, fontSize: 26, textAlign: "center" },
  text: { fontSize: 16, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  middle: { flex: 1, alignItems: "center", justifyContent: "center" },
  picture: { width: 200, height: 184 },
  button: { paddingHorizontal: SPACE.S },
});

export default setupReduxConnection(() => ({}))(EditMode);
