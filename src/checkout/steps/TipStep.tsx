import { createRef } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { getTicketTipAmounts } from "@/pricing/tips";
import type { Cents } from "@/records/common";
import { tellCompanion } from "@/store/tellCompanion";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { STEP_WIDTH } from "../CheckoutStep";
import { TippingStep, Waiting } from "../TippingStep";
import { TopLink } from "../TopLink";

/** Asks for a tip, unless that is settled already. */
export class TipStep extends TippingStep<{ isAsked: boolean }> {
  override state = { isAsked: false };
  private readonly gratuityModal = createRef<ConfirmModal>();

  override async componentDidMount() {
    const { actions } = this.props;
    const isAsked = await actions.settleTip({
      tell: async (title, message) => this.messageModal.current?.open(title, message),
      confirm: async (title, message) => this.gratuityModal.current?.open(title, message) ?? false,
    });
    if (isAsked) this.setState({ isAsked });
  }

  readonly selectTipAmount = (amount: Cents) => {
    const { source, giftcard } = this.props.checkout;
    logBreadcrumb("SELECT_TIP", { amount, source, giftcard });
    return this.apply(amount);
  };

  override readonly goBack = () => {
    if (this.isBusy) return;
    const { ticket, actions } = this.props;
    logBreadcrumb("GO_BACK_TIP", { AUTH: ticket.authorizationID });
    if (ticket.authorizationID) {
      actions.removeCheckoutProcessingFee();
      actions.leaveCheckout(true);
      return;
    }
    this.giveUpTender();
    tellCompanion("exit_tip", {});
  };

  override renderChoice() {
    const { shop, actions } = this.props;
    const tips = getTicketTipAmounts(shop.settings, actions.fetchTotal(), actions.fetchSourceAmount() ?? 0);
    const room = actions.fetchTipRoom();
    return (
      <View style={styles.body}>
        <ConfirmModal ref={this.gratuityModal} />
        {!this.state.isAsked ? (
          <Waiting />
        ) : (
          <>
            <TaveText style={styles.title}>
              Select Tip{Number.isFinite(room) && ` - Card Balance: ${toDollars(room, true)}`}
            </TaveText>
            <View style={styles.tips}>
              {tips.map(({ label, amount, str }) => (
                <TaveroButton
                  key={label}
                  tallButton
                  noPadding
                  onPress={() => this.selectTipAmount(amount)}
                  containerStyle={styles.tip}
                >
                  {label.endsWith("%") ? `${str} (${label})` : str}
                </TaveroButton>
              ))}
            </View>
            <TaveroButton onPress={() => actions.updateCheckoutStep("CUSTOM_TIP")}>Custom Tip Amount</TaveroButton>
            <View style={styles.none}>
              <TopLink onPress={() => this.selectTipAmount(0)}>No Tip</TopLink>
            </View>
          </>
        )}
      </View>
    );
  }
}

const styles = StyleSheet.create({
  body: STEP_WIDTH,
  title: { marginBottom: SPACE.XL, fontSize: 30, fontWeight: "500", textAlign: "center" },
  tips: { flexDirection: "row", flexWrap: "wrap", justifyContent: "center", columnGap: 15 },
  tip: { flexGrow: 1, flexBasis: "28%", maxWidth: 190 },
  none: { alignItems: "center" },
});
