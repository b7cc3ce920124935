/*
 * Lists the redeem rules of the location beside the patron's points and applies the one that is
 * tapped. Each rule is priced against the present cart while it is drawn, and that same amount is
 * stored on selection. The screen then returns to the cart, which shows it as a deduction. Nothing
 * here takes points off the patron.
 */
import { Component } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { getKioskReward } from "@/pricing/rewards";
import type { Cents } from "@/records/common";
import type { RedeemRule } from "@/records/menu";
import { settingText } from "@/records/settings";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, DISABLED, LINE_WHITE, PALE_ACCENT, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { upperFirst } from "@/values/text";
import { column, Header, Panel, Subtitle, Title } from "../parts";
import type { KioskProps } from "../stack";

/** What the patron's points buy on this order. */
class RewardsScreen extends Component<KioskProps> {
  private readonly goBack = () => this.props.navigation.popTo("Cart");

  /**
   * The amount is stored next to the rule's ID, so the cart can show it without pricing the rule
   * again. That is why it has to be dropped when the cart changes. The processing update comes
   * after the reward is in the store, so that it runs on the order with the reward.
   */
  selectRedeemRule(ID: number, AMOUNT: Cents) {
    const { actions } = this.props;
    actions.updateKioskCartLoyaltyRule({ ID, AMOUNT });
    actions.updateKioskProcessing();
    this.goBack();
  }

  /**
   * Without a patron there are 0 points, so a rule that costs any is not offered.
   */
  private get points() {
    return this.props.kiosk.patron?.POINTS ?? 0;
  }

  override render() {
    const { settings, location } = this.props.kiosk;
    const word = settingText(settings.LOYALTY_POINTS_VERBIAGE) || "Points";
    // Cheapest first. The list is copied because sort works in place and would otherwise reorder
    // the array held in the store.
    const rules = [...(location?.REDEEM_RULES ?? [])].sort((a, b) => a.POINT_AMOUNT - b.POINT_AMOUNT);
    return (
      <Panel>
        <Header onBack={this.goBack}>
          <Title>Congratulations, you have rewards to redeem!</Title>
        </Header>
        <View style={styles.page}>
          <View style={styles.circle}>
            <TaveText numberOfLines={1} style={[styles.points, this.points > 9999 && styles.manyPoints]}>
              {this.points}
            </TaveText>
            <Subtitle numberOfLines={2} style={[styles.word, word.length > 10 && styles.longWord]}>
              {upperFirst(word)}
            </Subtitle>
          </View>
          <TaveText style={styles.heading}>Select a Reward to Redeem</TaveText>
          <ScrollView style={styles.rules}>{rules.map(this.renderRule)}</ScrollView>
        </View>
      </Panel>
    );
  }

  /**
   * An arrow function in a field, since it is handed to map by itself and still needs its
   * instance.
   */
  private readonly renderRule = (rule: RedeemRule) => {
    const amount = getKioskReward(rule, this.props.kiosk);
    // Enough points are not all it takes: the rule must also be worth something on this cart. With
    // 120 points, a rule for 100 that yields 0 stays grey and disabled, and so does a rule for 150
    // whatever it yields.
    const isOffered = this.points >= rule.POINT_AMOUNT && amount > 0;
    const color = isOffered ? COLORS.ACCENT : DISABLED;
    return (
      <Touchable
        key={rule.ID}
        disabled={!isOffered}
        onPress={() => this.selectRedeemRule(rule.ID, amount)}
        style={styles.rule}
      >
        <View style={[styles.cost, { backgroundColor: color }]}>
          <TaveText style={styles.costText}>{rule.POINT_AMOUNT}</TaveText>
        </View>
        <TaveText numberOfLines={2} style={[styles.name, { color }]}>
          {rule.NAME}
        </TaveText>
        {isOffered && <Icon name="chevron-right" size={18} color={color} />}
      </Touchable>
    );
  };
}

const styles = StyleSheet.create({
  page: { ...column(680), flex: 1, justifyContent: "center", paddingBottom: SPACE.XL },
  circle: {
    width: 200,
    height: 200,
    alignSelf: "center",
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 8,
    borderRadius: 100,
    borderColor: COLORS.ACCENT,
    backgroundColor: PALE_ACCENT,
  },
  points: { fontSize: 60, lineHeight: 68, color: COLORS.ACCENT },
  manyPoints: { fontSize: 40 },
  word: { maxWidth: 150 },
  longWord: { fontSize: 17, lineHeight: 20 },
  heading: { marginTop: SPACE.XL, marginBottom: SPACE.M, fontSize: 26, textAlign: "center" },
  rules: { flexGrow: 0, maxHeight: 320 },
  rule: {
    height: 75,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingHorizontal: SPACE.S,
    borderTopWidth: 1,
    borderColor: LINE_WHITE,
  },
  cost: {
    minWidth: 54,
    height: 54,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: SPACE.XS,
    borderRadius: 27,
  },
  costText: { fontSize: 19, color: WHITE },
  name: { flex: 1, fontSize: 24 },
});

export default setupReduxConnection(["kiosk"])(RewardsScreen);
