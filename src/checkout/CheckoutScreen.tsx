import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { onBackButton } from "@/platform/backButton";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import type { CheckoutStepKey } from "@/store/slices/checkout";
import { COLORS, WHITE } from "@/ui/colors";
import { topSheet } from "@/ui/dialogs/openSheets";
import { RADIUS } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type CheckoutStep, STEP_SLICES, type StepProps } from "./CheckoutStep";
import { BillingStep } from "./steps/BillingStep";
import { CardStep } from "./steps/CardStep";
import { CashStep } from "./steps/CashStep";
import { CustomTipStep } from "./steps/CustomTipStep";
import { ErrorStep } from "./steps/ErrorStep";
import { GiftCardStep } from "./steps/GiftCardStep";
import { GiftCardTipStep } from "./steps/GiftCardTipStep";
import { LoyaltyStep } from "./steps/LoyaltyStep";
import { ManualCardStep } from "./steps/ManualCardStep";
import { OfflineConfirmStep } from "./steps/OfflineConfirmStep";
import { OtherStep } from "./steps/OtherStep";
import { PaymentStep } from "./steps/PaymentStep";
import { ProcessingStep } from "./steps/ProcessingStep";
import { ReceiptStep } from "./steps/ReceiptStep";
import { SignatureStep } from "./steps/SignatureStep";
import { SplitStep } from "./steps/SplitStep";
import { TipStep } from "./steps/TipStep";
import { TypeStep } from "./steps/TypeStep";

/** The screen of every step. */
export const CHECKOUT_STEPS: Record<CheckoutStepKey, new (props: StepProps) => CheckoutStep<unknown>> = {
  TYPE: TypeStep,
  PAYMENT: PaymentStep,
  SPLIT: SplitStep,
  BILLING: BillingStep,
  LOYALTY: LoyaltyStep,
  CASH: CashStep,
  CARD: CardStep,
  MANUAL_CARD: ManualCardStep,
  GIFT_CARD: GiftCardStep,
  OTHER: OtherStep,
  SIGNATURE: SignatureStep,
  TIP: TipStep,
  CUSTOM_TIP: CustomTipStep,
  GIFTCARD_TIP: GiftCardTipStep,
  PROCESSING: ProcessingStep,
  ERROR: ErrorStep,
  RECEIPT: ReceiptStep,
  OFFLINE_CONFIRM: OfflineConfirmStep,
};

/** A sale that gets here offline is finished offline, though the connection may be back. */
const UNSAFE_STEPS: CheckoutStepKey[] = ["TIP", "CUSTOM_TIP", "PROCESSING", "OFFLINE_CONFIRM"];

/** Taking payment, a step a screen. Decides whether that goes on with the back office or without it. */
class CheckoutScreen extends Component<StepProps> {
  private readonly step = createRef<CheckoutStep<unknown>>();
  private stopListening = () => {};

  override componentDidMount() {
    this.checkOffline();
    // By itself the tablet's would leave in the middle of a payment.
    this.stopListening = onBackButton(() => {
      // A step's dialog may have opened before this screen began to listen. The camera or "Cash" may lie above it.
      if (topSheet() || !this.props.navigation.isFocused()) return false;
      this.step.current?.goBack();
      return true;
    });
  }

  override componentWillUnmount() {
    this.stopListening();
  }

  override componentDidUpdate() {
    this.checkOffline();
  }

  checkOffline() {
    const { checkout, hardware, offline, actions } = this.props;
    if (offline.forceMode || !hardware.connected || actions.needsQueue()) {
      if (!checkout.offline) actions.updateCheckoutOffline(true);
    } else if (checkout.offline && !UNSAFE_STEPS.includes(checkout.step)) {
      actions.cancelOfflinePaymentIntents();
      actions.updateCheckoutOffline(false);
    }
  }

  override render() {
    const { step, offline } = this.props.checkout;
    const Step = CHECKOUT_STEPS[step];
    return (
      <SafeAreaView style={styles.screen}>
        {/* Steps work when they appear: each visit is a new one. */}
        <Step key={step} ref={this.step} {...this.props} />
        {offline && (
          <View style={styles.banner} role="status">
            <TaveText style={styles.offline}>Offline</TaveText>
          </View>
        )}
      </SafeAreaView>
    );
  }
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: WHITE },
  banner: {
    height: 52,
    marginHorizontal: 30,
    marginBottom: 30,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: RADIUS,
    backgroundColor: COLORS.SCHEDULE_RED,
  },
  offline: { fontSize: 24, color: WHITE },
});

export default setupReduxConnection(STEP_SLICES)(CheckoutScreen);
