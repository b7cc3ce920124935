import { useRef } from "react";
import { Image, StyleSheet, View } from "react-native";
import { executeForceLogout } from "@/access/leaveRegister";
import { getStore } from "@/running";
import { describeUnsentSales } from "@/store/actions/session/session";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS, WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { SideHeader } from "@/ui/lists/SideHeader";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";

/** The settings' frame. Their pages will be listed on the left. */
export default function SettingsScreen() {
  const confirm = useRef<ConfirmModal>(null);
  const logout = async () => {
    const unsent = getStore()!.dispatch(describeUnsentSales());
    if (await confirm.current!.open("Log out", `Are you sure you want to log out?${unsent}`)) executeForceLogout();
  };
  return (
    <BackgroundScreen containerStyle={styles.screen}>
      <View style={styles.side}>
        <SideHeader title="Settings" />
        <SquareButton
          icon="sign-out-alt"
          label="Log out"
          white
          iconSize={20}
          containerStyle={styles.logout}
          onPress={logout}
        />
      </View>
      <View style={styles.page}>
        <Image source={require("../../assets/images/landing/all.png")} style={styles.picture} resizeMode="contain" />
        <TaveText style={styles.heading}>Configure Settings</TaveText>
        <MarlText dm style={styles.line}>
          Customize tavero to fit your workflow.
        </MarlText>
      </View>
      <ConfirmModal ref={confirm} hideLogo />
    </BackgroundScreen>
  );
}

const styles = StyleSheet.create({
  screen: { flexDirection: "row", gap: 16 },
  side: { width: 330 },
  logout: { position: "absolute", right: 0, top: 0 },
  page: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    padding: 32,
    borderRadius: 12,
    backgroundColor: WHITE,
  },
  picture: { width: "100%", maxWidth: 480, height: 300 },
  heading: { marginTop: 24, fontSize: 28 },
  line: { marginTop: 8, fontSize: 18, color: COLORS.TEXT_DARK_GRAY },
});
