import { object, string } from "yup";
import { checkAdmin } from "@/backoffice/employees";
import { MANAGER_PERMISSIONS } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { FormError } from "@/ui/fields/FormError";
import { PinField } from "@/ui/fields/PinField";
import { TaveForm } from "@/ui/fields/TaveForm";
import { dialogStyles, StaffDialog } from "../common/StaffDialog";
import { tell } from "../common/tellFailure";

/** What the prompt fails with when no manager has agreed. */
export const MANAGE_INVALID = "MANAGE_INVALID";

/** Asks a manager to approve something with their PIN. */
export class ManagerModal extends StaffDialog<object, { error: string | null }> {
  private answer = { resolve: (_pin: string) => {}, reject: (_why: string) => {} };

  override state = { error: null };

  /** Resolves with the PIN once it is accepted. Fails when it is refused, which it tells itself, or left. */
  open = () => {
    this.answer.reject(MANAGE_INVALID);
    this.show({ error: null });
    return new Promise<string>((resolve, reject) => {
      this.answer = { resolve, reject };
    });
  };

  protected override onClosed() {
    this.sending.abandon();
    this.answer.reject(MANAGE_INVALID);
  }

  private readonly enableManagerMode = (pin: string) =>
    this.sending.run({
      send: () => checkAdmin(pin, MANAGER_PERMISSIONS),
      done: (isManager) => {
        this.close();
        if (isManager) this.answer.resolve(pin);
        else tell(["Permission Denied", "You do not have sufficient permissions to perform this action"]);
      },
      failed: () => void this.setState({ error: NOT_CHECKED }),
    });

  protected override title = () => "Manager Confirmation";

  protected override renderBody() {
    return (
      <>
        <UntilLock end={this.close} />
        <ManagerPinForm error={this.state.error} isBusy={this.sending.isBusy} onSubmit={this.enableManagerMode} />
      </>
    );
  }
}

export const NOT_CHECKED = "The PIN could not be checked. Please try again.";

const rules = object({ pin: string().required("Employee pin is required") });

export const ManagerPinForm = (props: { error: string | null; isBusy: boolean; onSubmit: (pin: string) => void }) => (
  <TaveForm values={{ pin: "" }} schema={rules} onSubmit={({ pin }) => props.onSubmit(pin)} style={dialogStyles.form}>
    {({ handleSubmit, options }) => (
      <>
        <PinField takesFocus label="Enter Manager Pin" name="pin" options={options} onSubmitEditing={handleSubmit} />
        <FormError error={props.isBusy ? null : props.error} />
        <TaveButton loading={props.isBusy} onPress={handleSubmit}>
          Submit
        </TaveButton>
      </>
    )}
  </TaveForm>
);
