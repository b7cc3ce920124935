/*
 * Shows the order for review, lets the customer change it and leads on to payment. Contact, lines
 * and sums are read from the kiosk slice on each render, while taps open dialogs held by refs,
 * which write back through the store's actions. Removing a line or going back to the menu drops a
 * chosen reward, because its amount was worked out for the cart as it stood. Checking out first
 * asks what is sold out and moves on when nothing is.
 */
import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { hasRuleToRedeem } from "@/pricing/rewards";
import { getTicketTax, getTicketTotalWithoutTax } from "@/pricing/totals";
import type { Cents } from "@/records/common";
import { settingText } from "@/records/settings";
import type { LineItem } from "@/records/tickets";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import type { KioskState } from "@/store/slices/kiosk";
import { TextLink } from "@/ui/buttons/TextLink";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, GRAY, LINE_WHITE, PALE_ACCENT, TAVE_GREEN } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Submission } from "@/ui/dialogs/Submission";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { getFormattedPhone } from "@/values/phone";
import { KioskProductModal } from "../menu/KioskProductModal";
import { feeOf, withoutFee } from "../order";
import { column, Header, LargeButton, Panel, Title } from "../parts";
import type { KioskProps } from "../stack";
import { CartLine } from "./CartLine";
import { InfoModal } from "./InfoModal";

/** The least that the card processor charges. */
const LEAST_CHARGE = 50;

/** The order before it is paid: whose it is, its lines and its sums. */
class CartScreen extends Component<KioskProps> {
  private readonly productModal = createRef<KioskProductModal>();
  private readonly infoModal = createRef<InfoModal>();
  private readonly removeModal = createRef<ConfirmModal>();
  private readonly soldOutModal = createRef<ConfirmModal>();
  /**
   * While the check runs, its busy state shows the button as loading and stops touches on the
   * page, so that the lines being checked are not changed by hand.
   */
  private readonly checking = new Submission(this);

  /**
   * A check may still be under way when the screen goes; its outcome has no screen left to act on.
   */
  override componentWillUnmount() {
    this.checking.abandon();
  }

  private readonly goBack = () => {
    this.props.actions.resetKioskCartLoyaltyRule();
    this.props.navigation.popTo("Kiosk");
  };

  private readonly change = (line: LineItem) => {
    // The line holds just the product's ID, while the dialog needs the whole product. If the
    // kiosk's list no longer has it, the tap does nothing.
    const product = this.props.kiosk.products.find(({ ID }) => ID === line.OBJECT_ID);
    if (product) this.productModal.current?.open(product, line);
  };

  private readonly remove = async (line: LineItem) => {
    // A refusal keeps the line, and so does a dialog that is not mounted, since the result is then
    // undefined.
    if (!(await this.removeModal.current?.open())) return;
    // Read after the question is answered, so the cart is the current one and not that of the
    // moment of the tap. It must also be read before the removal, as the test below counts on the
    // line still being in it.
    const { actions, kiosk } = this.props;
    actions.removeKioskItem(line);
    if (withoutFee(kiosk.cart).every(({ ID }) => ID === line.ID)) this.goBack();
    else actions.resetKioskCartLoyaltyRule();
  };

  /** The register sells on while the customer chooses. */
  private readonly checkOut = () =>
    this.checking.run({
      send: this.props.actions.findSoldOut,
      done: (names) => {
        const { navigation } = this.props;
        // The customer may have left the cart while the answer was on its way; moving on or
        // opening a dialog would then disturb another screen.
        if (!navigation.isFocused()) return;
        // A free order takes this way too: the total plays no part here.
        if (names.length === 0) return navigation.navigate("Card");
        const text = `We don't have enough left of: ${names.join(", ")}. Please change your cart to go on.`;
        this.soldOutModal.current?.open("Sorry, Sold Out", text);
      },
      failed: ["Error", "Please try again."],
    });

  override render() {
    const { kiosk, actions } = this.props;
    // Worked out once for each render and handed to both the sums and the button, so that the two
    // show the same total.
    const total = actions.fetchKioskCardTotal();
    return (
      <Panel>
        <Header onBack={this.goBack} right={this.renderRewards()}>
          <Title>Cart Review</Title>
        </Header>
        <ScrollView>
          <View style={styles.page} pointerEvents={this.checking.isBusy ? "none" : "auto"}>
            {this.renderContact()}
            <TaveText style={styles.section}>Items</TaveText>
            {withoutFee(kiosk.cart).map((line) => (
              <CartLine key={line.ID} line={line} onPress={this.change} onRemove={this.remove} />
            ))}
            {this.renderTotals(total)}
          </View>
        </ScrollView>
        <View style={styles.bottom}>{this.renderButton(total)}</View>
        <KioskProductModal ref={this.productModal} actions={actions} />
        <InfoModal ref={this.infoModal} kiosk={kiosk} actions={actions} />
        <ConfirmModal
          ref={this.removeModal}
          title="Remove from Cart"
          message="Are you sure you to remove this item from your cart?"
        />
        <ConfirmModal ref={this.soldOutModal} alert />
      </Panel>
    );
  }

  /**
   * The right of the header has three states: a tick that takes the applied reward off again, a
   * link to the rewards when one can be redeemed, or nothing.
   */
  private renderRewards() {
    const { kiosk, actions, navigation } = this.props;
    if (kiosk.cartLoyaltyRule) {
      return (
        <Touchable aria-label="Remove Reward" onPress={actions.resetKioskCartLoyaltyRule} style={styles.rewards}>
          <Icon name="check-circle" solid size={28} color={TAVE_GREEN} />
        </Touchable>
      );
    }
    return (
      hasRewards(kiosk) && (
        <Touchable onPress={() => navigation.navigate("Rewards")} style={styles.rewards}>
          <Icon name="gift" size={20} color={COLORS.ACCENT} />
          <TaveText style={styles.rewardsText}>Redeem Rewards</TaveText>
        </Touchable>
      )
    );
  }

  /**
   * A missing name or phone leaves its box with the bare label. The formatted phone loses its
   * first character and the space around the rest, so the customer sees the number without the
   * leading country digit.
   */
  private renderContact() {
    const { name, phone } = this.props.kiosk;
    return (
      <>
        <View style={styles.row}>
          <TaveText>Contact Info</TaveText>
          <TextLink inRow onPress={() => this.infoModal.current?.open()}>
            Edit
          </TextLink>
        </View>
        <View style={styles.contact}>
          {[`Name: ${name ?? ""}`, `Phone: ${phone ? getFormattedPhone(phone).slice(1).trim() : ""}`].map((text) => (
            <View key={text} style={styles.box}>
              <TaveText numberOfLines={1} style={styles.text}>
                {text}
              </TaveText>
            </View>
          ))}
        </View>
      </>
    );
  }

  /**
   * The subtotal leaves the fee out because that has a row of its own, while the tax is taken over
   * the whole cart. Reward and fee rows appear when they are above zero, and the reward is shown
   * as a negative amount.
   */
  private renderTotals(total: Cents) {
    const { cart, cartLoyaltyRule } = this.props.kiosk;
    const reward = cartLoyaltyRule?.AMOUNT ?? 0;
    const fee = feeOf(cart);
    return (
      <View style={styles.totals}>
        <Sum label="Subtotal" amount={getTicketTotalWithoutTax(withoutFee(cart))} />
        <Sum label="Tax" amount={getTicketTax(cart)} />
        {reward > 0 && <Sum label="Reward" amount={-reward} />}
        {fee > 0 && <Sum label="Processing Fee" amount={fee} />}
        <View style={styles.row}>
          <TaveText style={styles.total}>Total</TaveText>
          <TaveText style={[styles.total, total === 0 && styles.saved]}>
            {total === 0 ? "FREE!" : toDollars(total, true)}
          </TaveText>
        </View>
      </View>
    );
  }

  private renderButton(total: Cents) {
    // Zero passes, since nothing has to be charged then. With the limit of 50, a total of 49
    // disables the button and puts the reason in place of its label, while 50 goes through.
    const isTooLittle = total !== 0 && total < LEAST_CHARGE;
    const label = total === 0 ? "Complete Order" : `Proceed to Checkout - ${toDollars(total, true)}`;
    return (
      <LargeButton
        disabled={isTooLittle}
        loading={this.checking.isBusy}
        textStyle={isTooLittle && styles.refusal}
        onPress={this.checkOut}
      >
        {isTooLittle ? "Card amount must be more than 50¢ - Please add more to your cart!" : label}
      </LargeButton>
    );
  }
}

/**
 * A negative amount is coloured as money saved.
 */
const Sum = ({ label, amount }: { label: string; amount: Cents }) => (
  <View style={styles.row}>
    <TaveText style={[styles.text, styles.sumLabel]}>{label}</TaveText>
    <TaveText style={[styles.text, amount < 0 && styles.saved]}>{toDollars(amount, true)}</TaveText>
  </View>
);

function hasRewards({ patron, settings, location, cart, products }: KioskState): boolean {
  // Both settings have to be "1"; either one alone offers no rewards.
  const isOn = [settings.REWARDS_ENABLED, settings.ADVANCED_LOYALTY_ENABLED].every(
    (value) => settingText(value) === "1",
  );
  if (!patron || !location || !isOn) return false;
  // A patron without a points balance counts as having 0.
  return hasRuleToRedeem(location.REDEEM_RULES, cart, products, settings, patron.POINTS ?? 0);
}

const styles = StyleSheet.create({
  page: { ...column(960), paddingBottom: SPACE.XL },
  row: { flexDirection: "row", alignItems: "center", justifyContent: "space-between" },
  rewards: {
    height: 56,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingHorizontal: SPACE.L,
    borderRadius: 28,
    backgroundColor: PALE_ACCENT,
  },
  rewardsText: { fontSize: 20, color: COLORS.ACCENT },
  contact: { flexDirection: "row", gap: SPACE.M, marginTop: SPACE.M },
  box: { flex: 1, padding: SPACE.L, borderRadius: RADIUS, backgroundColor: COLORS.BACKGROUND },
  section: { marginTop: SPACE.XL },
  text: { fontSize: 20, fontWeight: "500" },
  totals: { marginTop: SPACE.L, gap: SPACE.S },
  sumLabel: { color: GRAY },
  total: { fontSize: 28 },
  saved: { color: TAVE_GREEN },
  bottom: { paddingVertical: SPACE.L, paddingHorizontal: SPACE.XL, borderTopWidth: 1, borderColor: LINE_WHITE },
  refusal: { color: COLORS.TEXT_LIGHT_BLACK },
});

export default setupReduxConnection(["kiosk"])(CartScreen);
