import { Component, type ReactNode } from "react";
import { lookUpTicket } from "@/backoffice/lookUp";
import type { TicketRecord } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { Reveal } from "@/ui/layout/Reveal";
import { ignore } from "@/values/ignore";
import { isEqual } from "@/values/isEqual";
import { RefundCard } from "../refunds/RefundCard";
import TicketFace from "./TicketFace";

interface Props {
  ticket: TicketRecord;
  /** Gets the ticket whenever something done here has changed it, but only while that ticket is still the one shown. */
  onUpdate?: (ticket: TicketRecord) => void;
  /** Comes before that after a capture, and also when the ticket has left a list of uncaptured ones by then. */
  onCapture?: (ticket: TicketRecord) => void;
  /** Above the ticket. A refund in its place has a "Back" of its own. */
  top?: ReactNode;
}

/**
 * One ticket with all that can be done to it, for the scroll area of a list or a sheet. Whatever leads to another screen
 * closes the sheets that it lies in.
 */
export const Ticket = ({ ticket, ...props }: Omit<Props, "ticket"> & { ticket?: TicketRecord | null }) =>
  // Another ticket starts afresh: neither a PIN nor a late answer may reach it.
  ticket?.ITEMS && ticket.PAYMENT_INTENT ? <ConnectedView key={ticket.ID} ticket={ticket} {...props} /> : props.top;

interface State {
  /** The latest change, and the host's record at that time. A newer one of the host's takes its place. */
  change: { given: TicketRecord; made: TicketRecord } | null;
  /** While lines are picked for a refund: with the PIN that allowed it, where one is asked for. */
  refund: { pin?: string } | null;
}

class TicketView extends Component<Props & WithActions, State> {
  override state: State = { change: null, refund: null };
  private isShown = false;

  override componentDidMount() {
    this.isShown = true;
  }

  override componentWillUnmount() {
    this.isShown = false;
  }

  private get ticket() {
    const { change } = this.state;
    return change?.given === this.props.ticket ? change.made : this.props.ticket;
  }

  private readonly change = (made: TicketRecord) => {
    this.props.actions.keepPastTicket(made);
    if (!this.isShown) return;
    this.setState({ change: { given: this.props.ticket, made } });
    this.props.onUpdate?.(made);
  };

  private readonly captured = (made: TicketRecord) => {
    this.props.onCapture?.(made);
    this.change(made);
  };

  /** Before money moves, and when the back office says no: another register may have been there first. */
  private readonly refresh = async () => {
    const shown = this.ticket;
    const now = await lookUpTicket(shown.UNIQUE_ID).catch(ignore);
    const isNews = now && !isEqual(now.PAYMENT_INTENT, shown.PAYMENT_INTENT);
    if (isNews && this.isShown && this.ticket === shown) this.change({ ...shown, ...now });
  };

  private readonly openRefund = (pin?: string) => {
    this.setState({ refund: { pin } });
    this.refresh();
  };

  private readonly closeRefund = () => this.setState({ refund: null });

  override render() {
    const { refund } = this.state;
    const shown = { ticket: this.ticket, onChange: this.change, refresh: this.refresh };
    const face = refund ? (
      <RefundCard {...shown} actions={this.props.actions} employeePin={refund.pin} onBack={this.closeRefund} />
    ) : (
      <>
        {this.props.top}
        <TicketFace {...shown} onRefund={this.openRefund} onCapture={this.captured} />
      </>
    );
    return (
      <>
        {/* Either face is read from its top. */}
        <Reveal key={refund ? "refund" : "ticket"} />
        {face}
        {refund?.pin ? <UntilLock end={this.closeRefund} /> : null}
      </>
    );
  }
}

const ConnectedView = setupReduxConnection([])(TicketView);
