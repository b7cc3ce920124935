import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { STEP_WIDTH } from "../CheckoutStep";
import { TipEntry } from "../TipEntry";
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
        <TipEntry
          value={tip}
          placeholder="Enter tip amount"
          onChange={(digits) => this.setState({ tip: digits })}
          onNext={this.confirmCustomTip}
          onCancel={this.goBack}
        />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  body: { ...STEP_WIDTH, flexShrink: 1 },
  balance: { fontSize: 18, fontWeight: "400", textAlign: "center" },
});
