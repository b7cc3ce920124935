import { createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { getRewardWithTax, SIMPLE_REDEEM_AMOUNT } from "@/pricing/rewards";
import type { Cents } from "@/records/common";
import type { RedeemRule } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, DIVIDER_WHITE, LINE_WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { upperFirst } from "@/values/text";
import { AnsweringScreen } from "../AnsweringScreen";
import { displayNavigate } from "../displayNavigate";
import { Choices, CornerLink, Failure, Page, texts } from "../parts";
import { hasRedeemRules, patronOf, pointsWordOf, settingsOf, withSale } from "../sale";

const goBack = () => displayNavigate("Cart");

/** The customer spends points: on a reward of the location's rules, or on a free item. */
class DisplayRewardsScreen extends AnsweringScreen {
  private readonly pointsModal = createRef<ConfirmModal>();

  private get points() {
    return patronOf(this.props.display)?.POINTS ?? 0;
  }

  private selectRedeemRule({ ID, POINT_AMOUNT }: RedeemRule, amount: Cents) {
    this.redeem("advanced_loyalty", { id: ID, amount, pointAmount: POINT_AMOUNT });
  }

  private selectBasicRedeem(product: LineItem, amount: Cents) {
    if (this.points < SIMPLE_REDEEM_AMOUNT) this.pointsModal.current?.open();
    else this.redeem("simple_loyalty", { product, amount });
  }

  /** The register would refuse a late one without a word. */
  private redeem(key: "advanced_loyalty" | "simple_loyalty", reward: object) {
    if (this.props.actions.isUntouched()) this.answer(key, reward);
    else this.setState({ failure: "Rewards can only be redeemed before the first payment." });
  }

  override render() {
    return (
      <Page style={styles.page}>
        <CornerLink onPress={goBack}>Back</CornerLink>
        {hasRedeemRules(this.props.display) ? this.renderAdvancedLoyalty() : this.renderSimpleLoyalty()}
        <Failure>{this.state.failure}</Failure>
      </Page>
    );
  }

  private renderAdvancedLoyalty() {
    const { display, actions } = this.props;
    const { redeemRules = [], products = [] } = display.initial ?? {};
    const rules = [...redeemRules].sort((a, b) => a.POINT_AMOUNT - b.POINT_AMOUNT);
    const lines = actions.fetchCartItems();
    return (
      <>
        <TaveText role="heading" style={texts.title}>
          Available Rewards
        </TaveText>
        <ScrollView style={styles.list}>
          {rules.map((rule) => {
            const { AMOUNT } = getRewardWithTax(rule, lines, products, settingsOf(display));
            const isAvailable = this.points >= rule.POINT_AMOUNT && AMOUNT > 0;
            return (
              <Rule key={rule.ID} {...{ rule, isAvailable }} onPress={() => this.selectRedeemRule(rule, AMOUNT)} />
            );
          })}
        </ScrollView>
      </>
    );
  }

  private renderSimpleLoyalty() {
    const { display, actions } = this.props;
    const item = actions.getSimpleRewardItem(settingsOf(display));
    const price = `${SIMPLE_REDEEM_AMOUNT} ${upperFirst(pointsWordOf(display))}`;
    return (
      <>
        <Icon name="gift" size={96} color={COLORS.ACCENT} style={styles.gift} />
        <TaveText role="heading" numberOfLines={2} style={texts.title}>
          {item ? `${item.PRODUCT.NAME} ($${toDollars(item.AMOUNT)})` : "Nothing on this order can be a free item"}
        </TaveText>
        <TaveText style={[texts.question, styles.price]}>{price}</TaveText>
        <Choices>
          {item && (
            <TaveroButton tallButton onPress={() => this.selectBasicRedeem(item.PRODUCT, item.AMOUNT)} {...large}>
              Redeem
            </TaveroButton>
          )}
          <TaveroButton tallButton onPress={goBack} {...large}>
            Next Time
          </TaveroButton>
        </Choices>
        <ConfirmModal
          ref={this.pointsModal}
          title="Not Enough Points"
          message={`You need at least ${price} to redeem a free item!`}
        />
      </>
    );
  }
}

function Rule({ rule, isAvailable, onPress }: { rule: RedeemRule; isAvailable: boolean; onPress: () => void }) {
  const color = isAvailable ? COLORS.ACCENT : COLORS.BUTTON_DISABLED;
  return (
    <Touchable disabled={!isAvailable} onPress={onPress} style={styles.rule}>
      <View style={[styles.circle, { borderColor: color }]}>
        <TaveText style={{ color }}>{rule.POINT_AMOUNT}</TaveText>
      </View>
      <TaveText numberOfLines={2} style={[styles.name, { color }]}>
        {rule.NAME}
      </TaveText>
      {isAvailable && <Icon name="chevron-right" size={22} color={color} />}
    </Touchable>
  );
}

const CIRCLE = 68;

const styles = StyleSheet.create({
  page: { alignItems: "center", justifyContent: "center" },
  list: {
    flexGrow: 0,
    width: "100%",
    maxWidth: 700,
    maxHeight: 450,
    marginTop: SPACE.XXL,
    borderWidth: 2,
    borderRadius: RADIUS,
    borderColor: LINE_WHITE,
  },
  rule: {
    height: 100, // a row that is cut off shows that there are more
    marginBottom: -1,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.XL,
    paddingHorizontal: SPACE.XL,
    borderBottomWidth: 1,
    borderColor: DIVIDER_WHITE,
  },
  circle: {
    minWidth: CIRCLE,
    height: CIRCLE,
    paddingHorizontal: SPACE.XS,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 3,
    borderRadius: CIRCLE / 2,
  },
  name: { flex: 1, fontSize: 28 },
  gift: { marginBottom: SPACE.XXL },
  price: { marginTop: SPACE.S, marginBottom: 48 },
  button: { flex: 1, marginBottom: 0 },
  buttonLabel: { fontSize: 30, fontWeight: "700" },
});

const large = { containerStyle: styles.button, textStyle: styles.buttonLabel };

export default withSale(DisplayRewardsScreen);
