import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { string } from "yup";
import { sendReceiptTo } from "@/backoffice/orders";
import type { TicketRecord } from "@/records/tickets";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { FormError } from "@/ui/fields/FormError";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { isValidPhone, toStoredPhone } from "@/values/phone";
import { describeFailure } from "./describeFailure";
import { explainReceiptFailure } from "./receiptFailure";

const TEXT = 0;
const tabs = [
  { label: "Text Receipt", value: TEXT },
  { label: "Email Receipt", value: 1 },
];

interface State {
  phone: string;
  email: string;
  error: string | null;
}

interface Props {
  ticket: Pick<TicketRecord, "UNIQUE_ID" | "PHONE" | "EMAIL">;
  /** The customer reads what went wrong, not somebody who could call support. */
  isForCustomer?: boolean;
}

/** Has the back office send a ticket's receipt, by text message or by e-mail. */
export class ReceiptModal extends Component<Props, State> {
  override state: State = { phone: "", email: "", error: null };
  private readonly modal = createRef<TabModal>();
  private readonly sending = new Submission(this);

  override componentWillUnmount() {
    this.sending.abandon();
  }

  open = () => {
    const { PHONE, EMAIL } = this.props.ticket;
    this.sending.abandon();
    this.setState({ phone: PHONE?.slice(1) ?? "", email: EMAIL ?? "", error: null });
    this.modal.current?.open();
  };

  private readonly submitEvent = () => {
    const { phone, email } = this.state;
    const isText = this.modal.current?.getTab() === TEXT;
    const PHONE = toStoredPhone(phone);
    const error = isText ? checkPhone(PHONE) : checkEmail(email);
    this.setState({ error });
    if (error) return;
    const to = isText ? { PHONE } : { EMAIL: email };
    this.sending.run({
      send: () => sendReceiptTo(this.props.ticket, to),
      done: () => this.modal.current?.close(),
      failed: (failure) =>
        this.props.isForCustomer
          ? void this.setState({ error: explainReceiptFailure(failure, to) })
          : ["Internal Error", `There is an internal error sending receipts${describeFailure(failure)}`],
    });
  };

  override render() {
    const { phone, email, error } = this.state;
    const field = { autoFocus: true, containerStyle: styles.field, onSubmitEditing: this.submitEvent };
    return (
      <TabModal ref={this.modal} height={370} tabs={tabs} onTabChange={() => this.setState({ error: null })}>
        {(tab) => (
          <View style={styles.content}>
            {tab === TEXT ? (
              <ModalText
                key="phone"
                {...field}
                phone
                label="Phone"
                placeholder="(206) 555-0123"
                value={phone}
                onChangeText={(phone) => this.setState({ phone })}
              />
            ) : (
              <ModalText
                key="email"
                {...field}
                label="Email"
                placeholder="name@example.com"
                keyboardType="email-address"
                autoCapitalize="none"
                autoCorrect={false}
                value={email}
                onChangeText={(email) => this.setState({ email })}
              />
            )}
            <FormError error={error} />
            <TaveButton loading={this.sending.isBusy} onPress={this.submitEvent} containerStyle={styles.button}>
              Send Receipt
            </TaveButton>
          </View>
        )}
      </TabModal>
    );
  }
}

function checkPhone(phone: string): string | null {
  if (phone === "1") return "Phone is required";
  return phone.length === 11 && isValidPhone(phone) ? null : "Please input a valid phone number.";
}

function checkEmail(email: string): string | null {
  if (!email) return "Email is required";
  return string().email().isValidSync(email) && email.includes(".") ? null : "Please enter a valid email";
}

const styles = StyleSheet.create({
  content: { flex: 1, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { marginTop: SPACE.S },
  button: { marginTop: "auto" },
});
