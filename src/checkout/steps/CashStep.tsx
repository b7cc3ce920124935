import { createRef } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { openCashDrawer } from "@/devices/printing/print";
import type { Cents } from "@/records/common";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { decimalToDollars, toDollars } from "@/values/money";
import { CheckoutStep, STEP_WIDTH } from "../CheckoutStep";
import { SearchAndConfirm } from "../SearchAndConfirm";

/** The notes that customers hand over most. */
const NOTES: Cents[] = [500, 1000, 1500, 2000];

/** Takes cash: the drawer opens, and the next screen tells the change. */
export class CashStep extends CheckoutStep<{ cash: string }> {
  private readonly insufficientModal = createRef<ConfirmModal>();
  override state = { cash: "" };

  override componentDidMount() {
    this.props.actions.noteCheckout({ asksCash: true });
  }

  readonly cashCheckout = (tendered: Cents) => {
    const { actions } = this.props;
    const due = actions.fetchSourceAmount() ?? 0;
    logBreadcrumb("CASH_CHECKOUT", { amount: tendered });
    if (!(tendered >= due)) {
      this.insufficientModal.current?.open();
      return;
    }
    openCashDrawer().catch(ignore); // there is still the key
    actions.updateSourceContent(tendered);
    actions.processSource();
  };

  override readonly goBack = () => {
    logBreadcrumb("GO_BACK_CASH");
    this.props.actions.noteCheckout({ asksCash: false });
    this.props.actions.updateCheckoutStep("PAYMENT");
  };

  override renderBody() {
    const { cash } = this.state;
    const due = this.props.actions.fetchSourceAmount() ?? 0;
    const nextDollar = Math.ceil(due / 100) * 100;
    const amounts = [...(NOTES.includes(nextDollar) ? [] : [nextDollar]), ...NOTES.filter((note) => due <= note)];
    return (
      <KeyboardScrollView style={styles.area}>
        <ConfirmModal
          ref={this.insufficientModal}
          alert
          title="Insufficient Funds"
          message="Cash amount has to be greater than total"
        />
        <SearchAndConfirm
          type="dollars"
          keyboardType="number-pad"
          placeholder="Custom Cash Amount"
          buttonText="Enter"
          value={cash}
          onChangeText={(text) => this.setState({ cash: text })}
          onPress={() => this.cashCheckout(decimalToDollars(cash))}
          onBackPress={this.goBack}
        />
        <View style={styles.amounts}>
          {amounts.map((amount) => (
            <TaveroButton key={amount} onPress={() => this.cashCheckout(amount)} containerStyle={styles.amount}>
              {toDollars(amount, true)}
            </TaveroButton>
          ))}
          <TaveroButton onPress={() => this.cashCheckout(due)} containerStyle={styles.amount}>
            Exact Amount
          </TaveroButton>
        </View>
      </KeyboardScrollView>
    );
  }
}

const styles = StyleSheet.create({
  area: { ...STEP_WIDTH, flexGrow: 0 },
  amounts: {
    marginTop: SPACE.XXL,
    flexDirection: "row",
    flexWrap: "wrap",
    columnGap: 40,
  },
  amount: { flexGrow: 1, flexBasis: "40%" },
});
