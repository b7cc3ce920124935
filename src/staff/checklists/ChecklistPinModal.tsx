import { Component, createRef } from "react";
import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { PinPrompt } from "@/ui/dialogs/PinPrompt";
import { showModal } from "@/ui/dialogs/showModal";

/**
 * Asks who is answering a task, or completing the checklist. Resolves with what was typed, be it nothing; with null when
 * it is left. Each question has a dialog of its own, so that none takes the place of another.
 */
export const askChecklistPin = (subject: string) =>
  showModal<ChecklistPinModal, string | null>(
    (props) => <ChecklistPinModal {...props} subject={subject} />,
    (dialog) => dialog.open(),
  );

class ChecklistPinModal extends Component<{ id: string; subject: string }> {
  private readonly prompt = createRef<PinPrompt>();
  private settle = (_pin: string | null) => {};

  open = () => {
    this.prompt.current?.open();
    return new Promise<string | null>((resolve) => {
      this.settle = resolve;
    });
  };

  private readonly submit = (pin: string) => {
    this.settle(pin);
    this.prompt.current?.close();
  };

  private readonly leave = () => {
    this.settle(null);
    getStore()?.dispatch(removeModal({ id: this.props.id }));
  };

  override render() {
    return (
      <PinPrompt ref={this.prompt} description={this.props.subject} onSubmit={this.submit} onClosed={this.leave} />
    );
  }
}
