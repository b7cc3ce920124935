import { Component } from "react";
import { systemAlert } from "@/platform/alert";
import type { Cents } from "@/records/common";
import { ASKS_FOR_TIP } from "@/store/actions/checkout/customerAnswers";
import { PATIENCE_MS } from "../parts";
import { NOT_SENT, paymentOf, type SaleProps } from "../sale";

interface State {
  /** The digits on the keypad. */
  entry: string;
  /** The tip that the register has been sent. */
  tip: Cents | null;
  failure: string | null;
}

const FRESH: State = { entry: "", tip: null, failure: null };

/** The base of the screens on which a tip is chosen. Each payer of a sale finds them fresh. */
export abstract class TippingScreen extends Component<SaleProps, State> {
  override state = FRESH;
  /** Not in the state, which changes too late for the second of two quick taps. */
  private isSent = false;
  /** When the back office had the tip. */
  private reached = Number.POSITIVE_INFINITY;

  override componentDidUpdate(before: SaleProps) {
    if (paymentOf(before) !== paymentOf(this.props)) return this.askAgain(FRESH);
    if (before.display.state === this.props.display.state) return;
    // The cashier refuses a tip that is larger than its bill, when it isn't meant.
    const isRefused = (this.state.tip ?? 0) > (this.props.actions.fetchSourceAmount() ?? 0);
    if (this.isAskedAgain(isRefused ? 0 : PATIENCE_MS))
      this.askAgain({ tip: null, failure: isRefused ? null : NOT_SENT });
  }

  private askAgain(state: Partial<State>): void {
    this.isSent = false;
    this.reached = Number.POSITIVE_INFINITY;
    this.setState(state as State);
  }

  /** The register still asks for a tip, so long after one has come by. */
  private isAskedAgain(patience: number): boolean {
    const { step, isProcessing } = this.props.checkout;
    return Date.now() - this.reached >= patience && ASKS_FOR_TIP.includes(step) && !isProcessing;
  }

  /** Sends one tip, as far as a gift card covers it. `isLast` false: another one may follow. */
  protected async sendTip(tip: Cents, isLast = true): Promise<void> {
    if (this.isSent) return;
    const { actions } = this.props;
    if (tip > 0 && tip > actions.fetchTipRoom()) {
      return systemAlert(
        "Insufficient Gift Card Balance",
        "Please enter a tip amount less than the remaining balance.",
      );
    }
    const payment = paymentOf(this.props);
    this.isSent = isLast;
    this.setState({ tip, failure: null });
    const isTaken = await actions.confirmDisplay("tip", tip);
    if (paymentOf(this.props) !== payment) return;
    if (isTaken) this.reached = Date.now();
    else this.askAgain({ tip: null, failure: NOT_SENT });
  }
}
