import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import type { FailedPrint } from "@/store/slices/hardware";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, PALE_RED } from "@/ui/colors";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { dismissPrints, printAgain, printerKey } from "./printJob";

/**
 * Says below every screen what didn't come out of which printer, until it is printed or dismissed. It has room of its
 * own: whatever it covered, somebody would need.
 */
class FailedPrints extends Component<Connected<"hardware">> {
  override render() {
    const { failedPrints } = this.props.hardware;
    if (failedPrints.length === 0) return null;
    const printers = new Set(failedPrints.map(({ printer }) => printerKey(printer)));
    return (
      <ScrollView style={styles.place} contentContainerStyle={styles.strip}>
        {[...printers].map((id) => (
          <Notice key={id} prints={failedPrints.filter(({ printer }) => printerKey(printer) === id)} />
        ))}
      </ScrollView>
    );
  }
}

/** All that one printer owes. */
class Notice extends Component<{ prints: FailedPrint[] }> {
  private readonly button = createRef<TaveButton>();

  private readonly printAgain = async () => {
    this.button.current?.startLoading();
    await printAgain(this.props.prints);
    this.button.current?.stopLoading();
  };

  override render() {
    const { prints } = this.props;
    return (
      <View role="alert" style={styles.notice}>
        <Icon name="print" size={22} color={COLORS.TICKET_BACK} solid />
        <MarlText dm numberOfLines={2} style={styles.text}>
          {prints[0]?.printer.NAME || prints[0]?.printer.IP_ADDRESS} did not print {describe(prints)}
        </MarlText>
        <TaveButton ref={this.button} containerStyle={styles.button} textStyle={styles.label} onPress={this.printAgain}>
          Print again
        </TaveButton>
        <SquareButton
          icon="times"
          white
          label="Dismiss"
          buttonSize={TOUCH}
          iconSize={16}
          style={styles.dismiss}
          onPress={() => dismissPrints(prints)}
        />
      </View>
    );
  }
}

/** "#41, #42, #43 (why not)" */
const describe = (prints: FailedPrint[]) =>
  [...new Set(prints.map(({ problem }) => problem))]
    .map((problem) => {
      const whats = new Set(prints.filter((print) => print.problem === problem).map(({ what }) => what));
      return [...whats].join(", ") + (problem ? ` (${problem})` : "");
    })
    .join(", ");

const ROW = TOUCH + 2 * SPACE.S;

const styles = StyleSheet.create({
  /** With the router all printers fail at once, and there is still to be sold. Half a row shows that there are more. */
  place: { flexGrow: 0, flexShrink: 0, maxHeight: 2.5 * ROW, backgroundColor: PALE_RED },
  strip: {
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "center",
    columnGap: SPACE.XXL,
    paddingHorizontal: SPACE.L,
  },
  notice: { maxWidth: "100%", flexDirection: "row", alignItems: "center", gap: SPACE.M, paddingVertical: SPACE.S },
  text: { flexShrink: 1, fontSize: 16, fontWeight: "600" },
  button: { height: TOUCH, paddingVertical: 0, paddingHorizontal: SPACE.L },
  label: { fontSize: 16 },
  dismiss: { backgroundColor: "transparent" },
});

export default setupReduxConnection(["hardware"])(FailedPrints);
