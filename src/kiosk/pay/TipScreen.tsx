/*
 * Follows the payment: it either asks for a tip or goes straight on, and then has the ticket
 * created and shows the outcome. Which of the two is decided once, when the screen opens.
 * Suggested amounts, the typed amount and "No tip" all run through the same method, which confirms
 * the tip before the choices give way to the processing notice. Nothing sets `loading` back, so
 * the choices don't return on this screen.
 */
import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { getTicketTipAmounts } from "@/pricing/tips";
import { getItemTotalSum } from "@/pricing/totals";
import type { Cents } from "@/records/common";
import { settingText } from "@/records/settings";
import { confirmTip } from "@/store/actions/checkout/tips/confirmTip";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, PALE_ACCENT } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { LargeButton, Panel, Subtitle, Title } from "../parts";
import { type KioskProps, showOutcome } from "../stack";
import { CheckoutButton } from "./CheckoutButton";
import { Processing } from "./Processing";
import { TipModal } from "./TipModal";

/** The order is paid: asks for a tip where one can be taken, and has the ticket made. */
class TipScreen extends Component<KioskProps, { loading: boolean }> {
  /**
   * If no tip is to be asked for, the screen starts out as loading, and `componentDidMount`
   * completes the order with a tip of zero. The choices are then never drawn, so that path and
   * `selectTip` exclude each other.
   */
  override state = { loading: !asksForTip(this.props) };
  private readonly tipModal = createRef<TipModal>();

  override componentDidMount() {
    if (this.state.loading) this.complete(0);
  }

  readonly selectTip = async (tip: Cents) => {
    // A tip that isn't confirmed leaves the choices in place for another try. The tip is judged
    // against the sum of the whole cart, the same base the suggestions are made from.
    if (!(await confirmTip(tip, getItemTotalSum(this.props.kiosk.cart)))) return;
    // Asked after the wait, not before it, because things may have changed while the confirmation
    // was pending. A no ends here, before any ticket is requested.
    if (!this.props.actions.takesKioskTip()) return;
    // Takes the choices off the screen while the ticket is being made, so that no second tip can
    // be chosen.
    this.setState({ loading: true });
    this.complete(tip);
  };

  private async complete(tip: Cents) {
    const { actions, navigation } = this.props;
    showOutcome(navigation, await actions.createKioskTicket(tip));
  }

  override render() {
    return <Panel>{this.state.loading ? <Processing /> : this.renderChoice()}</Panel>;
  }

  private renderChoice() {
    const { cart, settings } = this.props.kiosk;
    const base = getItemTotalSum(cart);
    // A negative suggestion is dropped, while one of zero is kept.
    const options = getTicketTipAmounts(settings, base).filter(({ amount }) => amount >= 0);
    // A percentage is shown large with its amount as the detail: label "20%" and text "$4.00" give
    // "20% $4.00". A label of another kind is not shown at all; its amount stands alone.
    return (
      <ScrollView contentContainerStyle={styles.page}>
        <Subtitle style={styles.total}>{`Total: $${toDollars(base)}`}</Subtitle>
        <Title style={styles.title}>Add a tip</Title>
        <View style={styles.choices}>
          <View style={styles.options}>
            {options.map(({ label, str, amount }, place) => (
              <CheckoutButton
                // biome-ignore lint/suspicious/noArrayIndexKey: two options may read the same
                key={place}
                label={label.endsWith("%") ? label : str}
                detail={label.endsWith("%") ? str : undefined}
                onPress={() => this.selectTip(amount)}
              />
            ))}
          </View>
          <LargeButton
            grayed
            containerStyle={styles.custom}
            textStyle={styles.accent}
            onPress={() => this.tipModal.current?.open()}
          >
            Custom Tip Amount
          </LargeButton>
          <Touchable onPress={() => this.selectTip(0)} style={styles.none}>
            <TaveText style={styles.accent}>No tip</TaveText>
          </Touchable>
        </View>
        <TipModal ref={this.tipModal} onTip={this.selectTip} />
      </ScrollView>
    );
  }
}

/** Not when no card pays, the reader has asked already, or the card can't be charged more than was authorised. */
function asksForTip({ kiosk: { settings, deviceTip, payment }, actions }: KioskProps): boolean {
  // The newest charge is preferred, and the first in the list is the fallback. Without a payment
  // or a charge this is undefined.
  const card = (payment?.latest_charge ?? payment?.charges?.data[0])?.payment_method_details?.card_present;
  // Only an explicit false rules out a tip; a card that doesn't say whether it supports
  // overcapture is still asked.
  const isOff = settingText(settings.TIP_ENABLED) === "0" || deviceTip || card?.overcapture_supported === false;
  return !isOff && actions.fetchKioskCardTotal() > 0;
}

/**
 * The options wrap onto a further row when the width no longer holds them side by side.
 */
const styles = StyleSheet.create({
  page: { flexGrow: 1, alignItems: "center", justifyContent: "center", padding: SPACE.XL },
  total: { fontSize: 28 },
  title: { marginTop: SPACE.S, marginBottom: 40, fontSize: 52 },
  choices: { width: "100%", maxWidth: 880, gap: 20 },
  options: { flexDirection: "row", flexWrap: "wrap", gap: 20 },
  custom: { minHeight: 88, borderColor: PALE_ACCENT, backgroundColor: PALE_ACCENT },
  accent: { fontSize: 26, color: COLORS.ACCENT },
  none: { alignSelf: "center", paddingVertical: SPACE.L, paddingHorizontal: 64 },
});

export default setupReduxConnection(["kiosk"])(TipScreen);
