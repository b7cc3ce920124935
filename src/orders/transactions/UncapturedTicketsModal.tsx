/*
 * Lists the given tickets by `DATE_CREATED`, oldest first, beside the chosen one, and moves the
 * choice along as payments are captured. The owner opens the sheet through `open` and supplies the
 * tickets as props; only the choice is state, kept as an ID so that `render` looks up the current
 * record each time. A capture reported by `Ticket` reaches `goOn`, which picks the next ticket.
 */
import { createRef, PureComponent } from "react";
import { officeTime } from "@/backoffice/officeTime";
import type { TicketRecord } from "@/records/tickets";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Ticket } from "../ticketView/Ticket";
import { TicketBrowser, type TicketRow } from "../ticketView/TicketBrowser";
import { paymentAge } from "./paymentAge";

interface Props {
  tickets: TicketRecord[];
}

interface State {
  /** By its `UNIQUE_ID`. */
  chosen: string | null;
}

/** The tickets whose cards wait for their tips, the oldest first: a hold lapses after some days. */
export class UncapturedTicketsModal extends PureComponent<Props, State> {
  override state: State = { chosen: null };
  private readonly sheet = createRef<FullModal>();

  static getDerivedStateFromProps({ tickets }: Props, { chosen }: State) {
    // A chosen ticket that has left the list is forgotten here, before the render, and `goOn`
    // reads the resulting null as leave to choose.
    return tickets.some(({ UNIQUE_ID }) => UNIQUE_ID === chosen) ? null : { chosen: null };
  }

  open = () => this.sheet.current?.open();

  private get tickets() {
    // Sorts a copy, since `sort` would reorder the owner's array in place.
    return [...this.props.tickets].sort((a, b) => a.DATE_CREATED - b.DATE_CREATED);
  }

  private readonly choose = ({ UNIQUE_ID }: TicketRecord) => this.setState({ chosen: UNIQUE_ID });

  /** On to the oldest, unless the employee has gone on already. The news of a capture may come before its reply. */
  private readonly goOn = (captured: TicketRecord) => {
    if (this.state.chosen !== null && this.state.chosen !== captured.UNIQUE_ID) return;
    // The captured ticket may still be in the props, so it is passed over once it has
    // `DATE_CAPTURED`. With A, B and C from oldest to newest, capturing B leads to A, and
    // capturing A leads to B.
    const next = this.tickets.find(({ ID }) => ID !== captured.ID || !captured.PAYMENT_INTENT.DATE_CAPTURED);
    if (next) this.choose(next);
  };

  override render() {
    const { tickets } = this;
    const chosen = tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === this.state.chosen);
    return (
      <FullModal ref={this.sheet} title="Uncaptured Orders" coloredHeader hideButton>
        <TicketBrowser
          tickets={tickets}
          toRow={toRow}
          chosen={chosen}
          onChoose={this.choose}
          empty="All payments have been captured."
        >
          <Ticket ticket={chosen} onCapture={this.goOn} />
        </TicketBrowser>
      </FullModal>
    );
  }
}

/**
 * A scheduled ticket shows its scheduled time, while its tag still counts from the payment.
 */
const toRow = ({ NAME, TICKET_NUMBER, DATE_SCHEDULED, PAYMENT_INTENT }: TicketRecord): TicketRow => ({
  title: `${NAME} #${TICKET_NUMBER}`,
  time: DATE_SCHEDULED ?? PAYMENT_INTENT.DATE_PAYED,
  tag: paymentAge(PAYMENT_INTENT.DATE_PAYED ?? 0, officeTime()),
});
