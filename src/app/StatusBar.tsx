import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { shortName } from "@/access/shortName";
import { getMode, isLive } from "@/backoffice/config";
import { fetchApiMode } from "@/backoffice/tickets";
import { setupDevices } from "@/devices/setupDevices";
import { READER_CONNECTIONS } from "@/records/readers";
import { deviceSetting } from "@/records/settings";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import type { ShopState } from "@/store/slices/shop";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, PALE_GREEN, PALE_RED } from "@/ui/colors";
import { onceShown } from "@/ui/layout/onceShown";
import { MarlText } from "@/ui/text/MarlText";
import { ignore } from "@/values/ignore";

const POLL_MS = 30_000;

const readerOf = ({ deviceSettings }: ShopState) => deviceSetting(deviceSettings, "WIFI_READER");

interface Props extends Connected<"shop" | "hardware" | "connection"> {
  onSignIn: () => void;
}

/** The strip above the register: which device this is, and what it is connected to. It watches the internet reader. */
class StatusBar extends Component<Props> {
  private poll?: ReturnType<typeof setTimeout>;

  override componentDidMount() {
    onceShown(setupDevices);
    this.props.actions.sendDisplay("cart");
    this.watchReader();
  }

  /** The status of the one before would let checkout wait for a card on a reader that is gone. */
  override componentDidUpdate({ shop }: Props) {
    if (readerOf(shop) === readerOf(this.props.shop)) return;
    this.props.actions.updateWifiReader(false);
    this.watchReader();
  }

  override componentWillUnmount() {
    clearTimeout(this.poll);
    this.poll = undefined;
  }

  /** One that isn't known to be online is asked about soon again: until then checkout takes no card on it. */
  private watchReader(pause = 0, isNew = true) {
    clearTimeout(this.poll);
    const { actions } = this.props;
    if (!actions.isWifiReader()) return;
    const look = async () => {
      const reader = await actions.getWifiReader().catch(() => null);
      if (this.poll !== poll) return; // gone, or another one by now
      const { wifiReader: wasOnline } = this.props.hardware;
      const isOnline = reader ? reader.status === "online" : wasOnline;
      // It may still wait for a card that nobody asks for any more.
      if (isNew && !wasOnline && reader?.action) await actions.cancelWifiReaderAction().catch(ignore);
      if (isOnline !== wasOnline) actions.updateWifiReader(isOnline);
      this.watchReader(isOnline ? POLL_MS : Math.min(Math.max(pause * 2, 1000), POLL_MS), isNew && !reader);
    };
    const poll = setTimeout(look, pause);
    this.poll = poll;
  }

  private renderInternetStatus() {
    const { connected, isSignedOut } = this.props.hardware;
    if (isSignedOut) return "Signed Out";
    return connected ? "Online" : "Offline";
  }

  private renderReaderStatus() {
    const { connection, hardware, shop } = this.props;
    if (!connection.readerStatus) {
      if (hardware.reader && hardware.readerBattery !== null) {
        return `Connected (${Math.trunc(hardware.readerBattery * 100)}%)`;
      }
      return hardware.reader || hardware.wifiReader ? "Connected" : "Disconnected";
    }
    const label = READER_CONNECTIONS[connection.readerStatus];
    const isCompanion = deviceSetting(shop.deviceSettings, "CARD_READER_V2") === "1";
    return isCompanion ? `${label} - ${connection.ping || "?"}` : label;
  }

  override render() {
    const { shop, hardware } = this.props;
    return (
      <View style={[styles.strip, { backgroundColor: hardware.connected ? PALE_GREEN : PALE_RED }]}>
        <Status label="Device:" value={shop.device?.NAME ?? ""} canShrink />
        <Status label="Internet Status:" value={this.renderInternetStatus()} />
        {hardware.isSignedOut && (
          <Touchable room onPress={this.props.onSignIn}>
            <MarlText style={[styles.text, styles.link]}>Sign In Again</MarlText>
          </Touchable>
        )}
        <Status label="Reader Status:" value={this.renderReaderStatus()} />
        {hardware.scale ? <Status label="Scale Status:" value="Connected" /> : null}
        {!isLive() && <Status label="Mode:" value={`${getMode()} / ${fetchApiMode()}`} />}
        {shop.employee && <Status label="Employee:" value={shortName(shop.employee.FULL_NAME)} />}
      </View>
    );
  }
}

const Status = ({ label, value, canShrink }: { label: string; value: string; canShrink?: boolean }) => (
  <MarlText style={[styles.text, { flexShrink: canShrink ? 1 : 0 }]} numberOfLines={1}>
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
  text: { fontSize: 12 },
  value: { fontWeight: "700" },
  link: { fontWeight: "700", color: COLORS.ACCENT },
});

export default setupReduxConnection(["shop", "hardware", "connection"])(StatusBar);
