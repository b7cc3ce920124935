import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { ExitButton } from "@/access/ExitButton";
import { VERSION } from "@/backoffice/config";
import { DISPLAY_UNPAIR_CODE } from "@/backoffice/constants";
import { launchScreen } from "@/platform/launchScreen";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { COLORS, WHITE } from "@/ui/colors";
import { Center } from "@/ui/layout/Center";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { toDollars } from "@/values/money";

/** The customer's side of a register: it shows what is due there. */
class DisplayLayout extends Component<Connected<"display" | "cart" | "checkout">> {
  override componentDidMount() {
    launchScreen.hide();
  }

  private readonly leave = () => {
    this.props.actions.leaveDisplay().catch(ignore); // it could not be saved: the user has been told
  };

  override render() {
    const { actions, display, checkout } = this.props;
    return (
      <Center safe flex background={WHITE}>
        {display.state ? (
          <>
            <TaveText style={styles.label}>TOTAL AMOUNT</TaveText>
            <TaveText style={styles.amount}>${toDollars(checkout.source.AMOUNT || actions.fetchCartTotal())}</TaveText>
          </>
        ) : (
          <>
            <TaveText style={styles.label}>Connecting to Point of Sale</TaveText>
            <TaveText style={styles.title}>Loading Display</TaveText>
            <Spinner size={40} color={COLORS.ACCENT} />
          </>
        )}
        <ExitButton label="Display Exit Pin" pins={display.state ? [DISPLAY_UNPAIR_CODE] : []} onExit={this.leave} />
        <View style={styles.version}>
          <MarlText dm style={styles.faint}>{`Version: ${VERSION}`}</MarlText>
        </View>
      </Center>
    );
  }
}

const styles = StyleSheet.create({
  label: { fontSize: 18, color: COLORS.ACCENT },
  title: { marginTop: SPACE.S, marginBottom: SPACE.XL, fontSize: 48 },
  amount: { marginTop: SPACE.S, fontSize: 96 },
  version: { position: "absolute", right: SPACE.L, bottom: SPACE.L },
  faint: { fontSize: 12, color: COLORS.TEXT_GRAY },
});

export default setupReduxConnection(["display", "cart", "checkout"])(DisplayLayout);
