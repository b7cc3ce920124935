import { Component, createRef } from "react";
import { assignGroup, claimOrders, startRun } from "@/backoffice/delivery";
import type { Timesheet } from "@/records/staff";
import { Submission } from "@/ui/dialogs/Submission";
import { SubmitForm } from "@/ui/dialogs/SubmitForm";
import { TabModal } from "@/ui/dialogs/TabModal";
import { Dropdown } from "@/ui/fields/Dropdown";
import { whyNot } from "../messages";
import { type Selection, sendSelected } from "./selection";

interface State {
  group: number | null;
  employee: number | null;
}

/** Hands the selected orders to a driver; or a whole group, with which the driver leaves at once. */
export class AssignModal extends Component<Selection & { drivers: Timesheet[] }, State> {
  private readonly dialog = createRef<TabModal>();
  private readonly assigning = new Submission(this);
  /** Who has got the group of this opening: it is gone then, and only the run is left to start. */
  private handedOver: { to?: number } = {};

  override state: State = { group: null, employee: null };

  open = (group: number | null = null) => {
    this.assigning.abandon();
    this.handedOver = {};
    this.setState({ group, employee: null });
    this.dialog.current?.open();
  };

  private readonly close = () => this.dialog.current?.close();

  submit = () => {
    const { group, employee } = this.state;
    if (employee === null) return;
    const send = () => (group === null ? this.claim(employee) : this.handOver(group, employee));
    this.assigning.run({ send, done: this.close, failed: whyNot });
  };

  private readonly claim = (employee: number) =>
    sendSelected(this.props.getSelected(), (orders) => claimOrders(employee, orders));

  private async handOver(group: number, employee: number) {
    const { handedOver } = this;
    if (handedOver.to === undefined) {
      await assignGroup(group, employee);
      handedOver.to = employee;
      this.props.clearSelectedOrders();
    }
    await startRun(handedOver.to);
  }

  override render() {
    return (
      <TabModal ref={this.dialog} height={300} tabs={[{ label: "Assign Orders", value: 0 }]}>
        {() => (
          <SubmitForm label="Select an employee" isBusy={this.assigning.isBusy} onSubmit={this.submit}>
            <Dropdown<number | null>
              placeholder="Click to select"
              items={this.props.drivers.map(({ FULL_NAME, EMPLOYEE_ID }) => ({ label: FULL_NAME, value: EMPLOYEE_ID }))}
              value={this.handedOver.to ?? this.state.employee}
              onChange={(employee) => this.setState({ employee })}
            />
          </SubmitForm>
        )}
      </TabModal>
    );
  }
}
