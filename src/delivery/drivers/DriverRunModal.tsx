import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { endRun, startRun } from "@/backoffice/delivery";
import type { Timesheet } from "@/records/staff";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TextLink } from "@/ui/buttons/TextLink";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { SPACE } from "@/ui/sizes";
import { ColumnHeads, ColumnRow } from "@/ui/table/Columns";
import { TaveText } from "@/ui/text/TaveText";
import { messageOf } from "../messages";
import { DeliveryRun, formatRunTime, stopsOf } from "./DeliveryRun";
import { isOut } from "./driverStrip";

const pick = ({ delivery, tickets }: RootState) => ({ runs: delivery.runs, open: tickets.data });

interface State {
  employee: Timesheet | null;
  /** The `ID` of the past run on show. */
  run: number | null;
}

/** One driver: starts and ends their run, and shows the runs of their time card. */
class DriverRunModal extends Component<ReturnType<typeof pick> & WithActions, State> {
  private readonly dialog = createRef<FullModal>();
  private readonly error = createRef<ConfirmModal>();
  private readonly sending = new Submission();

  override state: State = { employee: null, run: null };

  open = (employee: Timesheet) => {
    this.sending.abandon();
    this.setState({ employee, run: null });
    this.dialog.current?.open();
  };

  startRun = () => this.send(startRun);
  endRun = () => this.send(endRun);

  private send(ask: (employee: number) => Promise<unknown>) {
    return this.sending.run({
      send: () => ask(this.state.employee!.EMPLOYEE_ID),
      done: () => this.dialog.current?.close(),
      failed: (failure) => void this.error.current?.open("Delivery Run Error", messageOf(failure)),
    });
  }

  override render() {
    const { employee } = this.state;
    const isOnRun = this.props.runs.some((run) => run.EMPLOYEE_ID === employee?.EMPLOYEE_ID && isOut(run));
    return (
      <>
        <FullModal
          ref={this.dialog}
          coloredHeader
          title={employee?.FULL_NAME ?? "Driver"}
          buttonText={isOnRun ? "End Run" : "Start Run"}
          onPress={isOnRun ? this.endRun : this.startRun}
        >
          {() => employee && <ScrollView contentContainerStyle={styles.body}>{this.renderRuns(employee)}</ScrollView>}
        </FullModal>
        <ConfirmModal ref={this.error} alert />
      </>
    );
  }

  private renderRuns({ ID, EMPLOYEE_ID, FULL_NAME }: Timesheet) {
    const runs = this.props.runs.filter(({ TIMESHEET_ID }) => TIMESHEET_ID === ID);
    const shown = runs.find(hasId(this.state.run));
    if (shown) {
      return (
        <>
          <TextLink onPress={() => this.setState({ run: null })}>Back</TextLink>
          <DeliveryRun run={shown} />
        </>
      );
    }
    const current = runs.find(isOut);
    const past = runs.filter((run) => !isOut(run));
    return (
      <>
        {current && <DeliveryRun run={current} />}
        <TaveText>Past runs</TaveText>
        <View>
          <ColumnHeads cells={[`Runs (${past.length})`, "Number of Tickets", "Date Dispatched", "Date Returned"]} />
          {past.map((run) => (
            <ColumnRow
              key={run.ID}
              onPress={() => this.setState({ run: run.ID })}
              cells={[
                `${FULL_NAME} (${EMPLOYEE_ID})`,
                stopsOf(run, this.props.runs, this.props.open).length,
                formatRunTime(run.DATE_STARTED),
                formatRunTime(run.DATE_ARRIVED),
              ]}
            />
          ))}
        </View>
      </>
    );
  }
}

const styles = StyleSheet.create({ body: { paddingVertical: SPACE.XXL, paddingHorizontal: 48, gap: SPACE.L } });

export default setupReduxConnection(pick)(DriverRunModal);
