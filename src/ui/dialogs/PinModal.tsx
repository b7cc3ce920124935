import { Component, createRef } from "react";
import { View } from "react-native";
import { object, string } from "yup";
import { TaveButton } from "../buttons/TaveButton";
import type { ModalText } from "../fields/ModalText";
import { PinField } from "../fields/PinField";
import { TaveForm } from "../fields/TaveForm";
import { SPACE } from "../sizes";
import { Submission } from "./Submission";
import { TabModal } from "./TabModal";
import { UntilLock } from "./UntilLock";

interface Props {
  /** Says what is wrong with the PIN; null: nothing. Without it every PIN will do. */
  check?: (pin: string) => Promise<string | null>;
  /** Not for an answer that comes once the dialog was left: whoever stands here by then didn't give that PIN. */
  onAccepted?: () => void;
  label?: string;
}

const DEFAULT_NAME = "Employee Pin";
const rules = object({ pin: string().required("Pin is required") });

/** Asks for an employee's PIN. */
export class PinModal extends Component<Props, { name: string }> {
  private readonly dialog = createRef<TabModal>();
  private readonly field = createRef<ModalText>();
  private readonly checking = new Submission(this);
  private resolve = (_pin: string) => {};

  override state = { name: DEFAULT_NAME };

  /** Resolves with the first PIN submitted, right or wrong; never when there is none. */
  open = (name = DEFAULT_NAME) => {
    this.checking.abandon();
    this.setState({ name });
    this.dialog.current?.open();
    return new Promise<string>((resolve) => {
      this.resolve = resolve;
    });
  };

  close = () => this.dialog.current?.close();

  private readonly submit = ({ pin }: { pin: string }) => {
    const { check } = this.props;
    if (this.checking.isBusy) return;
    this.resolve(pin);
    this.field.current?.clearError();
    if (!check) return this.close();
    this.checking.run({
      send: () => check(pin),
      done: (problem) => {
        if (problem) return this.field.current?.setError(problem);
        this.close();
        this.props.onAccepted?.();
      },
      failed: () => void this.field.current?.setError("The pin could not be checked. Please try again."),
    });
  };

  override render() {
    const { label = "Enter Employee Pin" } = this.props;
    return (
      <TabModal
        ref={this.dialog}
        height="auto"
        tabs={[{ label: this.state.name, value: 0 }]}
        onClosed={() => this.checking.abandon()}
      >
        <TaveForm values={{ pin: "" }} schema={rules} onSubmit={this.submit} px={SPACE.XL} pb={SPACE.XL}>
          {({ handleSubmit, options }) => (
            <>
              <UntilLock end={this.close} />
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
                <TaveButton loading={this.checking.isBusy} onPress={handleSubmit}>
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
