/*
 * Lets the customer edit the phone and name of the order in a dialog with two tabs. Opening copies
 * both from the store into local state, typing changes that copy, and confirming checks it before
 * anything is written back. A refusal turns to the tab at fault and shows its message there.
 * Whichever tab is open, confirming checks and saves both values.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Connected } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { FormError } from "@/ui/fields/FormError";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { isValidPhone, toStoredPhone } from "@/values/phone";
import { INVALID_PHONE, NO_NAME } from "../order";

const PHONE = 0;
const NAME = 1;
const tabs = [
  { label: "Phone Number", value: PHONE },
  { label: "Name", value: NAME },
];

interface State {
  name: string;
  phone: string;
  /**
   * Bound to its tab, so the message is hidden while the other tab is open.
   */
  error: { tab: number; text: string } | null;
}

/** Corrects whose order it is. The patron is forgotten, and so is their reward. */
export class InfoModal extends Component<Connected<"kiosk">, State> {
  override state: State = { name: "", phone: "", error: null };
  private readonly modal = createRef<TabModal>();
  private readonly field = createRef<ModalText>();

  open = () => {
    const { name, phone } = this.props.kiosk;
    // Starting from the store drops edits left from an earlier opening. The field shows the phone
    // without its first digit: "12065550004" becomes "2065550004".
    this.setState({ name: name ?? "", phone: phone?.slice(1) ?? "", error: null });
    this.modal.current?.open();
  };

  readonly savePatron = () => {
    const { name } = this.state;
    const phone = toStoredPhone(this.state.phone);
    // The phone is checked first, so when both values are wrong the customer is sent to that tab.
    // The stored form has to have 11 digits, the leading one included.
    if (phone.length !== 11 || !isValidPhone(phone)) return this.refuse(PHONE, INVALID_PHONE);
    if (!name.trim()) return this.refuse(NAME, NO_NAME);
    this.props.actions.updateKiosk({ name, phone, patron: null });
    this.props.actions.resetKioskCartLoyaltyRule();
    this.modal.current?.close();
  };

  private refuse(tab: number, text: string) {
    this.modal.current?.setTab(tab);
    this.setState({ error: { tab, text } });
  }

  /**
   * The new tab's field has to be mounted before it can take the focus. If the dialog is gone by
   * then, the ref is empty and nothing happens.
   */
  private readonly focusSoon = () => void setTimeout(() => this.field.current?.focus(), 100);

  override render() {
    return (
      <TabModal ref={this.modal} height="auto" tabs={tabs} onTabChange={this.focusSoon}>
        {(tab) => (
          <View style={styles.content}>
            {this.renderField(tab)}
            <FormError error={this.state.error?.tab === tab ? this.state.error.text : null} />
            <TaveButton onPress={this.savePatron} containerStyle={styles.button}>
              Confirm
            </TaveButton>
          </View>
        )}
      </TabModal>
    );
  }

  private renderField(tab: number) {
    // One ref serves both fields because one of them is mounted at a time. Their different keys
    // make React replace the field on a change of tab rather than reuse it.
    const shared = {
      ref: this.field,
      large: true,
      autoCorrect: false,
      autoComplete: "off",
      containerStyle: styles.field,
      onSubmitEditing: this.savePatron,
    } as const;
    return tab === PHONE ? (
      <ModalText
        key="phone"
        {...shared}
        phone
        label="Edit the phone number for the order"
        placeholder="(999) 999 9999"
        value={this.state.phone}
        onChangeText={(phone) => this.setState({ phone })}
      />
    ) : (
      <ModalText
        key="name"
        {...shared}
        label="Edit the name for the order"
        placeholder="Alex, Table 23"
        autoCapitalize="words"
        value={this.state.name}
        onChangeText={(name) => this.setState({ name })}
      />
    );
  }
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { marginTop: 0 },
  button: { marginTop: SPACE.XL },
});
