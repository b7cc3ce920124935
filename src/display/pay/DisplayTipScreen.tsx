/*
 * Offers preset tips worked out from the amount of this payment, a way to the keypad, and a
 * refusal. A choice goes through sendTip of TippingScreen, whose state decides what is drawn: the
 * buttons, or the new total with a spinner that also pings the register.
 */
import { getTicketTipAmounts } from "@/pricing/tips";
import type { Cents } from "@/records/common";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { displayNavigate } from "../displayNavigate";
import { AmountPage, Choices, Failure, TipButton, texts, Waiting } from "../parts";
import { settingsOf, withSale } from "../sale";
import { TippingScreen } from "./TippingScreen";

/** Offers the location's tips for the payment being taken. */
class DisplayTipScreen extends TippingScreen {
  /** After "No Tip" the buttons stay. */
  private readonly selectTip = (tip: Cents) => this.sendTip(tip, tip > 0);

  override render() {
    const { display, actions } = this.props;
    const { tip, failure } = this.state;
    const amount = actions.fetchSourceAmount() ?? 0;
    // Both null and 0 fall through to the buttons, so only a real tip brings the waiting page.
    // With 2000 to pay and a tip of 300, it shows 2300 cents.
    if (tip) {
      return (
        <AmountPage amount={amount + tip}>
          <Waiting />
        </AmountPage>
      );
    }
    // Negative presets are dropped, but one of 0 stays and acts like "No Tip".
    const presets = getTicketTipAmounts(settingsOf(display), amount).filter((preset) => preset.amount >= 0);
    return (
      <AmountPage amount={amount}>
        <TaveText style={texts.question}>Add a tip?</TaveText>
        <Choices>
          {presets.map(({ label, amount }, place) => {
            // This amount is the preset's own and hides the payment's. A label such as "20%" keeps
            // its words and gets the dollars as a note; a label without the percent sign is
            // replaced by the dollars.
            const dollars = toDollars(amount, true);
            const words = label.endsWith("%") ? { label, note: dollars } : { label: dollars };
            // biome-ignore lint/suspicious/noArrayIndexKey: a location may offer the same tip twice
            return <TipButton key={place} tall {...words} onPress={() => this.selectTip(amount)} />;
          })}
        </Choices>
        <Choices>
          <TipButton label="Custom" onPress={() => displayNavigate("Custom")} />
          <TipButton label="No Tip" onPress={() => this.selectTip(0)} />
        </Choices>
        <Failure>{failure}</Failure>
      </AmountPage>
    );
  }
}

export default withSale(DisplayTipScreen);
