import { createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { LOG_SEVERITY, logBreadcrumb, logConsole, logException } from "@/backoffice/log";
import { getRewardWithTax, SIMPLE_REDEEM_AMOUNT } from "@/pricing/rewards";
import type { Patron } from "@/records/customers";
import type { RedeemRule } from "@/records/menu";
import { locationSetting } from "@/records/settings";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FormError } from "@/ui/fields/FormError";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { upperFirst } from "@/values/text";
import { CheckoutStep, STEP_WIDTH } from "../CheckoutStep";
import { ListNote, listStyles } from "../listParts";

interface State {
  /** The reward that is being put on the sale. */
  loadingRuleId: number | null;
  hasFailed: boolean;
}

/** Spends the customer's points: on a reward of the location's rules, or on a free item. */
export class LoyaltyStep extends CheckoutStep<State> {
  private readonly pointsModal = createRef<ConfirmModal>();
  override state: State = { loadingRuleId: null, hasFailed: false };

  override componentDidMount() {
    const { ticket: TICKET, checkout: CHECKOUT, shop, actions } = this.props;
    const isOff = locationSetting(shop.settings, "REWARDS_ENABLED") === "0";
    if (!isOff && CHECKOUT.patron) return;
    const [reason, extra] = isOff ? ["REWARDS_DISABLED", { TICKET }] : ["NO_PATRON", { TICKET, CHECKOUT }];
    logException("POS_ILLEGAL_LOYALTY_STATE", reason, LOG_SEVERITY.warning, extra);
    actions.updateCheckoutStep("PAYMENT");
  }

  override readonly goBack = () => {
    logBreadcrumb("GO_BACK_LOYALTY");
    this.props.actions.updateCheckoutStep("PAYMENT");
  };

  private async selectRedeemRule(rule: RedeemRule) {
    const { actions } = this.props;
    this.setState({ loadingRuleId: rule.ID, hasFailed: false });
    const isTaken = await actions.takeReward(rule).catch((failure) => logConsole("Failed to apply rule", failure));
    this.setState({ loadingRuleId: null, hasFailed: !isTaken });
    if (isTaken && !this.isLeft) actions.updateCheckoutStep("PAYMENT");
  }

  private selectBasicRedeem({ POINTS }: Patron) {
    if (POINTS >= SIMPLE_REDEEM_AMOUNT) this.props.actions.takeFreeItem();
    else this.pointsModal.current?.open();
  }

  private get word() {
    const word = locationSetting(this.props.shop.settings, "LOYALTY_POINTS_VERBIAGE") || "points";
    return upperFirst(word);
  }

  override renderBody() {
    const { checkout, shop } = this.props;
    if (!checkout.patron) return null;
    const isAdvanced = locationSetting(shop.settings, "ADVANCED_LOYALTY_ENABLED") === "1";
    return isAdvanced ? this.renderAdvancedLoyalty(checkout.patron) : this.renderSimpleLoyalty(checkout.patron);
  }

  private renderAdvancedLoyalty({ POINTS }: Patron) {
    const { shop, menu, actions } = this.props;
    const { loadingRuleId, hasFailed } = this.state;
    const rules = [...shop.redeemRules].sort((a, b) => a.POINT_AMOUNT - b.POINT_AMOUNT);
    const lines = actions.fetchDueLines();
    const isOff = (rule: RedeemRule) =>
      loadingRuleId !== null ||
      (POINTS ?? 0) < rule.POINT_AMOUNT ||
      getRewardWithTax(rule, lines, menu.products, shop.settings).AMOUNT <= 0;
    return (
      <View style={styles.rewards}>
        <TaveText style={styles.heading}>Available Rewards</TaveText>
        <ScrollView style={styles.list}>
          {rules.length === 0 && <ListNote>This location has no rewards.</ListNote>}
          {rules.map((rule) => (
            <Touchable
              key={rule.ID}
              disabled={isOff(rule)}
              onPress={() => this.selectRedeemRule(rule)}
              style={styles.row}
            >
              <TaveText numberOfLines={2} style={[styles.rule, isOff(rule) && styles.off]}>
                {`${rule.POINT_AMOUNT} ${this.word} - ${rule.NAME}`}
              </TaveText>
              {loadingRuleId === rule.ID && <Spinner color={COLORS.ACCENT} size={24} />}
            </Touchable>
          ))}
        </ScrollView>
        <View style={styles.error}>
          <FormError error={hasFailed ? "The reward could not be applied. Please try again." : null} />
        </View>
      </View>
    );
  }

  private renderSimpleLoyalty(patron: Patron) {
    const item = this.props.actions.getSimpleRewardItem();
    const price = `${SIMPLE_REDEEM_AMOUNT} ${this.word}`;
    return (
      <View style={styles.item}>
        <ConfirmModal
          ref={this.pointsModal}
          title="Not Enough Points"
          message={`You need at least ${price} to redeem a free item!`}
        />
        <TaveText numberOfLines={3} style={[styles.heading, styles.centred]}>
          {item ? `${item.PRODUCT.NAME} ($${toDollars(item.AMOUNT)})` : "Nothing on this order can be a free item"}
        </TaveText>
        <TaveText style={[styles.price, styles.centred]}>{price}</TaveText>
        <View style={styles.buttons}>
          {item && (
            <TaveroButton tallButton onPress={() => this.selectBasicRedeem(patron)} containerStyle={styles.button}>
              Redeem
            </TaveroButton>
          )}
          <TaveroButton tallButton onPress={this.goBack} containerStyle={styles.button}>
            Next Time
          </TaveroButton>
        </View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  heading: { fontSize: 30, fontWeight: "500" },
  rewards: { width: 700, maxWidth: "100%", flexShrink: 1 },
  list: { ...listStyles.frame, maxHeight: 350 },
  row: { ...listStyles.row, height: 71 },
  rule: { flex: 1, fontSize: 20, fontWeight: "600", color: COLORS.ACCENT },
  off: { color: COLORS.BUTTON_DISABLED },
  error: { height: SPACE.XXL },
  item: STEP_WIDTH,
  centred: { textAlign: "center" },
  price: { marginTop: SPACE.S, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  buttons: {
    marginTop: 48,
    flexDirection: "row",
    justifyContent: "center",
    gap: 40,
  },
  button: { flexShrink: 1, width: 280 },
});
