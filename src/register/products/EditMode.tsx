import { Component, type ComponentRef, createRef } from "react";
import { Image, StyleSheet, View } from "react-native";
import CreateProductModal from "@/menu/create/CreateProductModal";
import DisabledModifiersModal from "@/menu/disabled/DisabledModifiersModal";
import DisabledProductsModal from "@/menu/disabled/DisabledProductsModal";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

const pick = ({ shop }: RootState) => ({
  isProtected: locationSetting(shop.settings, "PIN_PROTECT_EDIT_MODE") === "1",
});

/** Stands in the cart's place while the menu is being edited on the register. */
class EditMode extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly wizard = createRef<ComponentRef<typeof CreateProductModal>>();
  private readonly products = createRef<ComponentRef<typeof DisabledProductsModal>>();
  private readonly modifiers = createRef<ComponentRef<typeof DisabledModifiersModal>>();

  private readonly exit = () => this.props.actions.updateCartMode(false);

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
        <TaveButton onPress={this.exit} containerStyle={styles.button}>
          Exit
        </TaveButton>
        {this.props.isProtected && <UntilLock end={this.exit} />}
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

export default setupReduxConnection(pick)(EditMode);
