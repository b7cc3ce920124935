import { createRef } from "react";
import { officeTime } from "@/backoffice/officeTime";
import { endBreak, startBreak } from "@/backoffice/timeClock";
import { MINUTE, type Time } from "@/records/common";
import { type LocationSettings, locationSetting } from "@/records/settings";
import type { Employee } from "@/records/shop";
import type { Break, BreakOption } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { dayjs } from "@/values/dates";
import { Fact } from "../../common/Fact";
import { dialogStyles, StaffDialog } from "../../common/StaffDialog";
import { tellFailure } from "../../common/tellFailure";
import { THE_LIST } from "../clockAlerts";
import { minutesBetween } from "../clockRules";

interface Props {
  /** Gets the break as it is now. */
  onChange: (rest: Break) => void;
  onFailure: () => void;
}

abstract class BreakModal<More, State> extends StaffDialog<Props & More, State> {
  /** Null: nothing was sent, and the dialog stays. */
  protected save(send: () => Promise<Break | undefined | null>) {
    return this.sending.run({
      send,
      done: (rest) => {
        if (rest) this.props.onChange(rest);
        if (rest !== null) this.close();
      },
      failed: (failure) => {
        this.props.onFailure();
        return tellFailure(failure, {}, "Error Breaking", THE_LIST);
      },
    });
  }
}

interface StartState {
  employee: Employee | null;
  breakOptions: BreakOption[];
  breakOption: BreakOption | null;
}

export class StartBreakModal extends BreakModal<object, StartState> {
  override state: StartState = { employee: null, breakOptions: [], breakOption: null };

  /** With one option at least. */
  open = (employee: Employee, breakOptions: BreakOption[]) => {
    this.show({ employee, breakOptions, breakOption: breakOptions[0]! });
  };

  private readonly createBreak = () => this.save(() => startBreak(this.state.employee!.ID, this.state.breakOption!.ID));

  protected override title = () => "Start Break";

  protected override renderBody() {
    const { breakOptions } = this.state;
    const option = this.state.breakOption!;
    return (
      <>
        {breakOptions.length > 1 ? (
          <ModalSelector
            label="Select Break Option"
            columns={2}
            data={breakOptions.map((value) => ({ label: value.NAME, value }))}
            value={option}
            onChange={(breakOption: BreakOption) => this.setState({ breakOption })}
            containerStyle={dialogStyles.field}
          />
        ) : (
          <Fact label="Break Name">{option.NAME}</Fact>
        )}
        <Plan label="Duration" option={option} start={officeTime()} />
        <TaveButton loading={this.sending.isBusy} onPress={this.createBreak}>
          Create Break
        </TaveButton>
      </>
    );
  }
}

interface EndState {
  activeBreak: Break | null;
  /** Of those that the employee may take; none when it is no longer among them. */
  offered?: BreakOption;
}

export class EndBreakModal extends BreakModal<{ settings: LocationSettings }, EndState> {
  private readonly confirm = createRef<ConfirmModal>();

  override state: EndState = { activeBreak: null };

  open = (activeBreak: Break, breakOptions: BreakOption[]) => {
    this.show({ activeBreak, offered: breakOptions.find(({ ID }) => ID === activeBreak.BREAK_OPTION_ID) });
  };

  private readonly endBreak = () =>
    this.save(async () => ((await this.mayEnd()) ? endBreak(this.state.activeBreak!.ID) : null));

  private async mayEnd(): Promise<boolean> {
    const { activeBreak, offered } = this.state;
    const left = offered ? minutesBetween(officeTime(), plannedEnd(offered, activeBreak!.DATE_START)) : 0;
    if (!(left > 0) || locationSetting(this.props.settings, "TIME_CARD_BREAKS_SHOW_ALERT") !== "1") return true;
    return this.confirm.current!.open(
      "End Break Early",
      `Are you sure you want to end your break ${left} minutes early? Please check in with your supervisor if uncertain.`,
    );
  }

  protected override title = () => "End Break";

  protected override renderBody() {
    const { DATE_START, BREAK_OPTION } = this.state.activeBreak!;
    const option = BREAK_OPTION ?? this.state.offered;
    return (
      <>
        {option && <Fact label="Break Name">{option.NAME}</Fact>}
        <Fact label="Current Duration">{`${minutesBetween(DATE_START, officeTime())} minutes`}</Fact>
        {option && <Plan label="Expected Duration" option={option} start={DATE_START} />}
        <TaveButton loading={this.sending.isBusy} onPress={this.endBreak}>
          End Break
        </TaveButton>
      </>
    );
  }

  protected override renderDialogs() {
    return <ConfirmModal ref={this.confirm} />;
  }
}

const plannedEnd = ({ AMOUNT_MINUTES }: BreakOption, start: Time) => start + AMOUNT_MINUTES * MINUTE;

const Plan = ({ label, option, start }: { label: string; option: BreakOption; start: Time }) => (
  <>
    <Fact
      label={label}
    >{`${option.AMOUNT_MINUTES} minutes (${dayjs(plannedEnd(option, start)).format("h:mm a")})`}</Fact>
    <Fact label="Break Pay Type">{option.IS_PAID ? "Paid" : "Unpaid"}</Fact>
  </>
);
