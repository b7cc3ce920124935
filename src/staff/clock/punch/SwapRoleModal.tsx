import { createRef } from "react";
import { checkEmployee } from "@/backoffice/employees";
import { clockIn, clockOut } from "@/backoffice/timeClock";
import type { Employee } from "@/records/shop";
import type { EmployeeRole, Timesheet } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { PinModal } from "@/ui/dialogs/PinModal";
import { Fact } from "../../common/Fact";
import { StaffDialog } from "../../common/StaffDialog";
import { type Alert, tell } from "../../common/tellFailure";
import { findPinProblem, tellSwapFailure } from "../clockAlerts";
import { RoleSelector } from "../RoleSelector";

interface Props {
  /** Gets the new card. */
  updateState: (card: Timesheet) => void;
  onFailure: () => void;
}

interface State {
  employee: Employee | null;
  card: Timesheet | null;
  roles: EmployeeRole[];
  role: number | null;
}

/** Moves an employee to another role: out of one card, and into the next. */
export class SwapRoleModal extends StaffDialog<Props, State> {
  private readonly pin = createRef<PinModal>();

  override state: State = { employee: null, card: null, roles: [], role: null };

  open = (employee: Employee, card: Timesheet, roles: EmployeeRole[]) => {
    this.show({ employee, card, roles, role: roles[0]?.ID ?? null });
  };

  private readonly submitEvent = async () => {
    const typed = await this.pin.current!.open("Confirm Employee or Manager Pin");
    const { employee, card, role } = this.state;
    const { PIN } = employee!;
    let problem: Alert | null = null;
    let isOut = false;
    await this.sending.run({
      send: async () => {
        problem = typed === PIN ? null : await findPinProblem(checkEmployee(typed, []));
        if (problem) return null;
        await clockOut({ TIME_CARD_ID: card!.ID, PIN });
        isOut = true;
        return clockIn({ EMPLOYEE_ROLE_ID: role, PIN });
      },
      done: (swapped) => {
        if (!swapped) return tell(problem!);
        this.props.updateState(swapped);
        this.close();
      },
      failed: (failure) => {
        if (this.state.card === card) this.close();
        this.props.onFailure();
        return tellSwapFailure(failure, isOut, ["Swap Error", "Your role was not swapped. Please try again."]);
      },
    });
  };

  protected override title = () => `${this.state.employee?.FULL_NAME} Clock In`;

  protected override renderBody() {
    const { card, roles, role } = this.state;
    return (
      <>
        {card!.ROLE_NAME ? <Fact label="Current Role">{card!.ROLE_NAME}</Fact> : null}
        <RoleSelector
          label="Select Role to Swap"
          roles={roles}
          value={role}
          onChange={(role) => this.setState({ role })}
        />
        <TaveButton loading={this.sending.isBusy} disabled={role === null} onPress={this.submitEvent}>
          Swap Role
        </TaveButton>
      </>
    );
  }

  protected override renderDialogs() {
    return <PinModal ref={this.pin} label="Enter Manager Pin" />;
  }
}
