import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { fetchOpenDrawers } from "@/backoffice/cash";
import { lookUpTicket } from "@/backoffice/lookUp";
import { Unconfirmed } from "@/backoffice/sendOnce";
import { isRefusal } from "@/backoffice/transport";
import type { CashDrawer } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import type { RefundDetails } from "@/store/actions/orders/refunds";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { showAlert } from "@/ui/dialogs/alerts";
import { Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { FormError } from "@/ui/fields/FormError";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import type { ShownTicket } from "../ticketView/shownTicket";
import { isPaidBy } from "../ticketView/ticketFacts";
import { DrawerField, usualDrawer } from "./DrawerField";
import { refundFailed, tellOutcome } from "./refundSteps";

interface State {
  drawers: CashDrawer[];
  drawer: number | null;
  notes: string | null;
  error: string | null;
}

/** Voids a ticket, and then gives back all that was paid on it. */
export class VoidModal extends Component<ShownTicket, State> {
  override state: State = { drawers: [], drawer: null, notes: null, error: null };
  private readonly modal = createRef<TabModal>();
  private readonly voiding = new Submission(this);
  private employeePin: string | null = null;

  /** Early, so that the field is there when the dialog opens. */
  override componentDidMount() {
    this.loadDrawers();
  }

  open = (employeePin: string | null = null) => {
    if (this.props.ticket.PAYMENT_INTENT.DATE_VOIDED) return;
    this.employeePin = employeePin;
    this.setState({ notes: null, error: null });
    this.modal.current?.open();
    this.props.refresh();
    this.loadDrawers();
  };

  private readonly close = () => this.modal.current?.close();

  private loadDrawers() {
    if (!isPaidBy(this.props.ticket, "CASH")) return;
    fetchOpenDrawers().then(
      (drawers) => this.setState(({ drawer }) => ({ drawers, drawer: drawer ?? usualDrawer(drawers)?.ID ?? null })),
      ignore,
    );
  }

  private readonly void = () => {
    const { ticket, actions, onChange } = this.props;
    const { drawers, drawer, notes } = this.state;
    const DRAWER = drawers.find(({ ID }) => ID === drawer)?.ID ?? null; // it may have been closed since
    const details = { EMPLOYEE_PIN: this.employeePin, DRAWER, NOTES: notes };
    this.setState({ error: null });
    this.voiding.run({
      send: async () => {
        const voided = await actions.voidTicket(ticket);
        // Another register may have given the money back since the dialog opened. Of a refund in doubt, the next one tells.
        const now = actions.isRefundOpen(ticket) ? null : await lookUpTicket(ticket.UNIQUE_ID).catch(() => null);
        const left = { ...voided, ...now };
        onChange(left);
        await this.refundAll(left, details).catch((failure) => showAlert(...refundFailed(this.props, failure, true)));
      },
      done: this.close,
      failed: (failure) => {
        if (isRefusal(failure)) this.props.refresh(); // another register may have voided it
        const error =
          failure instanceof Unconfirmed
            ? "The void may have gone through. Please try again."
            : "The ticket could not be voided. Please try again.";
        if (!this.modal.current?.isOpen()) return [`Void of Order #${ticket.TICKET_NUMBER}`, error];
        this.setState({ error });
      },
    });
  };

  private async refundAll(ticket: TicketRecord, details: RefundDetails): Promise<void> {
    const { PAYMENTS, AMOUNT_PAYED, AMOUNT_REFUNDED } = ticket.PAYMENT_INTENT;
    if (!PAYMENTS?.length || AMOUNT_REFUNDED === AMOUNT_PAYED) return;
    // What was added to a paid ticket holds no money yet.
    const lines = ticket.ITEMS.filter((line) => line.DATE_PAYED !== null && line.TOTAL > line.AMOUNT_REFUNDED);
    const wanted = { ITEMS: lines.map(({ ID }) => ID) };
    const outcome = await this.props.actions.refundTicket(ticket, wanted, details);
    this.props.onChange(outcome.ticket);
    await tellOutcome(outcome, wanted);
    if (outcome.isEarlier) await this.refundAll(outcome.ticket, details);
  }

  override render() {
    const { drawers, drawer, notes, error } = this.state;
    return (
      <TabModal
        ref={this.modal}
        height={drawers.length > 0 ? 450 : 350}
        tabs={[{ label: "Void Transaction", value: 0 }]}
      >
        <View style={styles.content}>
          {this.employeePin ? <UntilLock end={this.close} /> : null}
          <ModalText
            label="Notes"
            placeholder="Why is it voided? (optional)"
            value={notes}
            onChangeText={(notes) => this.setState({ notes })}
            containerStyle={styles.field}
          />
          {drawers.length > 0 && (
            <DrawerField
              label="Drawer to use for Cash Refunds"
              drawers={drawers}
              value={drawer}
              onChange={(drawer) => this.setState({ drawer })}
            />
          )}
          <View style={styles.end}>
            <FormError error={error} />
            <TaveButton remove loading={this.voiding.isBusy} onPress={this.void}>
              Void Ticket
            </TaveButton>
          </View>
        </View>
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  content: { flex: 1, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { marginTop: 0, marginBottom: SPACE.L },
  end: { marginTop: "auto", gap: SPACE.S },
});
