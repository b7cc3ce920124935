import { createRef, PureComponent } from "react";
import { StyleSheet, View } from "react-native";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { PinField } from "@/ui/fields/PinField";

interface Props {
  label?: string;
  /** Only asks for the PIN: the caller passes it on itself. */
  ignoreValidation?: boolean;
  /** Gets the back office's answer, which may name the employee who granted it. */
  onPinValidated?: (answer: unknown) => void;
  onPinFailed?: () => void;
  backdropPressToClose?: boolean;
}

interface Protected {
  action: (pin: string) => void;
  permissions: string[];
  /** What a refusal says. */
  message: string;
}

/** Asks for an employee's PIN before a protected action, which runs only when the back office grants it. */
export class UserPinModal extends PureComponent<Props, { pin: string }> {
  override state = { pin: "" };
  private readonly modal = createRef<TabModal>();
  private settle?: (pin: string) => void;
  private wanted?: Protected;

  /**
   * Resolves with the PIN once it is typed, whether it will be accepted or not: protected work belongs in the action.
   * Closed without a PIN, it never settles.
   */
  open = (
    action: Protected["action"],
    permissions: string[],
    message = "You do not have permission to do that.",
  ): Promise<string> => {
    this.wanted = { action, permissions, message };
    this.setState({ pin: "" });
    this.modal.current!.open();
    return new Promise((resolve) => {
      this.settle = resolve;
    });
  };

  private readonly onSubmit = () => {
    const { pin } = this.state;
    if (!pin || !this.wanted) return;
    if (!this.props.ignoreValidation) this.validate(pin, this.wanted);
    this.settle?.(pin);
    this.modal.current!.close();
  };

  private async validate(pin: string, { action, permissions, message }: Protected) {
    const { onPinValidated, onPinFailed } = this.props;
    const path = onPinValidated ? "permissions/employee/" : "permissions/employee/checkadmin";
    let answer: unknown;
    try {
      answer = await request(path, "POST", { PIN: pin, PERMISSIONS: permissions });
    } catch (failure) {
      logConsole("Error", failure);
      const reason = isRefusal(failure) ? "did not check the PIN" : "could not be reached";
      return systemAlert("PIN Not Checked", `The back office ${reason}. Please try again.`);
    }
    if (answer) {
      action(pin);
      onPinValidated?.(answer);
    } else {
      systemAlert(message);
      onPinFailed?.();
    }
  }

  override render() {
    const { label = "Enter Employee Pin", backdropPressToClose } = this.props;
    return (
      <TabModal ref={this.modal} height={300} tabs={[{ label, value: 0 }]} backdropPressToClose={backdropPressToClose}>
        <View style={styles.content}>
          <PinField
            takesFocus
            label="Enter employee pin"
            placeholder="Ex. 12345"
            value={this.state.pin}
            onChangeText={(pin: string) => this.setState({ pin })}
            blurOnSubmit={false}
            onSubmitEditing={this.onSubmit}
          />
          <TaveButton onPress={this.onSubmit}>Submit</TaveButton>
        </View>
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({ content: { paddingHorizontal: 24, gap: 16 } });
