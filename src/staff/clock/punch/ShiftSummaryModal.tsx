import type { Timesheet } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { Figure } from "../../common/Fact";
import { StaffDialog } from "../../common/StaffDialog";
import { hoursWorked } from "../clockRules";

/** Tells an employee who has clocked out how long they have worked. */
export class ShiftSummaryModal extends StaffDialog<object, { item: Timesheet | null }> {
  override state: { item: Timesheet | null } = { item: null };

  open = (item: Timesheet) => this.show({ item });

  protected override title = () => `${this.state.item?.FULL_NAME} Clock Out`;

  protected override renderBody() {
    return (
      <>
        <UntilLock end={this.close} />
        <Figure label="Hours Worked">{hoursWorked(this.state.item!)}</Figure>
        <TaveButton onPress={this.close}>Close</TaveButton>
      </>
    );
  }
}
