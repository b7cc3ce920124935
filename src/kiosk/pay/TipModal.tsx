/*
 * A dialog for typing a tip. Its owner opens it through a ref and receives the amount through
 * `onTip` once it is submitted. The typed text lives in this component's state, while error
 * messages are set and cleared on the field itself.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Cents } from "@/records/common";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { decimalToDollars } from "@/values/money";

/**
 * A single tab, which serves as the heading. Its value isn't used by the content below.
 */
const tabs = [{ label: "Custom Tip", value: 0 }];

/** Asks for a tip of the customer's own choosing. */
export class TipModal extends Component<{ onTip: (tip: Cents) => void }, { amount: string }> {
  /**
   * Kept as text, since a half-typed amount such as "4." would not survive as a number.
   */
  override state = { amount: "" };
  private readonly modal = createRef<TabModal>();
  private readonly field = createRef<ModalText>();

  /**
   * Empties the amount first, so that what was typed last time doesn't return. The focus comes
   * with a delay, and through the ref, because the field is part of the dialog that is only now
   * opening.
   */
  open = () => {
    this.setState({ amount: "" });
    this.modal.current?.open();
    focusSoon(this.field, 250);
  };

  private readonly submit = () => {
    const { amount } = this.state;
    // Only an empty text is refused here; "0" is a text like any other and goes through.
    if (!amount) return this.field.current?.setError("Amount is required");
    // Closes before the tip is handed on, since the owner may then ask a question of its own,
    // which shouldn't have to share the screen with this dialog.
    this.modal.current?.close();
    this.props.onTip(decimalToDollars(amount));
  };

  private readonly type = (amount: string) => {
    // The error goes with the first change, not with the next submit.
    this.field.current?.clearError();
    this.setState({ amount });
  };

  override render() {
    return (
      <TabModal ref={this.modal} height="auto" tabs={tabs}>
        {() => (
          <View style={styles.content}>
            <ModalText
              ref={this.field}
              large
              dollars
              label="Enter Amount"
              placeholder="$0.00"
              returnKeyType="done"
              containerStyle={styles.field}
              value={this.state.amount}
              onChangeText={this.type}
              onSubmitEditing={this.submit}
            />
            <TaveButton onPress={this.submit}>Submit</TaveButton>
          </View>
        )}
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  content: { gap: SPACE.XL, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { marginTop: 0 },
});
