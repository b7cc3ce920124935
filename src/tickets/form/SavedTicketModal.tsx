import { Component, type ComponentRef, createRef } from "react";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FullModal } from "@/ui/dialogs/FullModal";
import SavedTicketForm from "./SavedTicketForm";

const pick = ({ menu }: RootState) => ({ hasOrderTypes: menu.orderTypes.length > 0 });

interface State {
  /** The open ticket that is being changed, as it was at the opening; null for a new one. */
  ticket: TicketRecord | null;
  /** Each opening has a form of its own: no answer to an earlier one reaches it. */
  opening: number;
}

/** Keeps an order open at the back office, to be paid later; or changes one that is. */
class SavedTicketModal extends Component<ReturnType<typeof pick> & WithActions, State> {
  private readonly modal = createRef<FullModal>();
  private readonly form = createRef<ComponentRef<typeof SavedTicketForm>>();

  override state: State = { ticket: null, opening: 0 };

  /** Without a ticket it makes one of the cart. */
  open = (ticket: TicketRecord | null = null) => {
    if (!this.props.hasOrderTypes) return;
    this.setState({ ticket, opening: this.state.opening + 1 });
    this.modal.current?.open();
  };

  private readonly close = () => this.modal.current?.close();

  override render() {
    const { ticket, opening } = this.state;
    return (
      <FullModal
        ref={this.modal}
        title={ticket ? "Edit Saved Order" : "New Saved Order"}
        buttonText={ticket ? "Save" : "Create"}
        onPress={() => this.form.current?.submit()}
      >
        {() => <SavedTicketForm key={opening} ref={this.form} ticket={ticket} onClose={this.close} />}
      </FullModal>
    );
  }
}

export default setupReduxConnection(pick)(SavedTicketModal);
