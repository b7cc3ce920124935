/*
 * Takes the card payment for a kiosk order, or shows the unconfirmed order if one is already
 * recorded when the screen opens. The prompt starts a card visit when it mounts, and from then on
 * the visit drives it through callbacks: reader messages and the state of the line go into
 * component state, a decline opens a dialog, and payment or giving up moves to another screen. The
 * visit is ended when the prompt unmounts, however that comes about.
 */
import { Component, createRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { CardPicture } from "@/checkout/CardPicture";
import { WarningPicture } from "@/checkout/WarningPicture";
import { systemAlert } from "@/platform/alert";
import type { ReaderSdk } from "@/platform/contracts";
import { useReaderSdk } from "@/platform/readerSdk";
import { getTicketTax, getTicketTotalWithoutTax } from "@/pricing/totals";
import { READER_DISPLAY_MESSAGES, READER_PREPARING } from "@/records/readers";
import { getStore } from "@/running";
import type { KioskCardVisit } from "@/store/actions/kiosk/kioskCard";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { feeOf, withoutFee } from "../order";
import { column, Header, Panel, Subtitle, Title } from "../parts";
import { type KioskNavigation, type KioskProps, resetTo } from "../stack";
import { Processing } from "./Processing";
import UnconfirmedOrder from "./UnconfirmedOrder";

/** Asks for a card, unless the order is paid and only its ticket is in doubt. Which of the two, its opening decides. */
export default function CardScreen({ navigation }: { navigation: KioskNavigation }) {
  const sdk = useReaderSdk();
  // Read once, by the initialiser. If this followed the store, a change of `unconfirmed` during a
  // payment would swap the prompt out, and its unmounting would end the visit. The store must
  // exist by the time this screen renders.
  const [isPaid] = useState(() => getStore()!.getState().kiosk.unconfirmed !== null);
  return isPaid ? <UnconfirmedOrder navigation={navigation} /> : <ConnectedPrompt navigation={navigation} sdk={sdk} />;
}

class CardPrompt extends Component<KioskProps & { sdk: ReaderSdk }, { readerText: string | null; hasLine: boolean }> {
  /**
   * The line is taken to be there until the visit reports otherwise, so that no warning flashes up
   * at the start.
   */
  override state = { readerText: null, hasLine: true };
  /** Not the system's alert, which would stay when the next card has paid. */
  private readonly declineModal = createRef<ConfirmModal>();
  /**
   * Kept out of the state because nothing drawn depends on it. It is null until the prompt has
   * mounted.
   */
  private visit: KioskCardVisit | null = null;

  override componentDidMount() {
    const { actions, navigation, sdk } = this.props;
    this.visit = actions.takeKioskCard({
      sdk,
      onMessage: (readerText) => this.setState({ readerText }),
      // The visit is not ended here: the prompt stays as it is behind the dialog, ready for
      // another card.
      onDeclined: (message) => this.declineModal.current?.open("Payment Declined", message),
      onLine: (hasLine) => this.setState({ hasLine }),
      // Whether a tip is asked for is decided by that screen, not here.
      onPaid: () => resetTo(navigation, "Tip"),
      // The system's alert suits this case, since a dialog of this screen would vanish together
      // with it.
      onGiveUp: () => {
        systemAlert("Payment Error", "Please retry the payment");
        navigation.popTo("Cart");
      },
    });
  }

  override componentWillUnmount() {
    // Also runs after `goBack`, so a visit that was left is ended as well.
    this.visit?.end();
  }

  private readonly goBack = () => {
    // `onPaid` may already have moved on to the tip while this screen can still receive a press.
    // Without the check, that press would leave a paid visit and go back to the cart.
    if (!this.props.navigation.isFocused()) return; // a card has paid this very moment
    this.visit?.leave();
    this.props.navigation.popTo("Cart");
  };

  override render() {
    const { cart, payment } = this.props.kiosk;
    const { readerText, hasLine } = this.state;
    // Asked for anew at each render, apart from the parts below it, which are worked out from the
    // cart.
    const total = this.props.actions.fetchKioskCardTotal();
    const fee = feeOf(cart);
    // The first amount leaves out the fee, which gets its own part when there is one, while the
    // tax is taken from the whole cart. With 10.00 of items, 0.80 of tax and a fee of 0.50 it
    // reads "$10.00 + $0.80 tax + $0.50 fee".
    const parts = `$${toDollars(getTicketTotalWithoutTax(withoutFee(cart)))} + $${toDollars(getTicketTax(cart))} tax`;
    // A total of zero comes first, because no card is needed then and even a lost line doesn't
    // bring up the warning. A reader message counts only while there is a payment; without one the
    // preparing text is shown, even if an earlier message is still in the state.
    return (
      <Panel>
        <Header onBack={this.goBack}>
          <Title>{`Total: $${toDollars(total)}`}</Title>
          <Subtitle>{fee > 0 ? `${parts} + $${toDollars(fee)} fee` : parts}</Subtitle>
        </Header>
        {total === 0 ? (
          <Processing />
        ) : !hasLine ? (
          <NoLine />
        ) : (
          <View style={styles.page}>
            <View style={styles.picture}>
              <CardPicture />
            </View>
            <TaveText role="status" style={styles.prompt}>
              {payment && readerText ? READER_DISPLAY_MESSAGES[readerText] : READER_PREPARING}
            </TaveText>
          </View>
        )}
        <ConfirmModal ref={this.declineModal} alert />
      </Panel>
    );
  }
}

/** It goes on by itself once the line is back. */
const NoLine = () => (
  <View role="alert" style={styles.page}>
    <View style={styles.picture}>
      <WarningPicture />
    </View>
    <Title>We can’t take orders right now</Title>
    <Subtitle style={styles.hint}>
      Your order is kept, and goes on as soon as we are connected again. You can also order at the counter.
    </Subtitle>
  </View>
);

/**
 * Has to come after the class, which can't be used before its definition has run. `CardScreen` may
 * stand above because it reads this name only when it renders.
 */
const ConnectedPrompt = setupReduxConnection(["kiosk"])(CardPrompt);

/**
 * Scaling doesn't change the space a picture takes up in the layout, so the margin below it also
 * has to cover what the enlarged picture overlaps.
 */
const styles = StyleSheet.create({
  page: { ...column(800), flex: 1, alignItems: "center", justifyContent: "center", paddingBottom: SPACE.XXL },
  picture: { marginBottom: 88, transform: [{ scale: 1.25 }] },
  hint: { marginTop: SPACE.M },
  // The picture stays where it is when a message takes two lines.
  prompt: { minHeight: 88, fontSize: 32, textAlign: "center" },
});
