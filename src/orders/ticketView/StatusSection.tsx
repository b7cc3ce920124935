/*
 * Shows a ticket's dates and offers, as the card's one button, the first step of a fixed list that
 * is due. A press asks for confirmation, sends the step to the back office and, on success, hands
 * the host a copy of the ticket with that step's date filled in. Once the host passes that copy
 * back as the ticket, the step is no longer due and the one after it can take the button. Nothing
 * about progress is stored here: it is worked out from the ticket's dates on each draw.
 */
import { Component, createRef } from "react";
import { completeLineItems, startLineItems } from "@/backoffice/kitchen";
import { officeTime } from "@/backoffice/officeTime";
import { markDeliveryStatus } from "@/backoffice/orders";
import { sendTicket } from "@/backoffice/tickets";
import type { TicketRecord } from "@/records/tickets";
import { isUnsent } from "@/store/kitchenTickets";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { Section } from "./Section";
import { TransactionDate } from "./TransactionDate";

interface Props {
  ticket: TicketRecord;
  landscape: boolean;
  onChange: (ticket: TicketRecord) => void;
}

/** How far the kitchen and the driver have come, and the step that is next. */
export class StatusSection extends Component<Props> {
  private readonly confirm = createRef<ConfirmModal>();
  private readonly taking = new Submission(this);

  private async take({ question, send, mark }: Step) {
    const { ticket } = this.props; // what is added while the question stands there has yet to be made
    // Anything but a yes ends it here, a modal that isn't mounted included, and nothing is sent.
    if (!(await this.confirm.current?.open(...question))) return;
    await this.taking.run({
      send: () => send(ticket),
      // Reads the ticket anew, unlike the send above: lines that came in meanwhile stay, and just
      // the step's date is laid over them.
      done: () => this.props.onChange(mark(this.props.ticket)),
      failed: [`Status of Order #${this.props.ticket.TICKET_NUMBER} Not Changed`, NOT_REACHED],
    });
  }

  override render() {
    const { ticket, landscape } = this.props;
    const { DELIVERY } = ticket;
    // The first match wins, so the order of the list decides. A sent ticket with DATE_STARTED but
    // no DATE_COMPLETED gets "Complete Ticket"; once that is set too, a DELIVERY without dates
    // gets "Mark on Way". With no step due, the header gets no action.
    const step = steps.find(({ isDue }) => isDue(ticket));
    const action = step && {
      buttonLabel: step.labels[landscape ? 0 : 1],
      buttonIcon: step.icon,
      isBusy: this.taking.isBusy,
      onPress: () => this.take(step),
    };
    // Upright, "Date Started" and "Delivery Started" both shrink to "Started"; the kitchen's
    // stands above the driver's.
    const [date, delivery] = landscape ? ["Date ", "Delivery "] : ["", ""];
    return (
      <Section title="Status" action={action}>
        <TransactionDate label={`${date}Created`} date={ticket.DATE_CREATED} />
        <TransactionDate label={`${date}Scheduled`} date={ticket.DATE_SCHEDULED} />
        <TransactionDate label={`${date}Started`} date={ticket.DATE_STARTED} />
        <TransactionDate label={`${date}Completed`} date={ticket.DATE_COMPLETED} />
        <TransactionDate label={`${delivery}Driver`} date={DELIVERY?.EMPLOYEE_NAME} notDate />
        <TransactionDate label={`${delivery}Started`} date={DELIVERY?.DATE_STARTED} />
        <TransactionDate label={`${delivery}Arrived`} date={DELIVERY?.DATE_ARRIVED} />
        <TransactionDate label={`${date}Delivered`} date={DELIVERY?.DATE_DELIVERED} />
        <ConfirmModal ref={this.confirm} hideLogo />
      </Section>
    );
  }
}

interface Step {
  /** Long and short. */
  labels: [string, string];
  icon: string;
  question: [title: string, message: string];
  isDue: (ticket: TicketRecord) => boolean;
  send: (ticket: TicketRecord) => Promise<unknown>;
  /** The ticket once the step is taken. */
  mark: (ticket: TicketRecord) => TicketRecord;
}

const inKitchen = (title: string, field: "DATE_STARTED" | "DATE_COMPLETED", change: typeof startLineItems) =>
  ({
    question: [title, "Are you sure you want to edit the ticket status?"],
    // The second check keeps a completed ticket from being started: with DATE_COMPLETED set and
    // DATE_STARTED empty, neither kitchen step is due.
    isDue: (ticket) => !ticket[field] && !ticket.DATE_COMPLETED,
    // ITEMS steps in just where savedItems is undefined; an empty savedItems stays empty and sends
    // no IDs.
    send: ({ UNIQUE_ID, ITEMS, savedItems = ITEMS }) =>
      change(
        UNIQUE_ID,
        savedItems.map(({ ID }) => ID),
      ),
    mark: (ticket) => ({ ...ticket, [field]: officeTime() }),
  }) satisfies Partial<Step>;

/**
 * The status serves twice: as the word that is sent, and as the end of the field that is read and
 * marked. "ARRIVED" goes with DATE_ARRIVED, so a new status needs a field named to match.
 */
const onTheRoad = (title: string, status: Parameters<typeof markDeliveryStatus>[1]) =>
  ({
    question: [title, "Are you sure you want to modify the delivery state of this ticket?"],
    // Without a DELIVERY, none of the driver's steps is ever due.
    isDue: ({ DELIVERY }) => Boolean(DELIVERY && !DELIVERY[`DATE_${status}`]),
    send: (ticket) => markDeliveryStatus(ticket, status),
    mark: ({ DELIVERY, ...ticket }) => ({
      ...ticket,
      DELIVERY: DELIVERY && { ...DELIVERY, [`DATE_${status}`]: officeTime() },
    }),
  }) satisfies Partial<Step>;

/** In their order. */
const steps: Step[] = [
  {
    labels: ["Send to Kitchen", "Send"],
    icon: "paper-plane",
    question: ["Send to Kitchen", "Are you sure you want to send this order to the kitchen now?"],
    isDue: isUnsent, // no kitchen screen would show it as started
    send: ({ UNIQUE_ID }) => sendTicket(UNIQUE_ID),
    mark: (ticket) => ({ ...ticket, DATE_SENT: officeTime() }),
  },
  { labels: ["Start Ticket", "Start"], icon: "play", ...inKitchen("Start Ticket", "DATE_STARTED", startLineItems) },
  {
    labels: ["Complete Ticket", "Complete"],
    icon: "hourglass-end",
    ...inKitchen("Complete Ticket", "DATE_COMPLETED", completeLineItems),
  },
  { labels: ["Mark on Way", "On Way"], icon: "play", ...onTheRoad("Mark delivery on way", "STARTED") },
  { labels: ["Mark Arrived", "Arrived"], icon: "plane-arrival", ...onTheRoad("Mark delivery as arrived", "ARRIVED") },
  {
    labels: ["Complete Delivery", "Delivered"],
    icon: "biking-mountain",
    ...onTheRoad("Mark delivery as delivered", "DELIVERED"),
  },
];
