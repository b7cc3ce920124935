import { createSelector } from "@reduxjs/toolkit";
import { Component, type ReactNode } from "react";
import { useSelector } from "react-redux";
import { lookUpTicket } from "@/backoffice/lookUp";
import type { TicketRecord } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { Reveal } from "@/ui/layout/Reveal";
import { ignore } from "@/values/ignore";
import { isEqual } from "@/values/isEqual";
import { RefundCard } from "../refunds/RefundCard";
import TicketFace from "./TicketFace";
import { withLatestLines } from "./ticketFacts";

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
export function Ticket({ ticket, ...props }: Omit<Props, "ticket"> & { ticket?: TicketRecord | null }) {
  const held = useSelector(({ tickets }: RootState) => tickets.data.find(hasId(ticket?.ID)));
  if (!ticket?.ITEMS || !ticket.PAYMENT_INTENT) return props.top;
  // Another ticket starts afresh: neither a PIN nor a late answer may reach it.
  return <ConnectedView key={ticket.ID} ticket={ticket} held={held} {...props} />;
}

interface State {
  /** The latest change, and the host's record at that time. A newer one of the host's takes its place. */
  change: { given: TicketRecord; made: TicketRecord } | null;
  /** While lines are picked for a refund: with the PIN that allowed it, where one is asked for. */
  refund: { pin?: string } | null;
}

interface ViewProps extends Props, WithActions {
  /** The same among the open tickets, which events keep up to date. */
  held?: TicketRecord;
}

class TicketView extends Component<ViewProps, State> {
  override state: State = { change: null, refund: null };
  private isShown = false;

  override componentDidMount() {
    this.isShown = true;
  }

  override componentWillUnmount() {
    this.isShown = false;
  }

  private readonly latest = createSelector([(ticket: TicketRecord) => ticket, (_, held) => held], withLatestLines);
  private held?: TicketRecord;
  /** What was held at the latest change made here: that knows better. */
  private overtaken?: TicketRecord;

  private get ticket() {
    const { change } = this.state;
    const { ticket, held } = this.props;
    if (held) this.held = held; // once it is done, it leaves the open ones
    const shown = change?.given === ticket ? change.made : ticket;
    return this.held === this.overtaken ? shown : this.latest(shown, this.held);
  }

  private readonly change = (made: TicketRecord) => {
    this.props.actions.keepPastTicket(made);
    if (!this.isShown) return;
    this.overtaken = this.held;
    this.setState({ change: { given: this.props.ticket, made } });
    this.props.onUpdate?.(made);
  };

  private readonly captured = (made: TicketRecord) => {
    this.props.onCapture?.(made);
    this.change(made);
  };

  /**
   * Before money moves, and when the back office says no: another register may have been there first. A refund in doubt is
   * tried again on the ticket as it was: on a newer one, nothing may be left to refund.
   */
  private readonly refresh = async () => {
    const shown = this.ticket;
    if (this.props.actions.isRefundOpen(shown)) return;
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
