/*
 * Takes a tip as digits from the keypad and hands it to sendTip of TippingScreen, which also owns
 * the entry, the tip under way and the failure. While a tip is out, the keypad is locked and the
 * register is pinged, so that its next state lets the base class decide whether to ask again.
 */
import { StyleSheet, View } from "react-native";
import { Keypad } from "@/checkout/Keypad";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { isTooMuch, toDollars } from "@/values/money";
import { displayNavigate } from "../displayNavigate";
import { Page, Pings, texts } from "../parts";
import { withSale } from "../sale";
import { EntryLine } from "../typing/EntryLine";
import { TippingScreen } from "./TippingScreen";

/** Takes a tip of any amount, or of any that a gift card has left. */
class DisplayCustomTipScreen extends TippingScreen {
  /**
   * The digits count cents: "250" is sent as 250. An entry that would be too much is dropped
   * whole, so the key does nothing and the last good entry stays. A new digit also clears the
   * failure.
   */
  private readonly type = (entry: string) => {
    if (this.state.tip === null && !isTooMuch(Number(entry))) this.setState({ entry, failure: null });
  };

  override render() {
    const { entry, tip, failure } = this.state;
    // A finite room, 0 included, is taken for a gift card's balance. Otherwise there is no limit,
    // and the comparison in sendTip lets the tip through.
    const room = this.props.actions.fetchTipRoom();
    const isGiftCard = Number.isFinite(room);
    return (
      <Page style={styles.page}>
        <View style={styles.pad}>
          {isGiftCard && <TaveText style={[texts.title, styles.title]}>Enter Tip Amount</TaveText>}
          <EntryLine
            text={entry && toDollars(entry, true)}
            placeholder={isGiftCard ? `Remaining Balance: $${toDollars(room)}` : "Enter tip amount"}
            phase={tip === null ? "typing" : "sending"}
            failure={failure}
            onNext={() => this.sendTip(Number(entry))}
            onCancel={() => displayNavigate(isGiftCard ? "Cart" : "Tip")}
          />
          <Keypad takesZero value={entry} onChange={this.type} />
          {tip !== null && <Pings />}
        </View>
      </Page>
    );
  }
}

const styles = StyleSheet.create({
  page: { alignItems: "center", justifyContent: "center" },
  pad: { width: 520 },
  title: { marginBottom: SPACE.XL, fontSize: 40 },
});

export default withSale(DisplayCustomTipScreen);
