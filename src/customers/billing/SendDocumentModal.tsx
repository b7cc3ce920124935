/*
 * Sends a house account's invoice, or the receipt of one payment, to a phone number or an e-mail
 * address that the user confirms in a dialog with two tabs. The two modals at the end fix the kind
 * of document and supply the request as `send`. The class between draws the form, turns the active
 * tab's fields into a recipient and hands the request to a `Submission`, with callbacks for
 * success, failure and no answer. A parent opens the dialog through its ref.
 */
import { Component, createRef, type Ref, useRef } from "react";
import { View } from "react-native";
import { object, string } from "yup";
import { sendInvoice, sendPaymentReceipt } from "@/backoffice/billing";
import type { Contact } from "@/backoffice/patrons";
import type { Doubt } from "@/backoffice/sendOnce";
import { describeFailure } from "@/orders/ticketView/describeFailure";
import { systemAlert } from "@/platform/alert";
import type { BillingAccount, BillingPayment } from "@/records/customers";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { ModalText } from "@/ui/fields/ModalText";
import { TaveForm } from "@/ui/fields/TaveForm";
import { SPACE } from "@/ui/sizes";
import { toStoredPhone } from "@/values/phone";

interface Props {
  /** An invoice can also go to others in copy. */
  document: "Invoice" | "Receipt";
  /** Whose phone and e-mail address are offered. */
  bill: BillingAccount;
  /**
   * Gets either `PHONE` or `EMAIL`, never both. `CC` comes only with an invoice's `EMAIL`, and is
   * null where that field was left empty.
   */
  send: (to: Contact & { CC?: string[] | null }) => Promise<unknown>;
}

/**
 * One set of values serves both tabs, so `submit` has to choose by the tab which of them count.
 */
interface Values {
  phone: string;
  email: string;
  cc: string;
}

/**
 * The `value` of the first tab, and also the place of its schema in `RULES`.
 */
const TEXT = 0;
/**
 * One schema for each tab, in the order of the tabs. Each requires only its own field, so a
 * missing e-mail address doesn't hold up a text message.
 */
const RULES = [
  object({ phone: string().required("Phone is required") }),
  object({ email: string().required("Email is required").email("Please enter a valid email") }),
];
/**
 * A capital or a "corrected" word would spoil an address. `as const` keeps the literal types,
 * where a plain object would widen them to `string`.
 */
const ADDRESS = { keyboardType: "email-address", autoCapitalize: "none", autoCorrect: false } as const;

/** Asks where a house account's invoice or a payment's receipt goes: by text message or by e-mail. */
export class SendDocumentModal extends Component<Props> {
  private readonly modal = createRef<TabModal>();
  private readonly sending = new Submission(this);

  open = () => {
    this.sending.abandon();
    this.modal.current?.open();
  };

  private readonly submit = ({ phone, email, cc }: Values) => {
    const { document, send } = this.props;
    const isInvoice = document === "Invoice";
    // For a receipt this is `false`, which spreads to nothing, so no `CC` key is sent at all. For
    // an invoice, "a,b" becomes ["a", "b"]; an empty field becomes null, because splitting it
    // would give a list with one empty entry.
    const copies = isInvoice && { CC: cc ? cc.split(",") : null };
    // The tab is read from the dialog at the moment of submitting. What was typed under the other
    // tab stays behind.
    const to = this.modal.current?.getTab() === TEXT ? { PHONE: toStoredPhone(phone) } : { EMAIL: email, ...copies };
    this.sending.run({
      send: () => send(to),
      done: () => this.modal.current?.close(),
      failed: (failure) =>
        void systemAlert("Internal Error", `There is an internal error sending receipts${describeFailure(failure)}`),
      // Whether a receipt has gone out, nobody can look up.
      unanswered: isInvoice
        ? ["Invoice Not Sent", NOT_REACHED]
        : ["No Answer", "The receipt may have been sent. Please ask whether it has arrived before you send it again."],
    });
  };

  override render() {
    const { document, bill } = this.props;
    const hasCopies = document === "Invoice";
    // For an invoice: "Text Invoice" with value 0 and "Email Invoice" with value 1. The same value
    // comes back as `tab` below and picks the schema.
    const tabs = ["Text", "Email"].map((way, value) => ({ label: `${way} ${document}`, value }));
    // The phone is offered without its first character, and goes through `toStoredPhone` again
    // before it is sent. An account without a phone or an address gives empty strings, which the
    // schemas then refuse as missing.
    const values = { phone: bill.PHONE?.slice(1) ?? "", email: bill.EMAIL ?? "", cc: "" };
    return (
      <TabModal ref={this.modal} tabs={tabs} height={hasCopies ? 480 : 360}>
        {(tab) => (
          <TaveForm
            flex
            justify="between"
            px={SPACE.XL}
            pb={SPACE.XL}
            values={values}
            schema={RULES[tab]}
            onSubmit={this.submit}
          >
            {({ handleSubmit, options }) => {
              // Common to the fields of both tabs, so that submitting from the keyboard takes the
              // same path as the button.
              const field = {
                options,
                clearTextOnFocus: true,
                selectTextOnFocus: true, // where nothing clears it, what is typed takes its place
                onSubmitEditing: handleSubmit,
                containerStyle: { marginTop: SPACE.M },
              };
              return (
                <>
                  {tab === TEXT ? (
                    <ModalText {...field} phone name="phone" label="Phone" placeholder="(415) 555-0123" />
                  ) : (
                    <View>
                      <ModalText {...field} {...ADDRESS} name="email" label="Email" placeholder="office@example.com" />
                      {hasCopies && <ModalText {...field} {...ADDRESS} name="cc" label="CC" placeholder="Optional" />}
                    </View>
                  )}
                  <TaveButton loading={this.sending.isBusy} onPress={handleSubmit}>{`Send ${document}`}</TaveButton>
                </>
              );
            }}
          </TaveForm>
        )}
      </TabModal>
    );
  }
}

interface KindProps extends Pick<Props, "bill"> {
  /**
   * Travels on with the other props through both wrappers below, and so ends at the class whose
   * `open` the parent calls.
   */
  ref: Ref<SendDocumentModal>;
}

export const BillingInvoiceModal = ({ onSent, ...props }: KindProps & { onSent: () => void }) => {
  // Kept for as long as the modal is mounted. It is a ref and not state, since a change in it has
  // nothing to redraw.
  const doubts = useRef<Record<string, Doubt>>({}).current;
  const send: Props["send"] = (to) => {
    // The key holds the account and the whole recipient: the same invoice to the same address
    // meets the same `Doubt` again, while another phone, address or copy list starts with an empty
    // one.
    const sent = JSON.stringify([props.bill.ID, to]);
    doubts[sent] ??= {};
    // `onSent` runs only once the request has succeeded. A rejection passes it by and reaches the
    // `Submission`.
    return sendInvoice(props.bill, to, doubts[sent]).then(onSent);
  };
  return <SendDocumentModal {...props} document="Invoice" send={send} />;
};

/**
 * No `Doubt` goes along with a receipt; when no answer comes, the user is told to ask the
 * recipient instead.
 */
export const BillPaymentReceiptModal = ({ payment, ...props }: KindProps & { payment: BillingPayment }) => (
  <SendDocumentModal {...props} document="Receipt" send={(to) => sendPaymentReceipt(payment, to)} />
);
