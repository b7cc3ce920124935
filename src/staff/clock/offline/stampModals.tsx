// The small dialogs of the list of waiting stamps.
import { createRef } from "react";
import { View } from "react-native";
import type { EmployeeLookup } from "@/records/shop";
import { type OfflineTimeStamp, stampKey } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Dropdown } from "@/ui/fields/Dropdown";
import { TaveText } from "@/ui/text/TaveText";
import { factStyles } from "../../common/Fact";
import { dialogStyles, StaffDialog } from "../../common/StaffDialog";
import { StampLine } from "./StampLine";

interface RoleState {
  /**
   * Null only until the first `open`; the body relies on it being set by then.
   */
  found: EmployeeLookup | null;
  employeeRole: number | null;
}

/** Asks in which role a stamp was made. */
export class EmployeeRoleModal extends StaffDialog<object, RoleState> {
  protected override readonly closesBeside = false;
  /**
   * Does nothing until `open` puts the resolver of its promise here, so closing a dialog that was
   * never asked is harmless.
   */
  private settle = (_role: number | null) => {};

  override state: RoleState = { found: null, employeeRole: null };

  /** Resolves with the role's `ID`; with null when it is left without one. */
  open = (found: EmployeeLookup) => {
    // Clears the choice made for the previous stamp, so that a role of another employee can't be
    // submitted by accident.
    this.show({ found, employeeRole: null });
    return new Promise<number | null>((resolve) => {
      this.settle = resolve;
    });
  };

  protected override onClosed() {
    // Every way of closing ends here. Only `submit` sets an answer beforehand, so Cancel resolves
    // with null.
    this.settle(this.answer);
    // Without this reset, cancelling the next question would hand over the role chosen in this
    // one.
    this.answer = null;
  }

  /** Handed over once the dialog is gone: the next question may follow at once. */
  private answer: number | null = null;

  private readonly submit = () => {
    // Kept in a field instead of resolving right here: `onClosed` passes it on after the close.
    this.answer = this.state.employeeRole;
    if (this.answer !== null) this.close();
  };

  protected override title = () => `Select Role for ${this.state.found?.employee.FULL_NAME}`;

  protected override renderBody() {
    const { found, employeeRole } = this.state;
    // The label is only for display; the `ID` is what ends up as the answer.
    const items = found!.roles.map(({ Employee_Roles: { ID, ROLE_NAME } }) => ({ label: ROLE_NAME, value: ID }));
    return (
      <>
        <Dropdown
          placeholder="Select Role"
          items={items}
          value={employeeRole}
          onChange={(employeeRole) => this.setState({ employeeRole })}
        />
        <View style={dialogStyles.buttons}>
          <TaveButton alt flex onPress={this.close}>
            Cancel
          </TaveButton>
          <TaveButton flex disabled={employeeRole === null} onPress={this.submit}>
            Submit
          </TaveButton>
        </View>
      </>
    );
  }
}

/** One stamp, and the way to get rid of it. */
export class OfflineTimeCardModal extends StaffDialog<
  { onRemove: (stamp: OfflineTimeStamp) => void },
  { stamp: OfflineTimeStamp | null }
> {
  /**
   * Set by `open` before the body is drawn, which is why the body and `remove` read it as never
   * null.
   */
  override state: { stamp: OfflineTimeStamp | null } = { stamp: null };

  open = (stamp: OfflineTimeStamp) => this.show({ stamp });

  private readonly confirm = createRef<ConfirmModal>();

  private readonly remove = async () => {
    // Taken before the question is asked, so the stamp removed is the one the question was about,
    // whatever the state holds by then.
    const stamp = this.state.stamp!;
    // Declining leaves this dialog open with the stamp untouched.
    if (!(await this.confirm.current?.open())) return;
    this.props.onRemove(stamp);
    this.close();
  };

  protected override renderDialogs = () => (
    <ConfirmModal
      ref={this.confirm}
      title="Remove Time Stamp?"
      message="Once removed, it never reaches the back office, and this time is missing on the time card."
    />
  );

  protected override title = () => "Edit Offline Time Card";

  protected override renderBody() {
    return (
      <>
        <StampLine stamp={this.state.stamp!} isShort />
        <View style={dialogStyles.buttons}>
          <TaveButton flex onPress={this.close}>
            Done
          </TaveButton>
          <TaveButton remove onPress={this.remove}>
            Remove
          </TaveButton>
        </View>
      </>
    );
  }
}

/** Lists the stamps that were held back. */
export class OfflineDuplicateTimeCardModal extends StaffDialog<object, { stamps: OfflineTimeStamp[] }> {
  /**
   * Holds the resolver of the latest `open`; before that it does nothing.
   */
  private settle = () => {};

  override state: { stamps: OfflineTimeStamp[] } = { stamps: [] };

  /** Resolves once it has been read. */
  open = (stamps: OfflineTimeStamp[]) => {
    // Releases whoever still waits on an earlier warning, as its resolver is about to be replaced
    // and that promise would never resolve. If it was already resolved, the call has no effect.
    this.settle();
    this.show({ stamps });
    return new Promise<void>((resolve) => {
      this.settle = resolve;
    });
  };

  protected override onClosed() {
    this.settle();
  }

  protected override title = () => "Warning: Overlapping Time Cards";

  /**
   * Each line gets a copy of its stamp with the duplicate flag set, so it shows the warning icon
   * here even if the stamp itself carries no flag. The stamps passed in stay unchanged.
   */
  protected override renderBody() {
    return (
      <>
        <TaveText style={factStyles.text}>
          The below time cards you are trying to process may overlap with existing time cards. Please double check your
          time cards or reach out to a manager.
        </TaveText>
        {this.state.stamps.map((stamp) => (
          <StampLine key={stampKey(stamp)} stamp={{ ...stamp, DUPLICATE_WARNING: true }} isShort />
        ))}
        <TaveButton onPress={this.close}>Acknowledge & Close</TaveButton>
      </>
    );
  }
}
