import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { STANDARD_STEP_WIDTH, TopLink } from "../CheckoutStep";
import { Keypad } from "../Keypad";
import { TippingStep } from "../TippingStep";

/** Takes a tip of any amount. */
export class CustomTipStep extends TippingStep<{ tip: string }> {
  override state = { tip: "" };

  readonly confirmCustomTip = () => this.apply(Number(this.state.tip));

  override readonly goBack = () => {
    if (this.isBusy) return;
    logBreadcrumb("GO_BACK_CUSTOM_TIP");
    this.props.actions.updateCheckoutStep("TIP");
  };

  override renderChoice() {
    const { tip } = this.state;
    const room = this.props.actions.fetchTipRoom();
    return (
      <View style={styles.body}>
        {Number.isFinite(room) && (
          <TaveText style={styles.balance}>Gift Card Balance: {toDollars(room, true)}</TaveText>
        )}
        <View style={styles.entry}>
          {tip === "" ? (
            <TaveText style={styles.placeholder}>Enter tip amount</TaveText>
          ) : (
            <TaveText numberOfLines={1} style={styles.amount}>
              {toDollars(tip, true)}
            </TaveText>
          )}
          {Number(tip) ? (
            <TaveroButton onPress={this.confirmCustomTip} containerStyle={styles.next}>
              Next
            </TaveroButton>
          ) : (
            <TopLink onPress={this.goBack}>Cancel</TopLink>
          )}
        </View>
        <Keypad value={tip} onChange={(digits) => this.setState({ tip: digits })} />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  body: { width: STANDARD_STEP_WIDTH },
  balance: { fontSize: 18, fontWeight: "400", textAlign: "center" },
  entry: {
    height: 80,
    marginBottom: SPACE.XL,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    borderBottomWidth: 4,
    borderColor: COLORS.ACCENT,
  },
  placeholder: { fontSize: 32, fontWeight: "400", color: "#D0D0D0" },
  amount: { flexShrink: 1, fontSize: 40, fontVariant: ["tabular-nums"] },
  next: { height: 60, marginBottom: 0 },
});
