/*
 * Draws the step at which the customer presents a card: the amount of this payment, a picture, a
 * prompt, and under it why the last attempt failed. It holds no state and sends nothing. What it
 * shows comes from the sale in the store, so a new state taken in by followRegister is what
 * changes it.
 */
import { Component } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { CardPicture } from "@/checkout/CardPicture";
import { READER_PREPARING } from "@/records/readers";
import { ERROR } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { AmountPage } from "../parts";
import { type SaleProps, withSale } from "../sale";

/** Asks for the card, and says why the last one didn't pay. */
class DisplayCardScreen extends Component<SaleProps> {
  override render() {
    const { actions, checkout } = this.props;
    // stepParams may be null or absent, and the empty object then leaves both texts undefined, so
    // that the alert box is drawn empty.
    const { errorTitle, errorMessage } = checkout.stepParams ?? {};
    return (
      <AmountPage label="PAYMENT AMOUNT" amount={actions.fetchSourceAmount()}>
        <Picture />
        <TaveText style={styles.prompt}>
          {checkout.isReaderPreparing ? READER_PREPARING : "Insert, tap, or swipe with Card Reader"}
        </TaveText>
        <View role="alert" style={styles.error}>
          {!!errorTitle && <TaveText style={styles.errorTitle}>{errorTitle}</TaveText>}
          {!!errorMessage && <TaveText style={styles.errorMessage}>{errorMessage}</TaveText>}
        </View>
      </AmountPage>
    );
  }
}

/** On a small tablet it gives way to the texts. */
function Picture() {
  // The hook draws the picture again when the tablet is turned. The limit itself counts as tall:
  // 719 gets the small picture, 720 the full one.
  const isLow = useWindowDimensions().height < 720;
  return (
    <View style={isLow ? styles.smallPicture : styles.picture}>
      <CardPicture />
    </View>
  );
}

/**
 * A scale changes only what is drawn, not the room it takes in the layout. The negative margins
 * give back 104 points of that room, so they have to change along with the 0.6.
 */
const styles = StyleSheet.create({
  picture: { marginTop: SPACE.XXL },
  smallPicture: { marginVertical: -52, transform: [{ scale: 0.6 }] },
  prompt: { marginTop: 40, fontSize: 34, fontWeight: "500", textAlign: "center" },
  // The picture stays where it is when a card is declined.
  error: { minHeight: 110, maxWidth: 820, paddingTop: SPACE.L },
  errorTitle: { fontSize: 30, color: ERROR, textAlign: "center" },
  errorMessage: { marginTop: SPACE.XS, fontSize: 20, fontWeight: "500", color: ERROR, textAlign: "center" },
});

export default withSale(DisplayCardScreen);
