import { Component } from "react";
import { Image, StyleSheet } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { WHITE } from "@/ui/colors";
import { closeModals } from "@/ui/dialogs/alerts";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { LargeButton, Panel } from "../parts";
import type { KioskProps } from "../stack";

/** Waits for the next customer. */
class HomeScreen extends Component<KioskProps> {
  private readonly startOrder = () => {
    const { actions, kiosk, navigation } = this.props;
    if (!navigation.isFocused()) return;
    // Until the data is there, the only reader known is that of the tablet's time as a register.
    if (kiosk.location) actions.cancelWifiReaderAction().catch(ignore);
    closeModals();
    navigation.push("Info");
  };

  override render() {
    const uri = getObjectImage(this.props.kiosk.settings, "KIOSK_BANNER", "appicon.png");
    return (
      <Panel>
        <Image source={{ uri }} resizeMode="cover" resizeMethod="resize" aria-hidden style={StyleSheet.absoluteFill} />
        <LargeButton onPress={this.startOrder} containerStyle={styles.button} textStyle={styles.label}>
          Start Order
        </LargeButton>
      </Panel>
    );
  }
}

const styles = StyleSheet.create({
  // The rim sets it off from a banner of its own colour.
  button: { borderWidth: 3, borderColor: WHITE, minHeight: 96, margin: SPACE.XL, marginTop: "auto" },
  label: { fontSize: 34 },
});

export default setupReduxConnection(["kiosk"])(HomeScreen);
