import { Component, createRef } from "react";
import type { Cents } from "@/records/common";
import { FormButtons } from "@/ui/buttons/FormButtons";
import { FormModal } from "@/ui/dialogs/FormModal";
import { Submission } from "@/ui/dialogs/Submission";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { decimalToDollars, toDollars } from "@/values/money";
import type { ShownTicket } from "../ticketView/shownTicket";
import { refundSteps } from "./refundSteps";

interface Props extends ShownTicket {
  employeePin?: string;
  /** Can't go back any more. */
  spent: Cents;
  /** For a ticket that cash was paid on. Fails when the question is given up. */
  chooseDrawer: () => Promise<number | undefined>;
  /** Comes after a refund. */
  onBack: () => void;
}

interface State {
  amount: string;
  notes: string;
}

/** Gives back an amount that the employee types. The back office says whether the ticket holds that much. */
export class CustomRefundModal extends Component<Props, State> {
  override state: State = { amount: "", notes: "" };
  private readonly sheet = createRef<FormModal>();
  private readonly field = createRef<ModalText>();
  private readonly refunding = new Submission(this);
  private isAsking = false;

  open = () => {
    if (!this.refunding.isBusy) this.setState({ amount: "", notes: "" });
    this.sheet.current?.open();
    focusSoon(this.field, 250);
  };

  private readonly refund = async () => {
    if (this.isAsking || this.refunding.isBusy) return;
    this.setAsking(true);
    const DRAWER = await this.props.chooseDrawer().catch(() => null);
    this.setAsking(false);
    if (DRAWER === null || !this.sheet.current?.isOpen()) return;
    const { amount, notes } = this.state;
    const details = { DRAWER, NOTES: notes, EMPLOYEE_PIN: this.props.employeePin };
    const steps = refundSteps(this.props, { AMOUNT: decimalToDollars(amount) }, details);
    this.refunding.run({ ...steps, done: this.props.onBack });
  };

  private setAsking(isAsking: boolean) {
    this.isAsking = isAsking;
    this.forceUpdate();
  }

  override render() {
    const { AMOUNT_PAYED, AMOUNT_REFUNDED } = this.props.ticket.PAYMENT_INTENT;
    const { amount, notes } = this.state;
    return (
      <FormModal ref={this.sheet} title="Refund Ticket">
        {() => (
          <>
            <ModalText
              ref={this.field}
              dollars
              label="Custom Refund Amount"
              description={`From $0.01 up to ${toDollars(AMOUNT_PAYED - AMOUNT_REFUNDED - this.props.spent, true)}`}
              placeholder="$1.25"
              value={amount}
              onChangeText={(amount) => this.setState({ amount })}
              onSubmitEditing={this.refund}
            />
            <ModalText
              label="Notes"
              placeholder="Why is it refunded? (optional)"
              value={notes}
              onChangeText={(notes) => this.setState({ notes })}
            />
            <FormButtons
              submitText="Refund"
              loading={this.isAsking || this.refunding.isBusy}
              onSubmit={this.refund}
              onCancel={() => this.sheet.current?.close()}
            />
          </>
        )}
      </FormModal>
    );
  }
}
