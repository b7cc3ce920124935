import { Component, createRef } from "react";
import { Image, StyleSheet, View } from "react-native";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { neighbours } from "../neighbours";

const editors = [
  { label: "Add New Product", Modal: neighbours.CreateProductModal },
  { label: "View Disabled Products", Modal: neighbours.DisabledProductsModal },
  { label: "View Disabled Modifiers", Modal: neighbours.DisabledModifiersModal },
].flatMap(({ label, Modal }) => (Modal ? { label, Modal, ref: createRef<{ open(): unknown }>() } : []));

/** Stands in the cart's place while the menu is being edited on the register. */
class EditMode extends Component<WithActions> {
  override render() {
    return (
      <View style={styles.panel}>
        <TaveText style={styles.title}>Edit Mode</TaveText>
        {neighbours.EditProductModal && (
          <TaveText style={styles.text}>Tap a product to edit availability and info.</TaveText>
        )}
        <View style={styles.middle}>
          <Image
            source={require("../../../assets/images/register/edit.png")}
            resizeMode="contain"
            aria-hidden
            style={styles.picture}
          />
        </View>
        {editors.map(({ label, Modal, ref }) => (
          <View key={label}>
            <TaveButton alt onPress={() => ref.current?.open()} containerStyle={styles.button}>
              {label}
            </TaveButton>
            <Modal ref={ref} />
          </View>
        ))}
        <TaveButton onPress={() => this.props.actions.updateCartMode(false)} containerStyle={styles.button}>
          Exit
        </TaveButton>
      </View>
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
