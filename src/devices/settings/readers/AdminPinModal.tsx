import { Component, createRef } from "react";
import { ADMIN_PIN } from "@/backoffice/constants";
import { systemAlert } from "@/platform/alert";
import { PinPrompt } from "@/ui/dialogs/PinPrompt";

/** Asks for the PIN of the service's own staff. */
export class AdminPinModal extends Component {
  private readonly prompt = createRef<PinPrompt>();
  private hasMatched = false;
  private settle = () => {};

  /** Resolves once the dialog has closed after the right PIN; fails when it closes without. */
  open = () =>
    new Promise<void>((resolve, reject) => {
      this.hasMatched = false;
      this.settle = () => (this.hasMatched ? resolve() : reject());
      this.prompt.current?.open();
    });

  submit = (pin: string) => {
    this.hasMatched = pin === ADMIN_PIN;
    if (this.hasMatched) this.prompt.current?.close();
    else systemAlert("Pin Invalid");
  };

  override render() {
    return (
      <PinPrompt
        ref={this.prompt}
        title="Tavero Admin Pin"
        label="Settings Pin"
        placeholder="Input Tavero Admin Pin Here"
        onSubmit={this.submit}
        onClosed={() => this.settle()}
      />
    );
  }
}
