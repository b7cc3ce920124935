import { Component } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import type { FailedPrint } from "@/store/slices/hardware";
import { PALE_RED } from "@/ui/colors";
import { SPACE, TOUCH } from "@/ui/sizes";
import { PrintNotice } from "./PrintNotice";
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
const Notice = ({ prints }: { prints: FailedPrint[] }) => (
  <PrintNotice button="Print again" onPrint={() => printAgain(prints)} onDismiss={() => dismissPrints(prints)}>
    {prints[0]?.printer.NAME || prints[0]?.printer.IP_ADDRESS} did not print {describe(prints)}
  </PrintNotice>
);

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
});

export default setupReduxConnection(["hardware"])(FailedPrints);
