import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { CheckoutStep } from "../CheckoutStep";

/** Shows while the sale is being completed. There is nothing to do. */
export class ProcessingStep extends CheckoutStep {
  override renderTop() {
    // On a slow line the customer gets it while the sale is on its way.
    const change = this.props.actions.isChangeRequired();
    if (change !== null) return <View style={styles.top}>{this.renderTopMiddleAccessory(true)}</View>;
    return (
      <View style={styles.top}>
        <TaveText style={styles.title}>PROCESSING</TaveText>
        <TaveText style={styles.amount}>{toDollars(this.props.ticket.sources.at(-1)?.AMOUNT, true)}</TaveText>
      </View>
    );
  }

  override renderBody() {
    return <Spinner size={48} color={COLORS.ACCENT} />;
  }
}

const styles = StyleSheet.create({
  top: { alignItems: "center" },
  title: { fontSize: 20, color: COLORS.TEXT_DARK_GRAY },
  amount: { fontSize: 40, fontVariant: ["tabular-nums"] },
});
