import { StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useSelector } from "react-redux";
import { deviceSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { TAVE_RED, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { WrenText } from "@/ui/text/WrenText";

const lacksReader = ({ kiosk, hardware }: RootState) =>
  kiosk.location !== null && !deviceSetting(kiosk.deviceSettings, "WIFI_READER") && !hardware.reader;

/** Warns above every screen while no card could pay. */
export function KioskContainer() {
  if (!useSelector(lacksReader)) return null;
  return (
    <SafeAreaView edges={["top", "left", "right"]} style={styles.band}>
      <WrenText role="alert" size={16} height={20} semiBold color={WHITE} text="center" p={SPACE.M}>
        No Reader Connected - Check Reader Status & Restart
      </WrenText>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ band: { backgroundColor: TAVE_RED } });
