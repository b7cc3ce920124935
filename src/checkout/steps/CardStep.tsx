import { createRef, type Ref, useImperativeHandle } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import type { ReaderSdk } from "@/platform/contracts";
import { useReaderSdk } from "@/platform/readerSdk";
import { READER_DISPLAY_MESSAGES, READER_PREPARING } from "@/records/readers";
import type { CardVisit } from "@/store/actions/checkout/cards/takeCard";
import { ERROR } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { CardPicture } from "../CardPicture";
import { CheckoutStep, STEP_WIDTH, type StepProps } from "../CheckoutStep";
import { CardHolderModal } from "../dialogs/CardHolderModal";

/** Waits until the customer has held a card to the reader. */
export class CardStep extends CheckoutStep<{ message: string }> {
  // Here and not at the app's root: an old decline must not cover the step that follows the next card.
  private readonly messageModal = createRef<ConfirmModal>();
  private readonly holderModal = createRef<CardHolderModal>();
  private readonly sdk = createRef<ReaderSdk>();
  private visit: CardVisit | null = null;
  override state = { message: "insertOrSwipeCard" };

  override componentDidMount() {
    this.visit = this.props.actions.takeCard({
      tell: async (title, message) => this.messageModal.current?.open(title, message),
      askName: async (name) => this.holderModal.current?.open(name) ?? null,
      bluetooth: { sdk: this.sdk.current!, onMessage: (message) => this.setState({ message }) },
    });
  }

  override componentDidUpdate({ checkout }: StepProps) {
    if (checkout.paymentCheck !== this.props.checkout.paymentCheck) this.visit?.look();
  }

  override componentWillUnmount() {
    super.componentWillUnmount();
    this.visit?.end();
  }

  override readonly goBack = () => {
    const { checkout } = this.props;
    logBreadcrumb("GO_BACK_CARD", { STRIPE_PI: checkout.stripePaymentIntent });
    this.visit?.end();
    this.giveUpTender();
  };

  override renderBody() {
    const { stepParams, isReaderPreparing } = this.props.checkout;
    const { errorTitle, errorMessage } = stepParams ?? {};
    const prompt = isReaderPreparing ? READER_PREPARING : READER_DISPLAY_MESSAGES[this.state.message];
    const isOver = errorTitle === "Error"; // the reader asks for no card any more
    return (
      <View style={styles.body}>
        <ConfirmModal ref={this.messageModal} alert />
        <CardHolderModal ref={this.holderModal} />
        <Sdk ref={this.sdk} />
        <CardPicture />
        <TaveText role="status" style={styles.prompt}>
          {isOver ? "Please go back and try again." : prompt}
        </TaveText>
        <View role="alert" style={styles.error}>
          {errorTitle && <TaveText style={styles.errorTitle}>{errorTitle}</TaveText>}
          {errorMessage && <TaveText style={styles.errorMessage}>{errorMessage}</TaveText>}
        </View>
      </View>
    );
  }
}

/** Hands a class what only a hook can reach. */
function Sdk({ ref }: { ref: Ref<ReaderSdk> }) {
  const sdk = useReaderSdk();
  useImperativeHandle(ref, () => sdk);
  return null;
}

const styles = StyleSheet.create({
  body: { alignSelf: "stretch", alignItems: "center" },
  prompt: { marginTop: SPACE.XXL, fontSize: 26, fontWeight: "500", textAlign: "center" },
  // The picture stays where it is when a card is declined.
  error: { ...STEP_WIDTH, height: 120, paddingTop: SPACE.L },
  errorTitle: { fontSize: 30, color: ERROR, textAlign: "center" },
  errorMessage: { marginTop: SPACE.S, fontSize: 18, fontWeight: "500", color: ERROR, textAlign: "center" },
});
