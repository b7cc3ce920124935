import { createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { clockIn, fetchRoleChecklists } from "@/backoffice/timeClock";
import type { ChecklistInstance } from "@/records/checklists";
import { type LocationSettings, locationSetting } from "@/records/settings";
import type { Employee } from "@/records/shop";
import type { ClockValidation } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { Fact, factStyles } from "../../common/Fact";
import { dialogStyles, PAUSE_MS, StaffDialog } from "../../common/StaffDialog";
import { type Alert, tellFailure } from "../../common/tellFailure";
import { CameraModal, type Photo } from "../../photos/CameraModal";
import { uploadClockImage } from "../../photos/uploadPhoto";
import { THE_LIST } from "../clockAlerts";
import { RoleSelector } from "../RoleSelector";

interface Props {
  settings: LocationSettings;
  /** Gets the checklist that waits for the role, after a clock-in. */
  onSubmit: (run: ChecklistInstance) => void;
}

interface State {
  validation: ClockValidation | null;
  role: number | null;
  image: Photo | null;
}

/** Starts a time card, in the role that the employee chooses. */
export class ClockInModal extends StaffDialog<Props, State> {
  private readonly camera = createRef<CameraModal>();

  override state: State = { validation: null, role: null, image: null };

  open = (validation: ClockValidation) => {
    const role = validation.shift?.EMPLOYEE_ROLE_ID ?? validation.roles[0]?.ID ?? null;
    this.show({ validation, role, image: null });
  };

  /** Whoever unlocks the register next hasn't given this employee's PIN. */
  private readonly leave = () => {
    this.camera.current?.close();
    this.close();
  };

  private readonly takePhoto = async () => this.setState({ image: await this.camera.current!.open() });

  private readonly submitEvent = () => {
    const { validation, role, image } = this.state;
    const { employee } = validation!;
    return this.sending.run({
      send: async () => {
        const needsPhoto = image || locationSetting(this.props.settings, "REQUIRE_TIME_CARD_PICTURE") === "1";
        const URL = needsPhoto ? await uploadClockImage(image ?? (await this.camera.current!.open())) : null;
        if (!needsPhoto || URL) return executeClockIn(employee, role, URL);
        this.setState((now) => (now.image === image ? { image: null } : null)); // it is gone
        return null;
      },
      done: (runs) => {
        if (!runs) return;
        this.close();
        if (runs[0]) setTimeout(this.props.onSubmit, PAUSE_MS, runs[0]);
      },
      failed: (failure) => {
        if (this.state.validation === validation) this.close();
        const other: Alert = ["Clock In Error", `${employee.FULL_NAME} was not clocked in. Please punch in again.`];
        return tellFailure(failure, { TIME_CARD_ACTIVE: describeActiveCard(employee, failure) }, other, THE_LIST);
      },
    });
  };

  protected override title = () => `${this.state.validation?.employee.FULL_NAME} Clock In`;

  protected override renderBody() {
    const { validation, role } = this.state;
    const { employee, roles, shift } = validation!;
    const roleName = roles.length === 1 ? roles[0]!.ROLE_NAME : shift?.ROLE_NAME;
    return (
      <>
        <UntilLock end={this.leave} />
        <Fact label="Employee Name">{employee.FULL_NAME}</Fact>
        {roleName ? <Fact label="Role Name">{roleName}</Fact> : null}
        {shift && this.renderShift(shift)}
        {roles.length > 1 && (
          <RoleSelector label="Select Role" roles={roles} value={role} onChange={(role) => this.setState({ role })} />
        )}
      </>
    );
  }

  protected override renderFooter() {
    return (
      <TaveButton loading={this.sending.isBusy} onPress={this.submitEvent} containerStyle={dialogStyles.footer}>
        Clock In
      </TaveButton>
    );
  }

  private renderShift({ DATE_START, DATE_END, NOTES }: NonNullable<ClockValidation["shift"]>) {
    const { image } = this.state;
    return (
      <>
        <Fact label="Today's Shift">{`${dayjs(DATE_START).format("h:mma")} to ${dayjs(DATE_END).format("h:mma")}`}</Fact>
        {NOTES ? (
          <View>
            <TaveText style={factStyles.label}>Shift Notes:</TaveText>
            <ScrollView nestedScrollEnabled style={styles.notes}>
              <TaveText style={factStyles.text}>{NOTES}</TaveText>
            </ScrollView>
          </View>
        ) : null}
        {locationSetting(this.props.settings, "CLOCK_IN_TAKE_IMAGE") === "1" && (
          <TaveButton alt={!image} disabled={image !== null} onPress={this.takePhoto}>
            {image ? "Photo Taken" : "Clock in Photo"}
          </TaveButton>
        )}
      </>
    );
  }

  protected override renderDialogs() {
    return <CameraModal ref={this.camera} front title="Your Photo" />;
  }
}

/** Resolves with the role's checklists. Without them the employee is clocked in all the same. */
async function executeClockIn({ PIN }: Employee, role: number | null, URL: string | null) {
  await clockIn({ EMPLOYEE_ROLE_ID: role, PIN, URL });
  return (role === null ? null : await fetchRoleChecklists(role).catch(() => null)) ?? [];
}

function describeActiveCard({ FULL_NAME }: Employee, refusal: unknown): Alert {
  const location = (refusal as { extra?: { LOCATION_NAME?: string }[] }).extra?.[0]?.LOCATION_NAME;
  const where = location ? ` at ${location}` : "";
  return [
    "Time Card Active",
    `${FULL_NAME} has an active time card${where}. Please clock out or delete this time card to continue.`,
  ];
}

const styles = StyleSheet.create({ notes: { maxHeight: 100 } });
