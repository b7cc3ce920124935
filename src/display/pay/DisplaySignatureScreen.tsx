/*
 * Shows the amount and a box to sign in, and answers "signed" when the box reports a touch. The
 * strokes themselves are not passed on here.
 */
import { SignatureBox } from "@/checkout/SignatureBox";
import { AnsweringScreen } from "../AnsweringScreen";
import { AmountPage, Failure } from "../parts";
import { paymentOf, withSale } from "../sale";

/** The register only learns that the customer has signed. */
class DisplaySignatureScreen extends AnsweringScreen {
  private readonly onSignature = () => this.answer("signed");

  /**
   * The key changes with the payment, so React mounts a new box and the next payer doesn't find
   * the last signature.
   */
  override render() {
    return (
      <AmountPage amount={this.props.actions.fetchSourceAmount()}>
        <SignatureBox key={paymentOf(this.props)} onTouch={this.onSignature} />
        <Failure>{this.state.failure}</Failure>
      </AmountPage>
    );
  }
}

export default withSale(DisplaySignatureScreen);
