import { createRef, PureComponent } from "react";
import { officeTime } from "@/backoffice/officeTime";
import type { TicketRecord } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Ticket } from "../ticketView/Ticket";
import { TicketBrowser, type TicketRow } from "../ticketView/TicketBrowser";
import { TicketModal } from "../ticketView/TicketModal";
import { scheduledDay } from "./scheduledDay";

interface Props {
  tickets: TicketRecord[];
  isOverdue: (ticket: TicketRecord) => boolean;
  /** Too narrow for a ticket beside the list: it gets a sheet of its own. */
  tightLayout: boolean;
}

interface State {
  /** By its `UNIQUE_ID`. */
  chosen: string | null;
}

/** The orders for later, the next one first; also those that are due, and that nobody has sent to the kitchen. */
export class ScheduledTicketsModal extends PureComponent<Props, State> {
  override state: State = { chosen: null };
  private readonly sheet = createRef<FullModal>();
  private readonly ticketModal = createRef<TicketModal>();

  static getDerivedStateFromProps({ tickets, tightLayout }: Props, { chosen }: State) {
    return tightLayout || !tickets.some(({ UNIQUE_ID }) => UNIQUE_ID === chosen) ? { chosen: null } : null;
  }

  open = () => this.sheet.current?.open();

  private readonly choose = (ticket: TicketRecord) =>
    this.props.tightLayout ? this.ticketModal.current?.open(ticket) : this.setState({ chosen: ticket.UNIQUE_ID });

  private readonly toRow = (ticket: TicketRecord): TicketRow => {
    const { NAME, TYPE, TICKET_NUMBER, DATE_SCHEDULED, DATE_SENT } = ticket;
    return {
      title: `${NAME} ${TYPE === "INVOICE" ? "Invoice" : ""} #${TICKET_NUMBER}`,
      time: DATE_SCHEDULED ?? DATE_SENT,
      tag: this.props.isOverdue(ticket)
        ? { label: "Due", color: COLORS.RED }
        : scheduledDay(DATE_SCHEDULED ?? 0, officeTime()),
    };
  };

  override render() {
    const tickets = [...this.props.tickets].sort((a, b) => (a.DATE_SCHEDULED ?? 0) - (b.DATE_SCHEDULED ?? 0));
    const chosen = tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === this.state.chosen);
    return (
      <>
        <FullModal ref={this.sheet} title="Scheduled Orders" coloredHeader hideButton>
          <TicketBrowser
            tickets={tickets}
            toRow={this.toRow}
            chosen={chosen}
            onChoose={this.choose}
            empty="No orders are scheduled for later."
          >
            <Ticket ticket={chosen} />
          </TicketBrowser>
        </FullModal>
        <TicketModal ref={this.ticketModal} tightLayout={this.props.tightLayout} />
      </>
    );
  }
}
