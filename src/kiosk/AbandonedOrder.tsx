import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { KioskRoutes } from "@/records/routes";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { onSignOfLife } from "@/store/signsOfLife";
import { leaveSheets } from "@/ui/dialogs/openSheets";
import { Sheet } from "@/ui/dialogs/Sheet";
import { SPACE } from "@/ui/sizes";
import { LargeButton, Title } from "./parts";
import { type Resettable, resetTo } from "./stack";

interface Props extends WithActions {
  /** The one in front. */
  screen: keyof KioskRoutes | undefined;
  navigation: Resettable;
}

/** Without a sign of life for so long, the customer is asked whether they are there, and then has so long to say so. */
const PATIENCE_MS = 60_000;
const ANSWER_MS = 20_000;
/** An internet reader doesn't tell that somebody types their PIN on it. */
const PAYING_MS = 120_000;
/** How long somebody is thanked who has all that they came for. */
const THANKS_MS = 20_000;

const QUESTION = "Are you still there?";

/** Ends what a customer has walked away from: the next one would find their name, phone number, points and order. */
class AbandonedOrder extends Component<Props> {
  private readonly question = createRef<Sheet>();
  private timer?: ReturnType<typeof setTimeout>;
  private stopListening = () => {};

  override componentDidMount() {
    // A touch on the question isn't its answer: it may be the next customer's.
    this.stopListening = onSignOfLife((isTouch) => (isTouch && this.question.current?.isOpen()) || this.wait());
  }

  override componentDidUpdate(before: Props) {
    if (before.screen !== this.props.screen) this.wait();
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
    this.stopListening();
  }

  private readonly wait = () => {
    clearTimeout(this.timer);
    this.question.current?.close();
    const { screen } = this.props;
    if (screen === "Confirm") this.timer = setTimeout(this.end, THANKS_MS);
    else if (screen !== "Home") this.timer = setTimeout(this.ask, screen === "Card" ? PAYING_MS : PATIENCE_MS);
  };

  private readonly ask = () => {
    this.timer = setTimeout(this.end, ANSWER_MS);
    this.question.current?.open();
  };

  private readonly end = () => {
    this.question.current?.close();
    leaveSheets({ leavesMessages: true }); // the next customer would answer for this one
    resetTo(this.props.navigation, "Home");
    this.props.actions.endKioskOrder();
  };

  override render() {
    return (
      // Whoever reads it may be the next customer: nothing of the order shows behind it.
      <Sheet
        ref={this.question}
        anchor="center"
        width={640}
        animated={false}
        backdropOpacity={1}
        isLocked
        label={QUESTION}
      >
        <View style={styles.content}>
          <Title>{QUESTION}</Title>
          <LargeButton onPress={this.wait}>Yes, Go On</LargeButton>
          <LargeButton alt onPress={this.end}>
            No, New Order
          </LargeButton>
        </View>
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({ content: { gap: SPACE.XL, padding: 48 } });

export default setupReduxConnection(() => ({}))(AbandonedOrder);
