/*
 * Makes a house account or edits one, depending on whether `bill` was given. `valuesOf` turns a
 * record into the form's values and `fieldsOf` turns those into what is sent. On submit the phone
 * is checked first, then a `Submission` runs the sending and picks what to tell if it fails. An
 * edit reads the account again just before it is sent and lays the user's own changes over that,
 * so that changes from other devices survive.
 */
import { Component, createRef } from "react";
import { object, string } from "yup";
import { changeAccount, createAccount } from "@/backoffice/billing";
import { isRefusal } from "@/backoffice/transport";
import type { BillingAccount } from "@/records/customers";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { ModalText } from "@/ui/fields/ModalText";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";
import { CardTitle } from "@/ui/layout/CardTitle";
import { Reveal } from "@/ui/layout/Reveal";
import { SPACE } from "@/ui/sizes";
import { toStoredPhone } from "@/values/phone";

interface Props extends WithActions {
  /** Without one it makes a new account. */
  bill?: BillingAccount;
  /** Comes after a save. */
  onClose: () => void;
}

/**
 * The phone only has to be there at this point; `submit` checks its length. Email and notes may
 * stay empty, so they have no rule.
 */
const rules = object({
  name: string().trim().required("Name is required"),
  phone: string().required("Phone is required"),
  pin: string().required("Pin is required"),
});

/**
 * The phone loses its leading digit for the field: "14155550171" becomes "4155550171". The pin
 * becomes text even if the record has a number. The notes of an existing account are taken as they
 * are, null included.
 */
const valuesOf = (bill?: BillingAccount) => ({
  name: bill?.NAME ?? "",
  phone: bill?.PHONE?.slice(1) ?? "",
  email: bill?.EMAIL ?? "",
  pin: String(bill?.PIN ?? ""),
  notes: bill ? bill.NOTES : "",
});

/**
 * The way back from `valuesOf`, with the phone in its stored form again. New accounts and edits
 * both go through here, so they send the same fields.
 */
const fieldsOf = ({ name, phone, email, pin, notes }: ReturnType<typeof valuesOf>) => ({
  NAME: name,
  PHONE: toStoredPhone(phone),
  EMAIL: email,
  PIN: pin,
  NOTES: notes,
});

/** The form of a house account. */
class EditBillingCard extends Component<Props> {
  private readonly phone = createRef<ModalText>();
  private readonly saving = new Submission(this);
  /**
   * Read once, when the form is made. A newer `bill` in the props leaves the fields alone while
   * someone types.
   */
  private readonly values = valuesOf(this.props.bill);
  /**
   * Has to start from the same values as the form, since the user's changes are told by comparing
   * with them.
   */
  private readonly changes = new OwnChanges(this.values);

  override componentWillUnmount() {
    this.saving.abandon();
  }

  private readonly submit = (entered: ReturnType<typeof valuesOf>) => {
    const { bill, onClose, actions } = this.props;
    // A full number is 11 characters once stored, ten typed digits and the leading one. Anything
    // else marks the field and sends nothing.
    if (toStoredPhone(entered.phone).length !== 11) return this.phone.current?.setError("Please enter a valid phone");
    this.phone.current?.clearError();
    // Only a new account has its own text for a missing answer, because trying again could make a
    // second one. Repeating an edit writes the same fields to the same account.
    this.saving.run({
      send: async () => {
        // The sync is asked for after a failure too: without an answer, the account may exist all
        // the same.
        if (!bill) return createAccount(fieldsOf(entered)).finally(actions.updateBillingSync);
        // Waiting for this read comes first. If it fails, the edit isn't sent, as there would be
        // nothing current to lay the changes over.
        const now = await actions.loadBillingAccount(bill);
        // If the pin became "4022" elsewhere while only the name was edited here, the new name
        // goes out together with "4022".
        await changeAccount(bill, fieldsOf(this.changes.layOver(valuesOf(now), entered)));
        // Isn't waited for, so the form can close as soon as the change itself has been accepted.
        actions.refreshBillingAccount(bill);
      },
      done: onClose,
      // A refusal means that the server did answer, so the entries are worth a second look. Other
      // failures are put down to the connection.
      failed: (failure) => [
        "Account Not Saved",
        isRefusal(failure) ? "Please look it over: another account may have this pin." : NOT_REACHED,
      ],
      unanswered: bill
        ? undefined
        : ["No Answer", "The account may have been created. Please look for it in the list first."],
    });
  };

  override render() {
    const { bill } = this.props;
    return (
      <TaveForm values={this.values} schema={rules} onSubmit={this.submit}>
        {({ handleSubmit, options }) => {
          // Shared by the fields, which spread it first so that their own props can add to it.
          const field = { options, containerStyle: { marginTop: SPACE.L } };
          return (
            <>
              <CardTitle title={bill ? "Edit Billing Account" : "New Billing Account"} />
              {/* From the button below, the first field is out of sight. */}
              {options.submitCount > 0 && options.errors.name && <Reveal key={options.submitCount} />}
              <ModalText
                {...field}
                name="name"
                label="Name"
                placeholder="Seaside Printing Co."
                autoCapitalize="words"
              />
              <ModalText
                {...field}
                ref={this.phone}
                phone
                name="phone"
                onChangeText={() => this.phone.current?.clearError()}
                label="Contact Phone"
                placeholder="(415) 555-0123"
              />
              <ModalText
                {...field}
                name="email"
                label="Contact Email (optional)"
                placeholder="office@example.com"
                keyboardType="email-address"
                autoCapitalize="none"
              />
              <ModalText
                {...field}
                name="pin"
                label="Pin"
                placeholder="123456"
                keyboardType="number-pad"
                autoComplete="off"
              />
              <ModalText
                {...field}
                multiline
                name="notes"
                label="Notes (optional)"
                placeholder="Sam Rivera represents the account."
              />
              <TaveButton loading={this.saving.isBusy} onPress={handleSubmit} containerStyle={{ marginTop: SPACE.XL }}>
                {bill ? "Save Billing Account" : "Create Billing Account"}
              </TaveButton>
            </>
          );
        }}
      </TaveForm>
    );
  }
}

export default setupReduxConnection(() => ({}))(EditBillingCard);
