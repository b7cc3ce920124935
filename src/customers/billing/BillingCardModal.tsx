/*
 * Shows a `BillingCard` in a modal, opened through a ref with `open(billing)`. The account goes
 * both into the store and into the state, and from then on each render takes the store's newer
 * copy, so the card follows updates while it is open.
 */
import { Component, createRef } from "react";
import type { BillingAccount } from "@/records/customers";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import type { FullCenterModal } from "@/ui/dialogs/FullCenterModal";
import { CardModal } from "../cardParts";
import BillingCard from "./BillingCard";

const pick = ({ billing }: RootState) => ({ accounts: billing.data });

type Props = ReturnType<typeof pick> & WithActions;

interface State {
  /** As the store held it last: a reload of the list of accounts may drop it there. */
  billing: BillingAccount | null;
}

/** A house account above a saved ticket. */
class BillingCardModal extends Component<Props, State> {
  override state: State = { billing: null };
  private readonly modal = createRef<FullCenterModal>();

  static getDerivedStateFromProps({ accounts }: Props, { billing }: State): State {
    // If account 7 is paid down from 1250 to 0, `find` returns the new copy; if a reload leaves 7
    // out, the last one stays. Null stays null until the first `open`.
    return { billing: billing && (accounts.find(hasId(billing.ID)) ?? billing) };
  }

  open = (billing: BillingAccount) => {
    this.props.actions.addBillingAccount(billing); // so that events find it
    this.setState({ billing });
    this.modal.current?.open();
  };

  close = () => this.modal.current?.close();

  /**
   * The key makes a fresh card for another ID, so its load on mount runs again.
   */
  override render() {
    const { billing } = this.state;
    return (
      <CardModal ref={this.modal}>
        {(scrollRef) =>
          billing && <BillingCard key={billing.ID} bill={billing} scrollRef={scrollRef} onBack={this.close} />
        }
      </CardModal>
    );
  }
}

export default setupReduxConnection(pick)(BillingCardModal);
