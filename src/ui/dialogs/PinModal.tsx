import { Component, createRef } from "react";
import { View } from "react-native";
import { object, string } from "yup";
import { TaveButton } from "../buttons/TaveButton";
import type { ModalText } from "../fields/ModalText";
import { PinField } from "../fields/PinField";
import { TaveForm } from "../fields/TaveForm";
import { SPACE } from "../sizes";
import { TabModal } from "./TabModal";

interface Props {
  /** Checks the PIN, then closes the dialog or says what is wrong. Without it every PIN will do. */
  onSubmit?: (pin: string, close: () => void, setError: (message: string) => void) => void | Promise<void>;
  label?: string;
}

const DEFAULT_NAME = "Employee Pin";
const rules = object({ pin: string().required("Pin is required") });

/** Asks for an employee's PIN. */
export class PinModal extends Component<Props, { name: string; isChecking: boolean }> {
  private readonly dialog = createRef<TabModal>();
  private readonly field = createRef<ModalText>();
  private resolve = (_pin: string) => {};

  override state = { name: DEFAULT_NAME, isChecking: false };

  /** Resolves with the first PIN submitted, right or wrong; never when there is none. */
  open = (name = DEFAULT_NAME) => {
    this.setState({ name });
    this.dialog.current?.open();
    return new Promise<string>((resolve) => {
      this.resolve = resolve;
    });
  };

  close = () => this.dialog.current?.close();

  /** Whether somebody still waits for the owner's check: not once the dialog was left. */
  get isChecking(): boolean {
    return this.state.isChecking;
  }

  private readonly stopWaiting = () => this.setState({ isChecking: false });

  private readonly submit = async ({ pin }: { pin: string }) => {
    const { onSubmit } = this.props;
    if (this.isChecking) return;
    this.resolve(pin);
    this.field.current?.clearError();
    if (!onSubmit) return this.close();
    this.setState({ isChecking: true });
    await onSubmit(pin, this.close, (message) => this.field.current?.setError(message));
    this.stopWaiting();
  };

  override render() {
    const { label = "Enter Employee Pin" } = this.props;
    return (
      <TabModal
        ref={this.dialog}
        height="auto"
        tabs={[{ label: this.state.name, value: 0 }]}
        onClosed={this.stopWaiting}
      >
        <TaveForm values={{ pin: "" }} schema={rules} onSubmit={this.submit} px={SPACE.XL} pb={SPACE.XL}>
          {({ handleSubmit, options }) => (
            <>
              <PinField
                takesFocus
                ref={this.field}
                containerStyle={{ marginTop: SPACE.XL }}
                label={label}
                name="pin"
                options={options}
                onChangeText={() => this.field.current?.clearError()}
                onSubmitEditing={handleSubmit}
              />
              <View style={{ marginTop: SPACE.XL }}>
                <TaveButton loading={this.isChecking} onPress={handleSubmit}>
                  Submit
                </TaveButton>
              </View>
            </>
          )}
        </TaveForm>
      </TabModal>
    );
  }
}
