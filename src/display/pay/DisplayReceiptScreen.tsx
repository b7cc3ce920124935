/*
 * Asks how the receipt should come and opens the screen for the answer: the keys for an address or
 * a number, or the closing one. Below, beginRewards decides whether the card can be linked,
 * already is, or goes unmentioned. Once the customer has moved on, followRegister doesn't bring
 * them back here for the same ticket.
 */
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { linkTicketCard } from "@/backoffice/claims";
import { beginRewards } from "@/checkout/receipt/RewardsLine";
import type { TicketRecord } from "@/records/tickets";
import { TaveText } from "@/ui/text/TaveText";
import { displayNavigate } from "../displayNavigate";
import { AmountPage, Choices, Link, TipButton, texts } from "../parts";
import { type SaleProps, withSale } from "../sale";

/** After the payment: asks how the receipt should come, and offers to let the card earn points by itself. */
class DisplayReceiptScreen extends Component<SaleProps> {
  /**
   * A plain field, since a change of state might not be there yet for a second quick tap, which
   * would then link the card twice.
   */
  private isLinking = false;

  private async linkCard({ ID }: TicketRecord) {
    if (this.isLinking) return;
    this.isLinking = true;
    try {
      // The ticket is marked only after the back office has accepted the link. Marked earlier, a
      // failed call would take the offer away.
      await linkTicketCard(ID);
      this.props.actions.markCardLinked(ID);
    } catch {
      // The offer stays: another tap tries again.
    }
    // Reached after a failure too, because the catch swallows it. Without this the offer would
    // stay but ignore each further tap.
    this.isLinking = false;
  }

  override render() {
    return (
      <AmountPage amount={this.props.actions.fetchPaymentTotalExcludingRewards()}>
        <TaveText style={texts.question}>Want a receipt?</TaveText>
        <Choices>
          <TipButton tall label="Email" onPress={() => displayNavigate("Email", { mode: "Receipt" })} />
          <TipButton tall label="Text" onPress={() => displayNavigate("Phone", { mode: "Receipt" })} />
        </Choices>
        <Choices>
          <TipButton label="No Receipt" onPress={() => displayNavigate("Complete")} />
        </Choices>
        <View style={styles.rewards}>{this.getRewardsText()}</View>
      </AmountPage>
    );
  }

  private getRewardsText() {
    const { ticket } = this.props.checkout;
    // Missing, zero and negative points all end here, before beginRewards is asked.
    if (!ticket?.POINTS_EARNED || ticket.POINTS_EARNED < 0) return null;
    const mode = beginRewards(ticket);
    if (mode === "LINK_CARD") {
      const offer = `Link ${ticket.LAST_FOUR} to Account to Auto Claim Rewards`;
      return <Link onPress={() => this.linkCard(ticket)}>{offer}</Link>;
    }
    // A mode other than these two shows nothing, and the box around it keeps its height.
    if (mode !== "LINK_CARD_COMPLETE") return null;
    return <TaveText style={texts.note}>{`Rewards Claimed via ${ticket.LAST_FOUR}`}</TaveText>;
  }
}

const styles = StyleSheet.create({ rewards: { minHeight: 56, justifyContent: "center" } });

export default withSale(DisplayReceiptScreen);
