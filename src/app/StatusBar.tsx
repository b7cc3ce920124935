/*
 * Draws a one-line strip of labelled values from the shop, hardware and connection state, pale
 * green while the hardware counts as connected and pale red otherwise. The class turns that state
 * into short texts, and the small components below it do the layout. It stores nothing: each
 * render works the texts out anew. Its one action, signing in again, is handed in by the parent
 * and shows only while the hardware state says signed out.
 */
import { Component, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { shortName } from "@/access/shortName";
import { getMode, isLive } from "@/backoffice/config";
import { fetchApiMode } from "@/backoffice/tickets";
import { READER_CONNECTIONS } from "@/records/readers";
import { deviceSetting } from "@/records/settings";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, PALE_GREEN, PALE_RED } from "@/ui/colors";
import { useIsUpright } from "@/ui/layout/windowShape";
import { MarlText } from "@/ui/text/MarlText";

interface Props extends Connected<"shop" | "hardware" | "connection"> {
  onSignIn: () => void;
}

/** The strip above the register: which device this is, and what it is connected to. */
class StatusBar extends Component<Props> {
  private renderInternetStatus() {
    const { connected, isSignedOut } = this.props.hardware;
    // This goes first because it wins over `connected`: a signed-out device reads "Signed Out"
    // even while it is online.
    if (isSignedOut) return "Signed Out";
    return connected ? "Online" : "Offline";
  }

  private renderReaderStatus() {
    const { connection, hardware, shop } = this.props;
    // The setting is a text, so a number 1 or a missing value doesn't count as a companion.
    const isCompanion = deviceSetting(shop.deviceSettings, "CARD_READER_V2") === "1";
    // Only a Bluetooth reader and a companion are reached without the internet.
    if (connection.readerStatus && (isCompanion || hardware.connected)) {
      const label = READER_CONNECTIONS[connection.readerStatus];
      // A ping of 0 shows as "?", just like a missing one.
      return isCompanion ? `${label} - ${connection.ping || "?"}` : label;
    }
    // The battery is a fraction, cut and not rounded: 0.876 reads 87%. Comparing with null keeps
    // an empty battery, 0, on show as "0%".
    if (hardware.reader && hardware.readerBattery !== null) {
      return `Connected (${Math.trunc(hardware.readerBattery * 100)}%)`;
    }
    // `reader` counts by itself, `wifiReader` only together with `connected`.
    return hardware.reader || (hardware.wifiReader && hardware.connected) ? "Connected" : "Disconnected";
  }

  override render() {
    const { shop, hardware } = this.props;
    return (
      <Strip color={hardware.connected ? PALE_GREEN : PALE_RED}>
        <Status label="Device:" value={shop.device?.NAME ?? ""} shrink={1} />
        <Status label="Internet Status:" value={this.renderInternetStatus()} />
        {hardware.isSignedOut && (
          <Touchable room onPress={this.props.onSignIn}>
            <MarlText style={[styles.text, styles.link]}>Sign In Again</MarlText>
          </Touchable>
        )}
        <Status label="Reader Status:" value={this.renderReaderStatus()} />
        {hardware.scale ? <Status label="Scale Status:" value="Connected" /> : null}
        {!isLive() && <Status label="Mode:" value={`${getMode()} / ${fetchApiMode()}`} shrink={1000} />}
        {shop.employee && <Status label="Employee:" value={shortName(shop.employee.FULL_NAME)} />}
      </Strip>
    );
  }
}

/**
 * A function component, since `useIsUpright` is a hook and the class above couldn't call it.
 */
const Strip = ({ color, children }: { color: string; children: ReactNode }) => (
  <View style={[styles.strip, useIsUpright() && styles.tight, { backgroundColor: color }]}>{children}</View>
);

/** `shrink`: how readily it gives way where there is no room for all. */
const Status = ({ label, value, shrink = 0 }: { label: string; value: string; shrink?: number }) => (
  <MarlText style={[styles.text, { flexShrink: shrink }]} numberOfLines={1}>
    {label} <MarlText style={[styles.text, styles.value]}>{value}</MarlText>
  </MarlText>
);

const styles = StyleSheet.create({
  strip: {
    height: 30,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 24,
    paddingHorizontal: 12,
  },
  tight: { gap: 10 },
  text: { fontSize: 12 },
  value: { fontWeight: "700" },
  link: { fontWeight: "700", color: COLORS.ACCENT },
});

/**
 * These names must match those in `Props`, or the class reads state it isn't given.
 */
export default setupReduxConnection(["shop", "hardware", "connection"])(StatusBar);
