import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "../buttons/TaveButton";
import { PinField } from "../fields/PinField";
import { SPACE } from "../sizes";
import { TabModal } from "./TabModal";

interface Props {
  title?: string;
  /** Of the field, as are the next two. */
  label?: string;
  description?: string;
  placeholder?: string;
  backdropPressToClose?: boolean;
  onSubmit: (pin: string) => void;
  onClosed?: () => void;
}

/** Takes a PIN, an employee's unless it is told otherwise, and shows dots for it. Its owner judges it, and closes it. */
export class PinPrompt extends Component<Props, { pin: string }> {
  private readonly modal = createRef<TabModal>();
  override state = { pin: "" };

  open() {
    this.setState({ pin: "" });
    this.modal.current?.open();
  }

  close() {
    this.modal.current?.close();
  }

  private readonly submit = () => this.props.onSubmit(this.state.pin);

  override render() {
    const { title = "Enter Employee Pin", label = "Enter employee pin", placeholder = "Ex. 12345" } = this.props;
    const { description, backdropPressToClose, onClosed } = this.props;
    return (
      <TabModal
        ref={this.modal}
        tabs={[{ label: title, value: 0 }]}
        height="auto"
        backdropPressToClose={backdropPressToClose}
        onClosed={onClosed}
      >
        <View style={styles.form}>
          <PinField
            takesFocus
            label={label}
            description={description}
            placeholder={placeholder}
            value={this.state.pin}
            onChangeText={(pin) => this.setState({ pin })}
            blurOnSubmit={false}
            onSubmitEditing={this.submit}
          />
          <TaveButton onPress={this.submit}>Submit</TaveButton>
        </View>
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({ form: { gap: SPACE.L, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL } });
