/*
 * Takes codes from three sources, the camera, the peer server's "gift" event and the store's
 * `giftCardBarcode`, and leads them all through `scan`. With an `onScan` in the route's params the
 * first code is handed over and the screen closes. Without it the codes pile up as chips, and
 * `goBack` passes the list to `onBack`. What mounting subscribes to, unmounting gives up again.
 */
import { Component } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { onBackButton } from "@/platform/backButton";
import type { BarcodeParams } from "@/records/routes";
import { SOUND_TYPE } from "@/records/sounds";
import { getPeerServer } from "@/running";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { tellCompanion } from "@/store/tellCompanion";
import { COLORS, WHITE } from "@/ui/colors";
import { isLockOpen, topSheet } from "@/ui/dialogs/openSheets";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { Viewfinder } from "./Viewfinder";

/**
 * The slot through which a code reaches the screen by way of the store. It is emptied after each
 * code collected and on leaving.
 */
const pick = ({ hardware }: RootState) => ({ remoteCode: hardware.giftCardBarcode });

/** A screen of the register's, or the content of a sheet. */
interface Props extends ReturnType<typeof pick>, WithActions {
  route: { params?: BarcodeParams };
  navigation: { goBack(): void };
}

interface State {
  front: boolean;
  /** The newest first. */
  scanned: string[];
}

/** Scans barcodes with the camera, and on the customer's device. */
class BarcodeScreen extends Component<Props, State> {
  override state: State = { front: true, scanned: [] };
  /**
   * Stays undefined when no peer server runs; then there is nothing to take off on unmount.
   */
  private subscription: string | undefined;
  /** What has come so far: one card may be reported by the camera and by the customer's device. */
  private readonly known = new Set<string>();
  private stopListening = () => {};

  override componentDidMount() {
    // By itself the tablet's would lose what has been scanned.
    this.stopListening = onBackButton(() => {
      if (topSheet()) return false; // the one that this is the content of, or a lock
      this.goBack();
      return true;
    });
    tellCompanion("scan", "gift"); // the camera scans all the same
    this.subscription = getPeerServer()?.on("gift", (code) => this.scan(String(code ?? "")));
  }

  override componentDidUpdate({ remoteCode }: Props) {
    // Only a change counts. Emptying the slot causes an update too, which the first check stops.
    if (this.props.remoteCode && this.props.remoteCode !== remoteCode) this.scan(this.props.remoteCode);
  }

  override componentWillUnmount() {
    this.stopListening();
    if (this.subscription) getPeerServer()?.off("gift", this.subscription);
    // A code left in the store would otherwise outlive the screen.
    this.props.actions.updateGiftCardBarcode(null);
  }

  /**
   * An arrow function, since it is handed to the camera as it is.
   */
  private readonly scan = (code: string) => {
    const { route, actions } = this.props;
    const { onScan } = route.params ?? {};
    // A code dropped while a lock is open isn't remembered, so it can be scanned again afterwards.
    // With `onScan`, one known code is enough to refuse all others, because the camera may go on
    // reporting while the screen closes.
    if (!code || isLockOpen() || this.known.has(code) || (onScan && this.known.size > 0)) return;
    // Noted in a plain field, which takes effect at once. State may be updated later, and a second
    // report in between would slip through.
    this.known.add(code);
    if (onScan) {
      onScan(code);
      // Leaves directly, not through `goBack`, so `onBack` isn't called after a single scan.
      return this.leave();
    }
    actions.playSound(SOUND_TYPE.ORDER_INCOMING);
    // With the slot back at null, the same code counts as a change when it comes again after its
    // chip was removed.
    actions.updateGiftCardBarcode(null);
    this.setState(({ scanned }) => ({ scanned: [code, ...scanned] }));
  };

  private remove(code: string) {
    // Both places must forget the code: left in `known`, it could not be scanned again; left in
    // `scanned`, its chip would stay.
    this.known.delete(code);
    this.setState(({ scanned }) => ({ scanned: scanned.filter((other) => other !== code) }));
  }

  /**
   * The way out for both modes, which also sets the display to "cart".
   */
  private leave() {
    this.props.navigation.goBack();
    this.props.actions.sendDisplay("cart");
  }

  private readonly goBack = () => {
    const { scanned } = this.state;
    this.leave();
    // The list was read before leaving, and the timer isn't stopped on unmount, so `onBack` still
    // gets it when the screen is gone. It gets an empty list if nothing was scanned.
    setTimeout(() => this.props.route.params?.onBack?.(scanned), 250);
  };

  override render() {
    const { front, scanned } = this.state;
    return (
      <SafeAreaView style={styles.page}>
        <View style={styles.bar}>
          <Icon name="arrow-left" size={22} color={COLORS.TEXT_LIGHT_BLACK} onTouch={this.goBack} />
          <TaveText>{this.props.route.params?.mode === "Barcode" ? "Scan Barcode" : "Scan Card"}</TaveText>
          <Icon
            name="sync-alt"
            size={22}
            color={COLORS.TEXT_LIGHT_BLACK}
            label="Switch camera"
            onTouch={() => this.setState({ front: !front })}
          />
        </View>
        <View style={styles.preview}>
          <Viewfinder front={front} onCode={this.scan} />
          {scanned.length > 0 && (
            <ScrollView horizontal style={styles.strip} contentContainerStyle={styles.chips}>
              {scanned.map((code) => (
                <View key={code} style={styles.chip}>
                  <Icon name="gift" size={18} color={COLORS.ACCENT} />
                  <TaveText style={styles.code}>{code}</TaveText>
                  <Icon
                    name="times"
                    size={16}
                    color={COLORS.TEXT_DARK_GRAY}
                    label={`Remove ${code}`}
                    onTouch={() => this.remove(code)}
                  />
                </View>
              ))}
            </ScrollView>
          )}
        </View>
      </SafeAreaView>
    );
  }
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: WHITE },
  bar: {
    height: 60,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingHorizontal: SPACE.XL,
  },
  preview: { flex: 1 },
  strip: { zIndex: 2, position: "absolute", top: 0, left: 0, right: 0, maxHeight: 75 },
  chips: { alignItems: "center", gap: SPACE.M, padding: SPACE.M },
  chip: {
    height: 48,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingHorizontal: SPACE.L,
    borderRadius: 24,
    backgroundColor: WHITE,
  },
  code: { fontSize: 18 },
});

export default setupReduxConnection(pick)(BarcodeScreen);
