import { createRef, type ReactNode } from "react";
import type { Cents } from "@/records/common";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Center } from "@/ui/layout/Center";
import { Spinner } from "@/ui/layout/Spinner";
import { toDollars } from "@/values/money";
import { CheckoutStep } from "./CheckoutStep";
import { TopLink } from "./TopLink";

/** The base of the steps on which a tip is chosen. */
export abstract class TippingStep<State = object> extends CheckoutStep<State> {
  protected readonly messageModal = createRef<ConfirmModal>();
  /** Not in the state, which changes too late for the second of two quick taps. */
  private isApplying = false;

  /** A tip is being charged. The customer may have chosen it on a device of their own. */
  protected get isBusy() {
    return this.isApplying || this.props.checkout.isProcessing;
  }

  protected abstract renderChoice(): ReactNode;

  /** Takes the tip, 0 for none, and goes on. */
  protected async apply(tip: Cents): Promise<void> {
    if (this.isBusy) return;
    const { actions } = this.props;
    const room = actions.fetchTipRoom();
    if (tip > room) {
      const text = `You only have ${toDollars(room, true)} available on the gift card to tip with.`;
      this.messageModal.current?.open("Balance Insufficient", text);
      return;
    }
    this.isApplying = true;
    this.forceUpdate();
    await actions.applyTip(tip);
    this.isApplying = false; // the cashier may have taken it back
    this.forceUpdate();
  }

  override renderTopLeftAccessory() {
    return (
      <TopLink disabled={this.isBusy} onPress={() => this.goBack()}>
        Back
      </TopLink>
    );
  }

  override renderBody() {
    return (
      <>
        <ConfirmModal ref={this.messageModal} alert />
        {this.isBusy ? <Waiting /> : this.renderChoice()}
      </>
    );
  }
}

export const Waiting = () => (
  <Center>
    <Spinner color={COLORS.ACCENT} size={48} />
  </Center>
);
