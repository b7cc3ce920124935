import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "../buttons/TaveButton";
import type { ModalText } from "../fields/ModalText";
import { PinField } from "../fields/PinField";
import { SPACE } from "../sizes";
import { TabModal } from "./TabModal";
import { UntilLock } from "./UntilLock";

interface Props {
  title?: string;
  /** Of the field, as are the next two. */
  label?: string;
  description?: string;
  placeholder?: string;
  backdropPressToClose?: boolean;
  /** The PIN is being checked. */
  isBusy?: boolean;
  onSubmit: (pin: string) => void;
  onClosed?: () => void;
}

/**
 * Takes a PIN, an employee's unless it is told otherwise, and shows dots for it. Its owner judges it, and closes it; so
 * does the lock, since whoever comes next wasn't asked.
 */
export class PinPrompt extends Component<Props, { pin: string }> {
  private readonly modal = createRef<TabModal>();
  private readonly field = createRef<ModalText>();
  override state = { pin: "" };

  open() {
    this.setState({ pin: "" });
    this.modal.current?.open();
  }

  readonly close = () => this.modal.current?.close();

  /** Says under the field what is wrong with the PIN, until it is changed. */
  setError(problem: string) {
    this.field.current?.setError(problem);
  }

  private readonly type = (pin: string) => {
    this.setState({ pin });
    this.field.current?.clearError();
  };

  private readonly submit = () => this.props.onSubmit(this.state.pin);

  override render() {
    const { title = "Enter Employee Pin", label = "Enter employee pin", placeholder = "Ex. 12345" } = this.props;
    const { description, backdropPressToClose, isBusy, onClosed } = this.props;
    return (
      <TabModal
        ref={this.modal}
        tabs={[{ label: title, value: 0 }]}
        height="auto"
        backdropPressToClose={backdropPressToClose}
        onClosed={onClosed}
      >
        <View style={styles.form}>
          <UntilLock end={this.close} />
          <PinField
            ref={this.field}
            takesFocus
            label={label}
            description={description}
            placeholder={placeholder}
            value={this.state.pin}
            onChangeText={this.type}
            blurOnSubmit={false}
            onSubmitEditing={this.submit}
          />
          <TaveButton loading={isBusy} onPress={this.submit}>
            Submit
          </TaveButton>
        </View>
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({ form: { gap: SPACE.L, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL } });
