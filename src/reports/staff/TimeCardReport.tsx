/*
 * Shows hours, pay and tips per employee or per role, and opens a row's time cards in a popout.
 * The filters set the grouping and the tip method for the next request, while `reportPayload`
 * keeps what the shown reply was asked with. Minutes from the reply are turned into hour texts
 * first, and the columns then join these with the pay. The location's settings and state decide
 * which overtime columns exist, both here and in the popout. Break options are loaded on preload,
 * because the popout only has a breaks column when there are some.
 */
import { Component, createRef } from "react";
import { fetchBreakOptions } from "@/backoffice/reports";
import { STATE_OVERTIME_RULES } from "@/records/overtime";
import { isEmployeePermitted, PERMISSIONS } from "@/records/permissions";
import {
  type Payroll,
  type PayTotals,
  type ReportRequest,
  TIME_CARD_GROUPINGS,
  TIP_CALCULATION_METHODS,
  type TimeCardGrouping,
  type TimeCards,
  type TipMethod,
} from "@/records/reports";
import { locationSetting } from "@/records/settings";
import type { BreakOption } from "@/records/staff";
import { TablePopoutModal } from "@/ui/table/TablePopoutModal";
import { toDollars } from "@/values/money";
import { money, plain, showing } from "../frame/cells";
import { chooseOne } from "../frame/choices";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";
import { payrollTables } from "./payrollTables";

interface State {
  group: TimeCardGrouping;
  calculation: TipMethod;
  breakOptions: BreakOption[];
  /** What the reply that is shown was asked with. */
  reportPayload: Partial<ReportRequest>;
}

/**
 * What a table row carries: the pay figures lifted to the top level for the columns, and the whole
 * payroll entry for the popout.
 */
type Row = Partial<PayTotals> & Payroll;

/** Each employee's or each role's hours, pay and tips. A row opens into its time cards. */
export class TimeCardReport extends Component<PageProps, State> {
  /** The same for every row, so that it stays on its tab from one employee to the next. */
  private readonly popout = createRef<TablePopoutModal>();

  /**
   * `usualMethod` reads the props, which works here because the base constructor has set them
   * before the fields are initialized. It is read once, so a later change of the setting doesn't
   * move the filter.
   */
  override state: State = { group: "EMPLOYEE", calculation: this.usualMethod, breakOptions: [], reportPayload: {} };

  private get usualMethod(): TipMethod {
    const usual = locationSetting(this.props.settings, "TIP_CALCULATION_METHOD");
    // Looking the setting up among the offered methods keeps an unknown or missing value out of
    // the state; "TRANSACTION" is used then.
    return TIP_CALCULATION_METHODS.find(({ id }) => id === usual)?.id ?? "TRANSACTION";
  }

  /**
   * Worked out anew on each read, so it follows the props. Double overtime needs both the setting
   * and a daily double rule for the location's state.
   */
  private get overtime() {
    const { settings, location } = this.props;
    const hasOvertime = locationSetting(settings, "TIME_CARDS_CALCULATE_OVERTIME") === "1";
    return { hasOvertime, hasDouble: hasOvertime && !!STATE_OVERTIME_RULES[location?.STATE ?? ""]?.DAILY_DOUBLE };
  }

  /**
   * The state is set only after the fetch succeeds. If it fails, the promise rejects and the
   * options stay empty, which leaves the breaks column out.
   */
  readonly onPreload = async () => this.setState({ breakOptions: await fetchBreakOptions() });

  readonly formatRequest = () => ({ TIP_CALCULATION_METHOD: this.state.calculation, GROUP_BY: this.state.group });

  /**
   * Settles once the payload is in the state, since formatColumns reads the grouping from there.
   */
  readonly onReportGenerated = (reportPayload: ReportRequest) =>
    new Promise<void>((stored) => this.setState({ reportPayload }, stored));

  readonly formatData = ({ EMPLOYEE_TIMESHEET_BREAKDOWN, TOTALS }: TimeCards) => {
    const marks = locationSetting(this.props.settings, "SHOW_BREAKS_OUT_OF_COMPLIANCE") !== "";
    // The entry is spread last, so its own fields win over pay figures of the same name. The mark
    // goes into NAME alone; FULL_NAME stays clean for the popout's title.
    const rows = (EMPLOYEE_TIMESHEET_BREAKDOWN ?? []).map((entry) => ({
      NAME: `${marks && entry.BREAKS_OUT_OF_COMPLIANCE ? "DANGER " : ""}${entry.FULL_NAME}`,
      ...withHours(entry.PAY_TOTALS),
      ...entry,
    }));
    // The sort sees the mark as part of the name, so marked employees stand together under
    // "DANGER".
    rows.sort((a, b) => a.NAME.localeCompare(b.NAME));
    // Added after the sort so that it stays at the bottom. An average wage makes no sense for the
    // sum, so it is emptied.
    return [...rows, { ...withHours(TOTALS), NAME: "Total", AVERAGE_WAGE: null }];
  };

  readonly formatColumns = () => {
    const { hasOvertime, hasDouble } = this.overtime;
    // Taken from the shown report and not from the filter, so the columns don't change before a
    // new reply is there.
    const isByRole = this.state.reportPayload.GROUP_BY === "ROLE";
    // Without overtime there is a single pay column. With it there are regular, overtime and
    // total, and double overtime before the total where the state has it. Tips and average wage
    // are left out by role.
    return [
      { ...plain("Employee Name", "NAME"), onExpand: this.showCards },
      ...(hasOvertime ? [REGULAR, OVERTIME, ...(hasDouble ? [DOUBLE_OVERTIME] : []), TOTAL] : [PAY_EARNED]),
      plain("Hours Scheduled", "AMOUNT_HOURS_SCHEDULED"),
      ...(isByRole ? [] : [money("Tips Earned", "AMOUNT_TIPS"), money("Average Wage", "AVERAGE_WAGE")]),
    ];
  };

  /**
   * Handed to the name column as its expand handler, so it must be bound; the arrow field does
   * that.
   */
  private readonly showCards = (row: Row) => {
    const tables = payrollTables(row, {
      ...this.overtime,
      isByRole: this.state.group === "ROLE",
      hasBreaks: this.state.breakOptions.length > 0,
      showsRates: isEmployeePermitted(this.props.reporting.employee, PERMISSIONS.TEAM.PAY_RATES_FULL),
    });
    this.popout.current?.open(`${row.FULL_NAME}'s Time Cards`, tables);
  };

  /**
   * Both filters only write to the state, and formatRequest picks the values up for the next
   * request.
   */
  getFilters() {
    const { group, calculation } = this.state;
    const tips = { label: "Split Tips", title: "Split Tip", offered: TIP_CALCULATION_METHODS };
    return [
      chooseOne({ label: "Group By", offered: TIME_CARD_GROUPINGS }, group, (group) => this.setState({ group })),
      chooseOne(tips, calculation, (calculation) => this.setState({ calculation })),
    ];
  }

  /**
   * The popout is keyed by the visit, so a new visit mounts a fresh one instead of keeping the old
   * one's state.
   */
  override render() {
    return (
      <>
        <ReportPage<TimeCards>
          {...this.props}
          title="Time Cards"
          url="report/timesheets"
          isLocationSelection
          filters={this.getFilters()}
          onPreload={this.onPreload}
          formatRequest={this.formatRequest}
          onReportGenerated={this.onReportGenerated}
          formatData={this.formatData}
          formatColumns={this.formatColumns}
        />
        <TablePopoutModal key={this.props.visit} ref={this.popout} />
      </>
    );
  }
}

/**
 * Gives a text with two decimals: 90 minutes become "1.50", and missing minutes "0.00". `earned`
 * compares with that exact text.
 */
const hours = (minutes = 0) => (minutes / 60).toFixed(2);

/**
 * Missing pay still gives all the hour texts, each "0.00", but no amounts.
 */
const withHours = (pay: PayTotals | undefined) => ({
  ...pay,
  AMOUNT_TOTAL_HOURS: hours(pay?.AMOUNT_TOTAL_MINUTES),
  AMOUNT_REGULAR_HOURS: hours(pay?.AMOUNT_REGULAR_MINUTES),
  AMOUNT_OVERTIME_HOURS: hours(pay?.AMOUNT_OVERTIME_MINUTES),
  AMOUNT_DOUBLE_OVERTIME_HOURS: hours(pay?.AMOUNT_DOUBLE_OVERTIME_MINUTES),
  AMOUNT_HOURS_SCHEDULED: hours(pay?.AMOUNT_MINUTES_SCHEDULED),
});

type Figures = ReturnType<typeof withHours>;

/** Hours, and what they earned. `isShort`: no hours have no amount either. */
const earned = (label: string, time: keyof Figures, pay: keyof Figures, isShort = false) =>
  showing(plain(label, time, 200), (row: Figures) =>
    isShort && row[time] === "0.00" ? "0.00 hrs" : `${row[time]} hrs - ${toDollars(row[pay], true)}`,
  );

/**
 * The `true` leaves out the amount when the hours read "0.00", as they also do for a few seconds
 * of work.
 */
const PAY_EARNED = earned("Pay Earned", "AMOUNT_TOTAL_HOURS", "AMOUNT_PAYED", true);
const REGULAR = earned("Regular", "AMOUNT_REGULAR_HOURS", "AMOUNT_REGULAR_GROSS", true);
/**
 * Without `isShort`, zero hours still show an amount after them, unlike in the regular column.
 */
const OVERTIME = earned("Overtime", "AMOUNT_OVERTIME_HOURS", "AMOUNT_OVERTIME_GROSS");
const DOUBLE_OVERTIME = earned("Double Overtime", "AMOUNT_DOUBLE_OVERTIME_HOURS", "AMOUNT_DOUBLE_OVERTIME_GROSS");
/**
 * Has the same hours as PAY_EARNED but another pay field. The two never stand in one table.
 */
const TOTAL = earned("Total", "AMOUNT_TOTAL_HOURS", "AMOUNT_STANDARD_PAY");
