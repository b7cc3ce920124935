import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { systemAlert } from "@/platform/alert";
import { Picture } from "@/platform/Picture";
import type { Cents } from "@/records/common";
import type { Fundraiser } from "@/records/menu";
import type { WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { TabModal } from "@/ui/dialogs/TabModal";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { decimalToDollars } from "@/values/money";
import { TopLink } from "../TopLink";

const TABS = [{ label: "Support Fundraiser", value: 0 }];

/** Asks whether the customer gives something on top of the payment. */
export class FundraiserModal extends Component<WithActions> {
  private readonly modal = createRef<TabModal>();
  /** The second of two quick taps must not give again. */
  private isAnswered = false;
  override state = { fundraiser: null as Fundraiser | null, amount: "" };

  open = (fundraiser: Fundraiser) => {
    this.isAnswered = false;
    this.setState({ fundraiser, amount: "" });
    this.modal.current?.open();
  };

  private give(amount?: Cents) {
    const { fundraiser } = this.state;
    if (fundraiser && !this.isAnswered) this.props.actions.donate(fundraiser, amount);
    this.isAnswered = true;
    this.modal.current?.close();
  }

  private readonly executeRounding = () => this.give();

  private readonly submitEvent = () => {
    const { amount } = this.state;
    const cents = decimalToDollars(amount);
    if (!amount) systemAlert("Amount Invalid", "Please enter a valid dollar amount for a custom donation amount");
    else if (Number.isNaN(cents)) systemAlert("Amount Invalid", "Please enter a valid dollar amount");
    else this.give(cents);
  };

  private readonly decline = () => {
    this.props.actions.updateCheckoutCharity(null);
    this.modal.current?.close();
  };

  override render() {
    return (
      <TabModal ref={this.modal} height={480} tabs={TABS}>
        {() => this.state.fundraiser && this.renderOffer(this.state.fundraiser)}
      </TabModal>
    );
  }

  private renderOffer(fundraiser: Fundraiser) {
    const { NAME, LOGO } = fundraiser;
    return (
      <View style={styles.body}>
        <View style={styles.row}>
          {LOGO !== null && <Picture uri={getObjectImage(fundraiser, "LOGO", "appicon.png")} width={64} height={64} />}
          <View style={styles.texts}>
            <TaveText numberOfLines={1}>{`Support ${NAME}`}</TaveText>
            <TaveText numberOfLines={2} style={styles.question}>
              {`Would you like to round up your order to support ${NAME}`}
            </TaveText>
          </View>
        </View>
        <ModalText
          dollars
          label="Enter Custom Amount"
          labelStyle={styles.label}
          placeholder="1.50"
          value={this.state.amount}
          onChangeText={(amount) => this.setState({ amount })}
          onSubmitEditing={this.submitEvent}
          containerStyle={styles.field}
        />
        <View style={styles.row}>
          <TaveButton flex onPress={this.executeRounding}>
            Round Up
          </TaveButton>
          <TaveButton flex alt onPress={this.submitEvent}>
            Custom Amount
          </TaveButton>
        </View>
        <View style={styles.none}>
          <TopLink onPress={this.decline}>No Donation</TopLink>
        </View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  body: { flex: 1, justifyContent: "space-between", paddingHorizontal: SPACE.XL, paddingBottom: SPACE.M },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L },
  texts: { flex: 1 },
  question: { marginTop: SPACE.XS, fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  field: { marginTop: 0 },
  label: { fontSize: 18 },
  none: { alignItems: "center" },
});
