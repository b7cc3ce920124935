import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Collected } from "@/store/actions/tickets/holdCard";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { Sheet } from "@/ui/dialogs/Sheet";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

interface Props extends WithActions {
  /** Gets the id of the card's payment method. */
  onCard: (payment: string) => void;
}

interface State {
  step: number;
  payment: string | null;
}

const [READY, WAITING, HELD] = [0, 1, 2];

const steps = [
  {
    title: "Pre-Authorize w/ Card Present",
    text: "To pre-authorize a card with a card reader, click the connect button below and have the customer swipe or enter their card.",
    button: "Connect",
  },
  { title: "Waiting for card...", text: "Please tap, dip, or swipe the card that is to be used", button: "Cancel" },
  {
    title: "Card Pre-Authorized",
    text: "The card has been pre-authorized and can be used at checkout",
    button: "Done",
  },
];

const problems = {
  NO_READER: "This device has no card reader. Connect one in the settings, or key the card in.",
  NOT_STARTED: "The card reader could not be asked for a card. Please try again.",
  DECLINED: "The card was not accepted. Please try again, or try another card.",
};

/** Holds the card that a customer presents to the reader. However it is closed, it acts like its button. */
class AuthorizationModal extends Component<Props, State> {
  private readonly sheet = createRef<Sheet>();
  private stopCollecting = () => {};

  override state: State = { step: READY, payment: null };

  override componentDidMount() {
    this.props.actions.updateReaderStep(0);
  }

  override componentWillUnmount() {
    this.stopCollecting();
  }

  open = () => {
    this.stopCollecting();
    this.setState({ step: READY, payment: null });
    this.sheet.current?.open();
  };

  close = () => this.sheet.current?.close();

  private readonly nextStep = () => (this.state.step === READY ? this.connectCard() : this.close());

  private connectCard() {
    this.stopCollecting();
    this.setState({ step: WAITING });
    this.stopCollecting = this.props.actions.collectCardToHold(this.takeOutcome);
  }

  private readonly takeOutcome = (outcome: Collected) => {
    if ("card" in outcome) return this.setState({ step: HELD, payment: outcome.card });
    this.setState({ step: READY });
    if (outcome.problem !== "ENDED") showAlert("Card Auth Failed", problems[outcome.problem]);
  };

  private readonly finish = () => {
    this.stopCollecting();
    if (this.state.payment) this.props.onCard(this.state.payment);
  };

  override render() {
    const { step } = this.state;
    const { title, text, button } = steps[step]!;
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={600}
        height={385}
        animated={false}
        label="Pre-authorize card"
        onClosed={this.finish}
        style={styles.sheet}
      >
        {() => (
          <>
            <View style={styles.picture}>
              {step === WAITING ? (
                <Spinner color={COLORS.ACCENT} size={64} />
              ) : (
                <Icon name="credit-card" solid size={88} color={COLORS.ACCENT} />
              )}
            </View>
            <TaveText role="heading" style={styles.title}>
              {title}
            </TaveText>
            <TaveText style={styles.text}>{text}</TaveText>
            <TaveButton alt={step === WAITING} onPress={this.nextStep} containerStyle={styles.button}>
              {button}
            </TaveButton>
          </>
        )}
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({
  sheet: { alignItems: "center", padding: SPACE.XXL },
  picture: { height: 104, justifyContent: "center" },
  title: { marginTop: SPACE.M, fontSize: 28, textAlign: "center" },
  text: { flex: 1, marginTop: SPACE.S, fontSize: 18, fontWeight: "400", textAlign: "center" },
  button: { minWidth: 200 },
});

export default setupReduxConnection(() => ({}))(AuthorizationModal);
