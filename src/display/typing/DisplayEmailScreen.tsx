/*
 * Fills in what InputScreen leaves open for an e-mail address: the text to start with, what is
 * sent, the way back and the wording.
 */
import { patronOf, type RouteProps, withSale } from "../sale";
import { InputScreen } from "./InputScreen";

/** Sends the receipt to an e-mail address. */
class DisplayEmailScreen extends InputScreen<"Email"> {
  constructor(props: RouteProps<"Email">) {
    super(props);
    // Set directly, as setState has no effect before mounting. A known patron only has to confirm
    // their address.
    this.state.text = patronOf(props.display)?.EMAIL ?? "";
  }

  protected override send(EMAIL: string) {
    return this.sendReceipt({ EMAIL });
  }

  protected override getWayBack() {
    return this.whileFinished(this.props.route.params.mode);
  }

  override render() {
    return this.renderKeyboard(
      "Receipt for your Order",
      "We'll send over a receipt to the email you type below!",
      "Enter email for receipt",
    );
  }
}

export default withSale(DisplayEmailScreen);
