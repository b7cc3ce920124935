import { Component } from "react";
import { Image, StyleSheet, View } from "react-native";
import { ExitButton } from "@/access/ExitButton";
import { leaveRegister } from "@/access/leaveRegister";
import { KIOSK_EXIT_CODE } from "@/backoffice/constants";
import { getObjectImage } from "@/backoffice/images";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { TerminalContainer } from "@/devices/readers/TerminalContainer";
import { launchScreen } from "@/platform/launchScreen";
import { deviceSetting } from "@/records/settings";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import type { KioskState } from "@/store/slices/kiosk";
import { WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";

/** What a kiosk knows of its location: a copy of its own, loaded once. */
type KioskData = Pick<KioskState, "location" | "settings" | "deviceSettings" | "device">;

/** The self-order stand. Staff leave it with a PIN. */
class KioskLayout extends Component<Connected<"kiosk">> {
  override async componentDidMount() {
    await this.loadKiosk();
    await asyncTimeout(1000); // the customer first sees the finished screen
    launchScreen.hide();
  }

  private async loadKiosk() {
    try {
      const { location, settings, deviceSettings, device } = await request<KioskData>("kiosk");
      const categories = location!.CATEGORIES;
      const products = categories.flatMap(({ PRODUCTS }) => PRODUCTS!);
      this.props.actions.updateKiosk({ deviceSettings, settings, device, location, categories, products });
    } catch (failure) {
      if ((failure as { error?: string }).error === "DEVICE_INVALID") leaveRegister();
      else logConsole("The kiosk could not load its menu", failure);
    }
  }

  private readonly leave = () => {
    this.props.actions.leaveKiosk().catch(ignore); // it could not be saved: the user has been told
  };

  override render() {
    const { settings, deviceSettings, device } = this.props.kiosk;
    const banner = getObjectImage(settings, "KIOSK_BANNER", "appicon.png");
    const pins = [deviceSetting(deviceSettings, "KIOSK_PIN"), KIOSK_EXIT_CODE];
    return (
      <BackgroundScreen>
        {device.ID && <TerminalContainer entry="kiosk" />}
        <View style={styles.panel}>
          <Image source={{ uri: banner }} style={styles.banner} resizeMode="cover" accessibilityIgnoresInvertColors />
          <ExitButton label="Kiosk Exit Pin" pins={pins} onExit={this.leave} />
        </View>
      </BackgroundScreen>
    );
  }
}

const styles = StyleSheet.create({
  panel: { flex: 1, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE },
  banner: { flex: 1 },
});

export default setupReduxConnection(["kiosk"])(KioskLayout);
