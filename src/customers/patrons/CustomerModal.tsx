/*
 * Shows a form that signs up a customer under a phone number or e-mail address typed elsewhere,
 * with a name, without one, and with a birthday where the location asks for it. The parent calls
 * `open`, and the contact is read from it through fetchPhone, once on opening and again on each
 * attempt. Both buttons lead to createCustomer, which checks the entry and passes the request to a
 * Submission. On success the customer is attached to the sale where that applies, the dialog
 * closes, and the parent gets the customer.
 */
import { Component, createRef } from "react";
import { Image, StyleSheet, View } from "react-native";
import { signUpCustomer } from "@/backoffice/patrons";
import type { Patron } from "@/records/customers";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { FullModal } from "@/ui/dialogs/FullModal";
import { SheetColumn } from "@/ui/dialogs/SheetColumn";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { BirthDatePicker, type Birthday, NO_BIRTHDAY } from "./BirthDatePicker";
import { NO_CONTACT, readContact } from "./contact";

/**
 * The setting is compared as text: only "1" turns the birthday question on.
 */
const pick = ({ shop, register }: RootState) => ({
  asksBirthday: locationSetting(shop.settings, "ENABLE_CUSTOMER_BIRTHDAY_SIGNUP") === "1",
  sale: register.sale,
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** The phone number or e-mail address that nobody has yet. */
  fetchPhone: () => string | null;
  /** Gets the new customer, once the dialog has closed. */
  closeModal: (customer: Patron) => void;
  /** The sale stays as it is. */
  noCart?: boolean;
  /** A name has to be given. */
  noSkip?: boolean;
}

interface State extends Birthday {
  name: string;
  isSkipping: boolean;
}

/** Signs up a customer whom nobody knows yet, and gives them the sale. */
class CustomerModal extends Component<Props, State> {
  override state: State = { ...NO_BIRTHDAY, name: "", isSkipping: false };
  private readonly modal = createRef<FullModal>();
  private readonly field = createRef<ModalText>();
  private readonly creating = new Submission(this);
  /** Whose birthday the picker holds. */
  private contact: string | null = null;

  override componentWillUnmount() {
    this.creating.abandon();
  }

  /**
   * The name is emptied on each opening, but a birthday survives when the dialog is opened again
   * for the same contact. The comparison is between the raw texts and has to come before
   * this.contact is overwritten, or one customer's birthday would be sent for the next.
   */
  open = () => {
    const contact = this.props.fetchPhone();
    if (contact !== this.contact) this.setState(NO_BIRTHDAY);
    this.contact = contact;
    this.creating.abandon();
    this.setState({ name: "" });
    this.modal.current?.open();
    focusSoon(this.field, 250);
  };

  /**
   * The contact is checked before the name, so a missing contact is the error shown when both are
   * absent. `sale` is taken from the props here, at the press, to be compared with the current one
   * when the answer comes.
   */
  private createCustomer(name: string, isSkipping: boolean) {
    const { fetchPhone, closeModal, noCart, asksBirthday, sale, actions } = this.props;
    const contact = readContact(fetchPhone());
    if (!contact) return this.field.current?.setError(NO_CONTACT);
    if (!name && !isSkipping) return this.field.current?.setError("Name is required");
    // isSkipping decides which of the two buttons shows the spinner. While a request is out it
    // must not change, or a press on the other button would move the spinner there.
    if (!this.creating.isBusy) this.setState({ isSkipping });
    this.creating.run({
      // A birthday entered earlier is left out if the location doesn't ask for one at the moment
      // of sending.
      send: () => signUpCustomer(name, contact, asksBirthday ? this.state.birthDateUTC : null),
      done: (customer) => {
        if (noCart && !this.modal.current?.isOpen()) return; // given up: another number may have been typed since
        // this.props.sale is read when the answer arrives, `sale` was read at the press. If the
        // register has gone on to another sale meanwhile, the customer is not attached to that
        // one, yet the dialog still closes and the parent is told.
        if (!noCart && this.props.sale === sale) actions.attachNewCustomer(customer.ACCOUNT_ID, name, contact);
        this.modal.current?.close();
        closeModal(customer);
      },
      failed: ["Customer Not Created", NOT_REACHED],
    });
  }

  /**
   * A name of spaces only becomes "" here and ends in "Name is required"; only the skip button may
   * send an empty name.
   */
  private readonly submit = () => this.createCustomer(this.state.name.trim(), false);

  override render() {
    return (
      <FullModal ref={this.modal} title="Woohoo! New Customer!" hideButton>
        {() => this.renderForm()}
      </FullModal>
    );
  }

  /**
   * Flipping the birthday switch in either direction sets the date back to null. createCustomer
   * sends birthDateUTC without looking at addBirthDate, so a date left behind by a switch turned
   * off would otherwise be sent.
   */
  private renderForm() {
    const { name, isSkipping, birthDateUTC, addBirthDate } = this.state;
    const { isBusy } = this.creating;
    return (
      <KeyboardScrollView>
        <SheetColumn pb={SPACE.XXL}>
          <Image source={require("../../../assets/images/customers/customer.png")} aria-hidden style={styles.picture} />
          <ModalText
            ref={this.field}
            label="Customer Name"
            placeholder="Enter full name"
            autoCapitalize="words"
            autoCorrect={false}
            value={name}
            onChangeText={(text) => {
              this.field.current?.clearError();
              this.setState({ name: text });
            }}
            onSubmitEditing={this.submit}
          />
          {this.props.asksBirthday && (
            <BirthDatePicker
              birthDateUTC={birthDateUTC}
              addBirthDate={addBirthDate}
              onBirthDateChange={(date) => this.setState({ birthDateUTC: date })}
              onAddBirthDateChange={(isOn) => this.setState({ ...NO_BIRTHDAY, addBirthDate: isOn })}
            />
          )}
          <View style={styles.buttons}>
            <TaveButton flex loading={isBusy && !isSkipping} onPress={this.submit}>
              Add Order Name
            </TaveButton>
            {!this.props.noSkip && (
              <TaveButton flex alt loading={isBusy && isSkipping} onPress={() => this.createCustomer("", true)}>
                Skip Naming
              </TaveButton>
            )}
          </View>
        </SheetColumn>
      </KeyboardScrollView>
    );
  }
}

const styles = StyleSheet.create({
  picture: { alignSelf: "center", width: 300, height: 200 },
  buttons: { flexDirection: "row", gap: SPACE.L, marginTop: SPACE.XXL },
});

export default setupReduxConnection(pick)(CustomerModal);
