import { Component, createRef } from "react";
import { PinPrompt } from "./PinPrompt";
import { Submission } from "./Submission";

interface Props {
  /** Says what is wrong with the PIN; null: nothing. Without it every PIN will do. */
  check?: (pin: string) => Promise<string | null>;
  /** Not for an answer that comes once the dialog was left: whoever stands here by then didn't give that PIN. */
  onAccepted?: () => void;
  label?: string;
}

const DEFAULT_NAME = "Employee Pin";

/** Asks for an employee's PIN until it is right. */
export class PinModal extends Component<Props, { name: string }> {
  private readonly prompt = createRef<PinPrompt>();
  private readonly checking = new Submission(this);
  private resolve = (_pin: string) => {};

  override state = { name: DEFAULT_NAME };

  /** Resolves with the first PIN submitted, right or wrong; never when there is none. */
  open = (name = DEFAULT_NAME) => {
    this.checking.abandon();
    this.setState({ name });
    this.prompt.current?.open();
    return new Promise<string>((resolve) => {
      this.resolve = resolve;
    });
  };

  close = () => this.prompt.current?.close();

  private readonly submit = (pin: string) => {
    const { check } = this.props;
    if (this.checking.isBusy) return;
    if (!pin) return this.prompt.current?.setError("Pin is required");
    this.resolve(pin);
    if (!check) return this.close();
    this.checking.run({
      send: () => check(pin),
      done: (problem) => {
        if (problem) return this.prompt.current?.setError(problem);
        this.close();
        this.props.onAccepted?.();
      },
      failed: () => void this.prompt.current?.setError("The pin could not be checked. Please try again."),
    });
  };

  override render() {
    return (
      <PinPrompt
        ref={this.prompt}
        title={this.state.name}
        label={this.props.label ?? "Enter Employee Pin"}
        placeholder="1234"
        isBusy={this.checking.isBusy}
        onSubmit={this.submit}
        onClosed={() => this.checking.abandon()}
      />
    );
  }
}
