import { Component, createRef } from "react";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";

/** Warns that cash is about to be taken without an open drawer. */
export class ConfirmCashModal extends Component {
  private readonly modal = createRef<ConfirmModal>();

  /** Resolves with true when the cashier goes to open one instead. Null: nobody knows whether there is one. */
  open = async (hasDrawer: boolean | null): Promise<boolean> => {
    if (hasDrawer) return false;
    return (await this.modal.current?.open(null, hasDrawer === null ? UNKNOWN : null)) ?? false;
  };

  override render() {
    return (
      <ConfirmModal
        ref={this.modal}
        icon="money-bill-wave"
        title="Cash Drawer Required"
        message="A cash drawer must be open before doing a cash payment"
        no="Ignore Warning"
        yes="Setup Drawer"
      />
    );
  }
}

const UNKNOWN = "The back office didn't answer whether a cash drawer is open";
