import { Component } from "react";
import { AmountPage, Waiting } from "../parts";
import { type SaleProps, withSale } from "../sale";

/** While the register settles a payment. */
class DisplayLoadingScreen extends Component<SaleProps> {
  override render() {
    const { actions, ticket } = this.props;
    // Once it is recorded, the payment stands among those of the ticket.
    return (
      <AmountPage amount={actions.fetchSourceAmount() ?? ticket.sources.at(-1)?.AMOUNT}>
        <Waiting />
      </AmountPage>
    );
  }
}

export default withSale(DisplayLoadingScreen);
