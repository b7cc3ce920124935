import { Component } from "react";
import { AmountPage, Waiting } from "../parts";
import { type SaleProps, withSale } from "../sale";

/** While the register settles a payment. */
class DisplayLoadingScreen extends Component<SaleProps> {
  override render() {
    const { actions, checkout, ticket } = this.props;
    // A display that joins only now finds the payment among those recorded.
    const recorded = checkout.step === "PROCESSING" ? ticket.sources.at(-1)?.AMOUNT : null;
    return (
      <AmountPage amount={actions.fetchSourceAmount() ?? recorded}>
        <Waiting />
      </AmountPage>
    );
  }
}

export default withSale(DisplayLoadingScreen);
