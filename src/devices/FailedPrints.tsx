/*
 * Shows the store's failed prints as notices in a corner, one for each printer. `FailedPrints`
 * groups the list by printer ID, and each `Notice` offers to print its group again or to dismiss
 * it. Neither button keeps a result here: a notice goes away once the store lists no more prints
 * for its printer.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import type { FailedPrint } from "@/store/slices/hardware";
import { COLORS } from "@/ui/colors";
import { Icon } from "@/ui/Icon";
import { MarlText } from "@/ui/MarlText";
import { ShadowBox } from "@/ui/ShadowBox";
import { SquareButton } from "@/ui/SquareButton";
import { SPACE } from "@/ui/sizes";
import { TaveButton } from "@/ui/TaveButton";
import { dismissPrints, printAgain } from "./printJob";

/** Says above every screen what didn't come out of which printer, until it is printed or dismissed. */
class FailedPrints extends Component<Connected<"hardware">> {
  override render() {
    const { failedPrints } = this.props.hardware;
    // The set keeps each ID once, in the order of the first failure, so three failures on two
    // printers give two notices.
    const printers = new Set(failedPrints.map(({ printer }) => printer.ID));
    // `box-none` lets touches through the container itself to the screen below, while the notices
    // in it can still be pressed.
    return (
      <View style={styles.corner} pointerEvents="box-none">
        {[...printers].map((id) => (
          <Notice key={id} prints={failedPrints.filter(({ printer }) => printer.ID === id)} />
        ))}
      </View>
    );
  }
}

/** All that one printer owes. */
class Notice extends Component<{ prints: FailedPrint[] }> {
  private readonly button = createRef<TaveButton>();

  /**
   * The ref is read anew after the wait, since the notice may be gone by then if its prints have
   * left the list; `?.` covers that.
   */
  private readonly printAgain = async () => {
    this.button.current?.startLoading();
    await printAgain(this.props.prints);
    this.button.current?.stopLoading();
  };

  override render() {
    const { prints } = this.props;
    // Names each missing thing once: two receipts and a ticket read as "receipt, ticket". Printing
    // again still gets all three.
    const missing = [...new Set(prints.map(({ what }) => what))].join(", ");
    return (
      <ShadowBox role="alert" style={styles.notice}>
        <Icon name="print" size={22} color={COLORS.TICKET_BACK} solid />
        <MarlText dm style={styles.text}>
          {prints[0]?.printer.NAME} did not print {missing}
        </MarlText>
        <TaveButton ref={this.button} containerStyle={styles.button} textStyle={styles.label} onPress={this.printAgain}>
          Print again
        </TaveButton>
        <SquareButton
          icon="times"
          white
          label="Dismiss"
          buttonSize={36}
          iconSize={16}
          onPress={() => dismissPrints(prints)}
        />
      </ShadowBox>
    );
  }
}

/**
 * Absolute positioning keeps the notices from moving the layout of the screen.
 */
const styles = StyleSheet.create({
  corner: { position: "absolute", left: SPACE.L, bottom: SPACE.L, maxWidth: 520 },
  notice: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.M,
    paddingHorizontal: SPACE.L,
  },
  text: { flexGrow: 1, flexShrink: 1, fontSize: 16, fontWeight: "600" },
  button: { paddingVertical: 8, paddingHorizontal: SPACE.L },
  label: { fontSize: 16 },
});

export default setupReduxConnection(["hardware"])(FailedPrints);
