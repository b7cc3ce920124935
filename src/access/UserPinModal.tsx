import { createRef, PureComponent } from "react";
import { checkAdmin } from "@/backoffice/employees";
import { logConsole } from "@/backoffice/log";
import { isRefusal } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import { watchCashier } from "@/store/pinProtect";
import { PinPrompt } from "@/ui/dialogs/PinPrompt";

interface Props {
  label?: string;
  /** Only asks for the PIN: the caller passes it on itself. */
  ignoreValidation?: boolean;
  /** How the back office is asked. Its answer counts as granted when it is truthy. */
  check?: (pin: string, permissions: string[]) => Promise<unknown>;
  /** Gets that answer, which may name the employee who granted it. */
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
export class UserPinModal extends PureComponent<Props> {
  private readonly modal = createRef<PinPrompt>();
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
    this.modal.current!.open();
    return new Promise((resolve) => {
      this.settle = resolve;
    });
  };

  private readonly onSubmit = (pin: string) => {
    if (!pin || !this.wanted) return;
    if (!this.props.ignoreValidation) this.validate(pin, this.wanted);
    this.settle?.(pin);
    this.modal.current!.close();
  };

  private async validate(pin: string, { action, permissions, message }: Protected) {
    const { check = checkAdmin, onPinValidated, onPinFailed } = this.props;
    const isSameCashier = watchCashier();
    let answer: unknown;
    try {
      answer = await check(pin, permissions);
    } catch (failure) {
      logConsole("Error", failure);
      const reason = isRefusal(failure) ? "did not check the PIN" : "could not be reached";
      return systemAlert("PIN Not Checked", `The back office ${reason}. Please try again.`);
    }
    if (!isSameCashier()) return;
    if (answer) {
      action(pin);
      onPinValidated?.(answer);
    } else {
      systemAlert(message);
      onPinFailed?.();
    }
  }

  override render() {
    const { label, backdropPressToClose } = this.props;
    return (
      <PinPrompt ref={this.modal} title={label} backdropPressToClose={backdropPressToClose} onSubmit={this.onSubmit} />
    );
  }
}
