import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { Unconfirmed } from "@/backoffice/sendOnce";
import { isRefusal, refusalCode } from "@/backoffice/transport";
import type { Payment } from "@/records/tickets";
import { confirmTip } from "@/store/actions/checkout/tips/confirmTip";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { FormError } from "@/ui/fields/FormError";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { decimalToDollars, toDollars } from "@/values/money";
import type { ShownTicket } from "../ticketView/shownTicket";

interface State {
  payment: Payment | null;
  tip: string;
  error: string | null;
}

/** Adds the tip that the customer wrote down to a payment that is only held, and takes both. */
export class CaptureModal extends Component<ShownTicket, State> {
  override state: State = { payment: null, tip: "", error: null };
  private readonly modal = createRef<TabModal>();
  private readonly field = createRef<ModalText>();
  private readonly capturing = new Submission(this);

  open = (payment: Payment) => {
    if (payment.ID !== this.state.payment?.ID) this.capturing.abandon();
    if (!this.capturing.isBusy) this.setState({ payment, tip: "", error: null });
    this.modal.current?.open();
    focusSoon(this.field, 250);
  };

  private readonly capture = async () => {
    const { ticket, actions, onChange } = this.props;
    const { payment, tip } = this.state;
    this.setState({ error: tip ? null : "Tip is required" });
    if (!payment || !tip || !(await confirmTip(decimalToDollars(tip), payment.AMOUNT))) return;
    this.capturing.run({
      send: async () => onChange(await actions.capturePayment(ticket, payment, decimalToDollars(tip))),
      done: () => this.modal.current?.close(),
      failed: (failure) => this.explain(failure, payment),
    });
  };

  private explain(failure: unknown, payment: Payment): Message | undefined {
    const order = `order #${this.props.ticket.TICKET_NUMBER}`;
    if (failure instanceof Unconfirmed) {
      return [
        "Capture Not Confirmed",
        `The capture of ${order} may have gone through. Please try again: the ticket is checked first, so that nothing is charged twice.`,
      ];
    }
    const isGiftCard = payment.TYPE === "GIFT_CARD" || payment.TYPE === "E_GIFT_CARD";
    if (isGiftCard && refusalCode(failure) === "INSUFFICIENT_FUNDS") return void this.tellBalance(payment);
    this.props.refresh();
    if (!isRefusal(failure))
      return ["Payment Not Captured", `The back office did not answer. Please capture ${order} again.`];
    return ["Internal Error", `There is an internal capturing ticket ${JSON.stringify(failure)}`];
  }

  private async tellBalance(payment: Payment) {
    const balance = await this.props.actions.fetchPayingCardBalance(payment).then(
      (cents) => ` of ${toDollars(cents, true)}`,
      () => ", which could not be looked up",
    );
    this.setState({ error: `The entered tip amount exceeds the gift card's balance${balance}.` });
  }

  override render() {
    const { tip, error } = this.state;
    return (
      <TabModal ref={this.modal} height={error ? 360 : 316} tabs={[{ label: "Capture Ticket", value: 0 }]}>
        <View style={styles.content}>
          <ModalText
            ref={this.field}
            dollars
            label="Tip Amount"
            placeholder="25.00"
            value={tip}
            onChangeText={(tip) => this.setState({ tip })}
            onSubmitEditing={this.capture}
            containerStyle={styles.field}
          />
          <FormError error={error} />
          <TaveButton loading={this.capturing.isBusy} onPress={this.capture} containerStyle={styles.button}>
            Capture Payment
          </TaveButton>
        </View>
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  content: { flex: 1, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { marginTop: 0 },
  button: { marginTop: "auto" },
});
