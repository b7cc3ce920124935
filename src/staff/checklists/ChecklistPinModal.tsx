import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { showModal } from "@/ui/dialogs/showModal";
import { PinField } from "@/ui/fields/PinField";
import { StaffDialog } from "../common/StaffDialog";

/**
 * Asks who is answering a task, or completing the checklist. Resolves with what was typed, be it nothing; with null when
 * it is left. Each question has a dialog of its own, so that none takes the place of another.
 */
export const askChecklistPin = (subject: string) =>
  showModal<ChecklistPinModal, string | null>(
    (props) => <ChecklistPinModal {...props} subject={subject} />,
    (dialog) => dialog.open(),
  );

class ChecklistPinModal extends StaffDialog<{ id: string; subject: string }, { pin: string }> {
  private settle = (_pin: string | null) => {};

  override state = { pin: "" };

  open = () => {
    this.show({ pin: "" });
    return new Promise<string | null>((resolve) => {
      this.settle = resolve;
    });
  };

  protected override onClosed() {
    this.settle(null);
    getStore()?.dispatch(removeModal({ id: this.props.id }));
  }

  private readonly submit = () => {
    this.settle(this.state.pin);
    this.close();
  };

  protected override title = () => "Enter Employee Pin";

  protected override renderBody() {
    return (
      <>
        <PinField
          takesFocus
          label="Enter employee pin"
          description={this.props.subject}
          placeholder="Ex. 12345"
          value={this.state.pin}
          onChangeText={(pin: string) => this.setState({ pin })}
          onSubmitEditing={this.submit}
        />
        <TaveButton onPress={this.submit}>Submit</TaveButton>
      </>
    );
  }
}
