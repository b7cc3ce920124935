import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { systemAlert } from "@/platform/alert";
import { type PaymentSource, TENDERS } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { describeTenders } from "@/store/actions/checkout/journal/ownPayments";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { FormError } from "@/ui/fields/FormError";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Tab } from "@/ui/layout/Tab";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { decimalToDollars, roundCents, toDollars } from "@/values/money";
import { CheckoutStep, STEP_WIDTH } from "../CheckoutStep";
import { SearchAndConfirm } from "../SearchAndConfirm";
import { SplitByItem } from "../SplitByItem";

const TABS = [
  { label: "Split by Amount", value: "AMOUNT" },
  { label: "Split by Item", value: "ITEMS" },
];

/** Asks how much the next payment is for. The first one decides how the whole sale is split. */
export class SplitStep extends CheckoutStep<{ amount: string; error: string | null }> {
  override state = { amount: "", error: null };

  override componentDidMount() {
    this.props.actions.sizeTender(); // what was chosen before is given up
  }

  private readonly selectSplit = (amount: Cents) => {
    const { actions } = this.props;
    const due = actions.fetchAmountDue();
    if (amount > due) this.setState({ error: `Only ${toDollars(due, true)} is left to pay.` });
    else if (amount > 0) actions.splitByAmount(amount);
    else this.setState({ error: "Enter an amount above $0.00." });
  };

  override readonly goBack = () => {
    const { ticket, actions } = this.props;
    logBreadcrumb("GO_BACK_SPLIT");
    const last = ticket.sources.at(-1);
    if (last) tellTakenBack(last);
    actions.popTicketSource();
    actions.giveUpSplit();
    actions.updateCheckoutStep("PAYMENT");
  };

  override renderBody() {
    const { checkout, actions } = this.props;
    const tabs = TABS.filter(({ value }) => value === (checkout.splitType ?? value));
    return (
      <View style={styles.body}>
        <Tab flush key={checkout.splitType} tabs={tabs}>
          {(tab) =>
            tab === "AMOUNT" ? (
              this.renderAmounts()
            ) : (
              <SplitByItem bill={actions.fetchBill()} onSplit={actions.splitByLines} />
            )
          }
        </Tab>
        {this.renderChange()}
      </View>
    );
  }

  private renderAmounts() {
    const { amount, error } = this.state;
    const due = this.props.actions.fetchAmountDue();
    const half = roundCents(due / 2);
    return (
      <KeyboardScrollView style={styles.area}>
        <SearchAndConfirm
          type="dollars"
          keyboardType="number-pad"
          label="Amount to pay"
          placeholder="$0.00"
          buttonText="Enter"
          value={amount}
          onChangeText={(text) => this.setState({ amount: text, error: null })}
          onPress={() => this.selectSplit(decimalToDollars(amount))}
          onBackPress={this.goBack}
        />
        <View style={styles.error}>
          <FormError error={error} />
        </View>
        <TaveroButton onPress={() => this.selectSplit(half)}>{`Half ${toDollars(half, true)}`}</TaveroButton>
        <TaveroButton onPress={() => this.selectSplit(due)}>{`Remainder $${toDollars(due)}`}</TaveroButton>
      </KeyboardScrollView>
    );
  }

  /** Under either tab: nothing else tells what to hand back. */
  private renderChange() {
    const change = this.props.actions.isChangeRequired();
    return change ? <TaveText style={styles.change}>{`Last Payment Change: $${toDollars(change)}`}</TaveText> : null;
  }
}

/** Its change was handed out at once. */
function tellTakenBack(source: PaymentSource): void {
  const paid = describeTenders([source]);
  const text = TENDERS[source.TYPE!].isHandedOver
    ? `Please give back what the customer has paid: ${paid}.`
    : `${paid} is not charged.`;
  systemAlert("Payment Taken Back", text);
}

const styles = StyleSheet.create({
  // At the top, so that the tabs stay where they are.
  body: { flex: 1, ...STEP_WIDTH },
  area: { flexGrow: 0 },
  error: { height: SPACE.XXL + SPACE.S },
  change: { fontWeight: "700", textAlign: "center" },
});
