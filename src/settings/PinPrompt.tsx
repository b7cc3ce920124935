/*
 * Shows a modal with one PIN field and a submit button, and hands the typed text to its owner. The
 * owner opens and closes it through a ref, and the text lives in the state only between these
 * calls. Submitting neither checks the PIN nor closes the modal, so the owner has to call `close`
 * itself.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { PinField } from "@/ui/fields/PinField";
import { SPACE } from "@/ui/sizes";

interface Props {
  title: string;
  /** Of the field. */
  label?: string;
  placeholder: string;
  /**
   * Gets the text as typed, which can be empty.
   */
  onSubmit: (pin: string) => void;
  onClosed?: () => void;
}

/** Takes a PIN, and shows dots for it. Its owner judges it. */
export class PinPrompt extends Component<Props, { pin: string }> {
  private readonly modal = createRef<TabModal>();

  override state = { pin: "" };

  /**
   * The PIN is emptied on opening, so an earlier entry is gone however the modal was closed.
   */
  open() {
    this.setState({ pin: "" });
    this.modal.current?.open();
  }

  close() {
    this.modal.current?.close();
  }

  /**
   * Shared by the button and the keyboard's submit key, so both send the same state.
   */
  private readonly submit = () => this.props.onSubmit(this.state.pin);

  override render() {
    // The label falls back to the settings one only when it is undefined.
    const { title, label = "Settings Pin", placeholder, onClosed } = this.props;
    return (
      <TabModal ref={this.modal} tabs={[{ label: title, value: 0 }]} height={300} onClosed={onClosed}>
        <View style={styles.form}>
          <PinField
            takesFocus
            label={label}
            placeholder={placeholder}
            value={this.state.pin}
            onChangeText={(pin) => this.setState({ pin })}
            onSubmitEditing={this.submit}
            labelStyle={styles.label}
            textInputStyle={styles.box}
          />
          <TaveButton onPress={this.submit}>Submit</TaveButton>
        </View>
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  form: { gap: SPACE.L, paddingHorizontal: SPACE.XXL },
  label: { fontSize: 18 },
  box: { marginTop: SPACE.S },
});
