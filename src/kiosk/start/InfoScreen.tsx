/*
 * Turns a typed phone number into a started order. checkPatron sorts the entry into nothing, an
 * exit code, an invalid number or one to look up; greet then picks the dialog that suits the
 * answer, and the dialogs lead on to startTicket, which begins the order and moves to the next
 * screen. The lookup and the way out of the kiosk share one Submission, so neither starts while
 * the other is running.
 */
import { Component, type ComponentRef, createRef } from "react";
import { Keyboard, StyleSheet, View } from "react-native";
import { KIOSK_EXIT_CODE } from "@/backoffice/constants";
import { lookUpPatron } from "@/backoffice/patrons";
import { isRefusal } from "@/backoffice/transport";
import CustomerModal from "@/customers/patrons/CustomerModal";
import type { Patron, PatronLookup } from "@/records/customers";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Submission } from "@/ui/dialogs/Submission";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { isValidPhone } from "@/values/phone";
import { INVALID_PHONE } from "../order";
import { column, Header, Illustration, LargeButton, Panel, Title } from "../parts";
import type { KioskProps } from "../stack";
import { NameOnlyModal } from "./NameOnlyModal";

const NO_PHONE = "Phone is required";
const NOT_LOOKED_UP = "We couldn't look up your number. Please try again.";
const NO_LINE = "We can’t take orders right now. Please order at the counter, or try again soon.";

/** Finds out whose order it is. Staff leave the kiosk here, with a code in the place of a phone number. */
class InfoScreen extends Component<KioskProps, { phone: string }> {
  override state = { phone: "" };
  private readonly field = createRef<ModalText>();
  private readonly customerModal = createRef<ComponentRef<typeof CustomerModal>>();
  private readonly confirmModal = createRef<ConfirmModal>();
  private readonly nameModal = createRef<NameOnlyModal>();
  private readonly sending = new Submission(this);
  /** The number that was looked up. The field may have changed while the answer was on its way. */
  private asked = "";
  /** The message under the field goes with the next key or try. Only that of a wrong number stays. */
  private isMessagePassing = false;

  override componentWillUnmount() {
    this.sending.abandon();
  }

  /**
   * The sign-up form, the confirmed greeting and the name dialog all end here. Once the push has
   * taken the focus away, a second call stops at the check and can't begin another order. The
   * patron is null when the order has just a name and a number.
   */
  readonly startTicket = (name: string, phone: string | null, patron: Patron | null) => {
    const { actions, navigation } = this.props;
    if (!navigation.isFocused()) return; // left, or the order has begun
    Keyboard.dismiss();
    actions.startKioskOrder(name, phone, patron);
    navigation.push("Kiosk");
  };

  readonly checkPatron = () => {
    const { actions } = this.props;
    const field = this.field.current;
    if (!field || this.sending.isBusy) return;
    // The raw value starts with the country's 1: typing 4155550901 gives "14155550901", and a
    // field with no digits of its own gives "1". The checks below count on that first digit.
    const PHONE = field.getRawValue();
    this.clearMessage();
    if (PHONE === "1") return this.showMessage(NO_PHONE);
    // The stand's own settings aren't there before its first load: without a connection, staff need it as a register.
    const exitPin = deviceSetting(getStore()!.getState().shop.deviceSettings, "KIOSK_PIN");
    // The code is compared without the leading 1. This has to come before the phone check, which
    // would turn away a code that is no valid number.
    if ([KIOSK_EXIT_CODE, exitPin].includes(PHONE.slice(1))) {
      return void this.sending.run({ send: actions.leaveKiosk, failed: ["Error", "The kiosk could not be left."] });
    }
    // Eleven is the leading 1 and ten digits, so "1415555" with its seven is stopped before a
    // request goes out. The error is set on the field directly, not through showMessage, so
    // isMessagePassing stays false and clearMessage leaves it alone.
    if (PHONE.length !== 11 || !isValidPhone(PHONE)) return field.setError(INVALID_PHONE);
    this.asked = PHONE;
    field.blur();
    this.sending.run({
      send: () => lookUpPatron({ PHONE }),
      done: this.greet,
      // A refusal asks the customer to try again. Any other failure sends them to the counter,
      // since orders may not get through either.
      failed: (failure) => this.showMessage(isRefusal(failure) ? NOT_LOOKED_UP : NO_LINE),
    });
  };

  /**
   * Returns undefined so that checkPatron can show a message and leave in one statement.
   */
  private showMessage(text: string): undefined {
    this.isMessagePassing = true;
    this.field.current?.setError(text);
  }

  private clearMessage() {
    if (this.isMessagePassing) this.field.current?.clearError();
    this.isMessagePassing = false;
  }

  /**
   * Runs with the lookup's answer. Null means that no patron has the number, and the sign-up form
   * opens; a patron without a real name is asked for one; a named patron is asked whether it is
   * them.
   */
  private readonly greet = async (found: PatronLookup | null) => {
    if (!this.props.navigation.isFocused()) return;
    if (!found) return this.customerModal.current?.open();
    const { ID, FULL_NAME, PHONE, PATRON } = found;
    // The ID goes along so that the name entered is saved to this patron.
    if (!FULL_NAME || FULL_NAME === "Unnamed Customer") return this.nameModal.current?.open(ID);
    // The customer may take their time or leave before answering, which is why startTicket checks
    // the focus again. If the dialog isn't there, the result is undefined and counts as a no.
    const isThem = await this.confirmModal.current?.open(`Hey ${FULL_NAME}, is that you?`);
    // The number that was asked for stands in when the record has none. After a no, the name
    // dialog opens without an ID, so the new name goes on the order and the patron who was found
    // keeps theirs.
    if (isThem) this.startTicket(FULL_NAME, PHONE ?? this.asked, PATRON ?? null);
    else this.nameModal.current?.open();
  };

  private readonly type = (phone: string) => {
    this.clearMessage();
    this.setState({ phone });
  };

  override render() {
    return (
      <Panel>
        <KeyboardScrollView scrollEnabled={false} contentContainerStyle={styles.page}>
          <Header back="Exit" onBack={() => this.props.navigation.popTo("Home")}>
            <Title>Welcome, please enter your info!</Title>
          </Header>
          <Illustration source={require("../../../assets/images/kiosk/info.png")} />
          <View style={styles.form}>
            <ModalText
              ref={this.field}
              phone
              label="We’ll text you when your order is ready"
              placeholder="Phone Number"
              autoCorrect={false}
              autoComplete="off"
              returnKeyType="done"
              value={this.state.phone}
              onChangeText={this.type}
              onSubmitEditing={this.checkPatron}
              large
            />
            <LargeButton loading={this.sending.isBusy} onPress={this.checkPatron}>
              Enter
            </LargeButton>
          </View>
        </KeyboardScrollView>
        <CustomerModal
          ref={this.customerModal}
          noSkip
          noCart
          fetchPhone={() => this.asked}
          closeModal={(patron) => this.startTicket(patron.FULL_NAME, patron.PHONE, patron)}
        />
        <ConfirmModal ref={this.confirmModal} icon="question-circle" />
        <NameOnlyModal ref={this.nameModal} onSubmit={(name, patron) => this.startTicket(name, this.asked, patron)} />
      </Panel>
    );
  }
}

const styles = StyleSheet.create({
  page: { flexGrow: 1 },
  form: { ...column(720), gap: SPACE.XL, paddingBottom: 48 },
});

export default setupReduxConnection(["kiosk"])(InfoScreen);
