import type { DrawerScreenProps } from "@react-navigation/drawer";
import { Component, createRef } from "react";
import { fetchEmployeeByPin } from "@/backoffice/employees";
import { isRefusal } from "@/backoffice/transport";
import { deviceHasPrinter } from "@/devices/printing/print";
import { printDailySalesSummary } from "@/devices/printing/printReports";
import { systemAlert } from "@/platform/alert";
import { isEmployeePermitted, PERMISSIONS, type Permission } from "@/records/permissions";
import type { DrawerRoutes } from "@/records/routes";
import { locationSetting } from "@/records/settings";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import type { ReportingState } from "@/store/slices/reporting";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { WHITE } from "@/ui/colors";
import { closeModals, showAlert } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Submission } from "@/ui/dialogs/Submission";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Center } from "@/ui/layout/Center";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { type ReportEntry, reports } from "./catalogue";
import { type PageProps, pickPage } from "./frame/page";
import { NoAccess } from "./NoAccess";
import { ReportLabel } from "./ReportLabel";
import { ReportPinModal } from "./ReportPinModal";

type Props = Omit<PageProps, "visit"> & DrawerScreenProps<DrawerRoutes, "Reports">;

/** The list of reports, and the chosen one for whoever may see it. */
class ReportsScreen extends Component<Props, { visit: number }> {
  private readonly pinModal = createRef<ReportPinModal>();
  private readonly notice = createRef<ConfirmModal>();
  private readonly printing = new Submission(this);
  /** The one whose answer still counts. */
  private lookup: unknown = null;
  private stopListening = () => {};

  override state = { visit: 0 };

  override componentDidMount() {
    this.stopListening = this.props.navigation.addListener("blur", this.endVisit);
  }

  override componentWillUnmount() {
    this.stopListening();
    this.clearEmployee();
  }

  private get isProtected() {
    return locationSetting(this.props.settings, "PIN_PROTECT_REPORTS_POS") !== "0";
  }

  private mayOpen(permission: Permission) {
    return !this.isProtected || isEmployeePermitted(this.props.reporting.employee, permission);
  }

  private setLookup(lookup: unknown) {
    this.lookup = lookup;
    this.forceUpdate();
  }

  /** The locations that one employee has chosen aren't the next one's to see. */
  private setEmployee(employee: ReportingState["employee"]) {
    const { actions, location } = this.props;
    this.setLookup(null);
    actions.updateReportingLocations(location ? [location] : []);
    actions.updateReportingEmployee(employee);
  }

  private readonly clearEmployee = () => this.setEmployee(null);

  /** The side menu keeps a screen that was left: nothing of this visit may stay for the next one. */
  private readonly endVisit = () => {
    this.clearEmployee();
    this.pinModal.current?.close();
    this.notice.current?.close();
    closeModals();
    this.setState(({ visit }) => ({ visit: visit + 1 }));
  };

  readonly updateEmployee = async (pin: string) => {
    this.pinModal.current?.close();
    const lookup = fetchEmployeeByPin(pin).catch((failure: unknown) => ({ failure }));
    this.setLookup(lookup);
    const found = await lookup;
    if (this.lookup !== lookup) return;
    if ("employee" in found) return this.setEmployee(found.employee);
    this.setLookup(null);
    if (isRefusal(found.failure)) systemAlert("Employee PIN Invalid.");
    else systemAlert("PIN Not Checked", "The back office did not answer. Please try again.");
  };

  /** A tap on a report asks at once, where it needs a PIN and none is being looked up. */
  private readonly askForPin = () => {
    if (this.isProtected && !this.props.reporting.employee && this.lookup === null) this.pinModal.current?.open();
  };

  private readonly printSummary = () => {
    if (!deviceHasPrinter()) {
      return showAlert("No Receipt Printer", "This register has no receipt printer. Add one in the settings.");
    }
    return this.printing.run({
      send: () => {
        this.notice.current?.open();
        return printDailySalesSummary();
      },
      failed: () => {
        this.notice.current?.close();
        return ["Printing Failed", "The daily summary could not be compiled. Please try again."];
      },
    });
  };

  override render() {
    return (
      <BackgroundScreen sides>
        <Sidebar<ReportEntry>
          header="Reports"
          sliceName="reporting"
          data={reports}
          renderItem={renderLabel}
          onClickSoft={this.askForPin}
        />
        <PageContent<ReportEntry>
          sliceName="reporting"
          data={reports}
          flush
          renderEmpty={this.renderLanding}
          renderElement={this.renderReport}
        />
        {(this.props.reporting.employee || this.lookup !== null) && <UntilLock end={this.endVisit} />}
        <ReportPinModal ref={this.pinModal} onSubmit={this.updateEmployee} />
        <ConfirmModal
          ref={this.notice}
          alert
          title="Printing May Take a While"
          message="Compiling the data for your report may take a while. Please do not exit the screen."
        />
      </BackgroundScreen>
    );
  }

  readonly renderReport = ({ permission, Page }: ReportEntry) => {
    const { reporting, settings, location, actions } = this.props;
    if (this.isProtected && !reporting.employee) return <Center flex>{this.renderLanding()}</Center>;
    if (!this.mayOpen(permission)) return <NoAccess onLeave={this.clearEmployee} />;
    return (
      <Page key={reporting.employee?.ID} visit={this.state.visit} {...{ reporting, settings, location, actions }} />
    );
  };

  private readonly renderLanding = () => (
    <EmptyPane
      title="Reports"
      text="Track and view sales throughout the day."
      picture={require("../../assets/images/reports/reports.png")}
    >
      {this.isProtected && this.renderPinButton()}
      {this.mayOpen(PERMISSIONS.REPORTS.SALES_REPORT) && (
        <TaveButton loading={this.printing.isBusy} onPress={this.printSummary}>
          Print Daily Summary
        </TaveButton>
      )}
    </EmptyPane>
  );

  private renderPinButton() {
    return this.props.reporting.employee ? (
      <TaveButton alt onPress={this.clearEmployee}>
        Clear Current PIN
      </TaveButton>
    ) : (
      <TaveButton loading={this.lookup !== null} onPress={() => this.pinModal.current?.open()}>
        Enter PIN
      </TaveButton>
    );
  }
}

export default setupReduxConnection(pickPage)(ReportsScreen);

const renderLabel = ({ label, icon }: ReportEntry, _color: string, _index: number, isSelected: boolean) => (
  <ReportLabel label={label} icon={icon} background={isSelected ? WHITE : undefined} />
);
