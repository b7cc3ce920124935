import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { hasRuleToRedeem, SIMPLE_REDEEM_AMOUNT } from "@/pricing/rewards";
import { COLORS, GRAY, LINE_WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { displayNavigate } from "../displayNavigate";
import { Link, MARGIN, Page } from "../parts";
import { hasRedeemRules, patronOf, pointsWordOf, type SaleProps, settingsOf, withSale } from "../sale";
import { CartLines } from "./CartLines";

/** What is being rung up, what is due, and whose sale it is. */
class DisplayCartScreen extends Component<SaleProps> {
  private readonly prompt = createRef<ConfirmModal>();
  private isAsking = false;

  override componentDidMount() {
    this.checkPrompt();
  }

  override componentDidUpdate() {
    this.checkPrompt();
  }

  /** The sale has gone on without an answer: the question must not come back for the next customer. */
  override componentWillUnmount() {
    if (this.isAsking) this.props.actions.updateDisplayShowRewardsModal(false);
  }

  private async checkPrompt() {
    const { display, actions } = this.props;
    const { REWARDS_PROMPT, REWARDS_ENABLED } = settingsOf(display);
    const isWanted = display.showRewardsModal && Number(REWARDS_PROMPT) === 1 && Number(REWARDS_ENABLED) === 1;
    const isDue = isWanted && this.hasRewards();
    if (this.isAsking && !isDue) this.prompt.current?.close();
    if (this.isAsking || !isDue) return;
    this.isAsking = true;
    const wantsThem = await this.prompt.current?.open();
    actions.updateDisplayShowRewardsModal(false);
    this.isAsking = false;
    if (wantsThem) displayNavigate("Rewards");
  }

  /** Until "Charge", checkout's ticket and amount are leftovers that not every change of the cart reaches. */
  private get isInCart() {
    const { display, ticket } = this.props;
    return display.state?.checkout?.step === "TYPE" && !ticket.uniqueID;
  }

  /** Not what an earlier payment of the ticket has paid. */
  private getLines() {
    const { display, actions } = this.props;
    const lines = display.state?.ticket?.items;
    return (lines?.length && !this.isInCart ? lines : actions.fetchCartItems()).filter((line) => !line.DATE_PAYED);
  }

  private getRewardPayments = () => this.props.ticket.sources.filter(({ TYPE }) => TYPE === "REWARD");

  /** What the customer has to spend on a reward. One that was taken as a discount counts: another takes its place. */
  private getPoints(): number {
    const { display } = this.props;
    const points = patronOf(display)?.POINTS ?? 0;
    const rewards = this.getRewardPayments();
    if (!points || rewards.length === 0) return points;
    if (!hasRedeemRules(display)) return points - SIMPLE_REDEEM_AMOUNT;
    return points - this.priceOf(rewards.map(({ CONTENT }) => CONTENT));
  }

  /** What they will have left after this sale. */
  private getPointsLeft(): number {
    const { display, ticket } = this.props;
    const taken = hasRedeemRules(display) && !this.isInCart ? ticket.redeemRules : [];
    return this.getPoints() - this.priceOf(taken.map(({ ID }) => ID));
  }

  /** In points. */
  private priceOf(rules: unknown[]): number {
    const known = this.props.display.initial?.redeemRules ?? [];
    return sumOf(rules, (id) => known.find(({ ID }) => ID === Number(id))?.POINT_AMOUNT);
  }

  private hasRewards(): boolean {
    const { display, actions } = this.props;
    if (!patronOf(display) || String(settingsOf(display).REWARDS_ENABLED) === "0") return false;
    if (this.isInCart || this.getRewardPayments().length > 0 || actions.fetchTotal() <= 0) return false;
    if (!hasRedeemRules(display)) {
      return this.getPoints() > SIMPLE_REDEEM_AMOUNT && actions.getSimpleRewardItem(settingsOf(display)) !== null;
    }
    const { redeemRules = [], products = [] } = display.initial ?? {};
    return hasRuleToRedeem(redeemRules, this.getLines(), products, settingsOf(display), this.getPoints());
  }

  override render() {
    const { state } = this.props.display;
    if (!state?.cart) return <Page />;
    return (
      <Page style={styles.page}>
        <View style={styles.head}>
          {this.renderAmount()}
          <View style={styles.customer}>{this.renderCustomer()}</View>
        </View>
        <CartLines
          lines={this.getLines()}
          checkoutLines={state.checkout?.items ?? []}
          rewards={this.getRewardPayments()}
        />
        <ConfirmModal
          ref={this.prompt}
          icon="gift"
          title="Use Patron Rewards"
          message="You have rewards available to redeem. Do you wish to redeem them now?"
        />
      </Page>
    );
  }

  private renderAmount() {
    const { actions } = this.props;
    const total = this.isInCart ? actions.fetchCartTotal() : actions.fetchTotal();
    const amount = this.isInCart ? total : (actions.fetchSourceAmount() ?? total);
    const payments = actions.fetchNumberOfSources();
    return (
      <View>
        <TaveText style={styles.title}>{amount === total ? "Total Due" : `Payment ${payments + 1}`}</TaveText>
        <View style={styles.amounts}>
          <TaveText style={styles.amount}>{toDollars(amount, true)}</TaveText>
          {payments > 0 && (
            <TaveText style={styles.aside}>{`$${toDollars(actions.fetchPaymentTotal())} paid`}</TaveText>
          )}
        </View>
      </View>
    );
  }

  private renderCustomer() {
    const { display } = this.props;
    const patron = patronOf(display);
    if (!patron) return <Link onPress={() => displayNavigate("Phone", { mode: "Cart" })}>Attach Account</Link>;
    return (
      <>
        <TaveText numberOfLines={1} style={styles.name}>
          {display.state?.ticket?.name || patron.FULL_NAME}
        </TaveText>
        <TaveText style={styles.aside}>{`${this.getPointsLeft()} ${pointsWordOf(display)}`}</TaveText>
        {this.hasRewards() && <Link onPress={() => displayNavigate("Rewards")}>Rewards Available</Link>}
      </>
    );
  }
}

const styles = StyleSheet.create({
  page: { padding: 0 },
  head: {
    height: 192,
    flexDirection: "row",
    alignItems: "center",
    gap: MARGIN,
    paddingHorizontal: MARGIN,
    borderBottomWidth: 2,
    borderColor: LINE_WHITE,
  },
  title: { fontSize: 26, color: COLORS.ACCENT },
  amounts: { flexDirection: "row", alignItems: "baseline", gap: SPACE.L },
  amount: { fontSize: 80, lineHeight: 92, fontVariant: ["tabular-nums"] },
  aside: { fontSize: 24, fontWeight: "400", color: GRAY },
  customer: { flex: 1, alignItems: "flex-end" },
  name: { maxWidth: "100%", fontSize: 32 },
});

export default withSale(DisplayCartScreen);
