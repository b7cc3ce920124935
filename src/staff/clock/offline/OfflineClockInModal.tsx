/*
 * Takes a punch while there is no connection and hands its PIN and role to the `recordTimeStamp`
 * action. `open` stores the PIN and shows the dialog; the roles on offer come from the employees
 * already in the store, so nothing is fetched here. One opening sends at most one punch, and
 * either outcome closes the dialog before a message tells what became of it.
 */
import { StyleSheet } from "react-native";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { TaveText } from "@/ui/text/TaveText";
import { factStyles } from "../../common/Fact";
import { StaffDialog } from "../../common/StaffDialog";
import { tell } from "../../common/tellFailure";
import { RoleSelector } from "../RoleSelector";

interface State {
  pin: string;
  /** Null: the first one. */
  role: number | null;
}

/** Keeps a punch on the device while there is no connection. */
export class OfflineClockInModal extends StaffDialog<Connected<"management">, State> {
  /** A second stamp would be "out" a moment after "in". */
  private isRecorded = false;

  override state: State = { pin: "", role: null };

  open = (pin: string) => {
    // Reset only here, so a punch that failed can't be sent again from the same opening.
    this.isRecorded = false;
    this.show({ pin, role: null });
  };

  private get roles() {
    // A PIN that matches nobody gives an empty list instead of an error: the body then shows a
    // note in place of the selector, and the punch can still be recorded.
    return this.props.management.employees.find(({ PIN }) => String(PIN) === this.state.pin)?.EMPLOYEE_ROLES ?? [];
  }

  private get role() {
    // The employee's own choice wins over the first role. Null goes out with the stamp when there
    // is no role to fall back on.
    return this.state.role ?? this.roles[0]?.ID ?? null;
  }

  private readonly submitEvent = () => {
    // A plain field changes at once, while `setState` may take effect later, so two quick presses
    // can't both get past this check.
    if (this.isRecorded) return;
    this.isRecorded = true;
    this.sending.run({
      send: () => this.props.actions.recordTimeStamp(this.state.pin, this.role),
      done: () => {
        this.close();
        tell([
          "Time Stamp Registered in Offline Mode",
          "Your time stamp has been recorded in offline mode. When the device reconnects, return to this screen to process offline time stamps.",
        ]);
      },
      failed: () => {
        this.close();
        tell([
          "Time Stamp Not Stored",
          "Your time stamp waits with the others, but is lost if the app closes before it is sent. Do not punch again: note the time.",
        ]);
      },
    });
  };

  protected override title = () => "Record Timestamp";

  protected override renderBody() {
    const { roles } = this;
    return (
      <>
        <UntilLock end={this.close} />
        {roles.length > 0 ? (
          <RoleSelector
            label="Select Role"
            roles={roles}
            value={this.role}
            onChange={(role) => this.setState({ role })}
          />
        ) : (
          <TaveText style={[factStyles.text, styles.centered]}>
            Employee not found in offline mode, but timestamp will still be recorded
          </TaveText>
        )}
        <TaveButton loading={this.sending.isBusy} onPress={this.submitEvent}>
          Record Offline Time Stamp
        </TaveButton>
        <TaveText style={[styles.note, styles.centered]}>You are offline and recording an offline time stamp.</TaveText>
      </>
    );
  }
}

export default setupReduxConnection(["management"])(OfflineClockInModal);

const styles = StyleSheet.create({
  centered: { textAlign: "center" },
  note: { fontSize: 16, fontWeight: "500", color: COLORS.RED },
});
