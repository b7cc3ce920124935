import { Component, type ComponentRef, createRef } from "react";
import PinProtectModal from "@/access/PinProtectModal";
import type { Doubt } from "@/backoffice/sendOnce";
import type { Check } from "@/records/tables";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Submission } from "@/ui/dialogs/Submission";
import { SubmitForm } from "@/ui/dialogs/SubmitForm";
import { TabModal } from "@/ui/dialogs/TabModal";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { ignore } from "@/values/ignore";
import { explainFailure } from "../explainFailure";

const pick = ({ table, shop }: RootState) => ({ tables: table.data, checks: table.checks, employee: shop.employee });

/** Seats a saved ticket at a free table. */
class AssignTableModal extends Component<ReturnType<typeof pick> & WithActions, { table: number | null }> {
  private readonly modal = createRef<TabModal>();
  private readonly pin = createRef<ComponentRef<typeof PinProtectModal>>();
  private readonly seating = new Submission(this);
  private uniqueID = "";
  private doubt: Doubt = {};
  private answer = (_check: Check) => {};

  override state = { table: null };

  /** Resolves with the new check. Closed without one, it never does. */
  open = (ticket: TicketRecord) => {
    this.uniqueID = ticket.UNIQUE_ID;
    this.doubt = {};
    this.setState({ table: null });
    this.modal.current?.open();
    this.props.actions.loadChecks().catch(ignore); // no event tells again what was missed while the line was down
    return new Promise<Check>((resolve) => {
      this.answer = resolve;
    });
  };

  private readonly submit = async () => {
    const { table } = this.state;
    if (table === null) return;
    const employee = this.props.employee ?? (await this.pin.current?.open().catch(ignore));
    if (!employee) return;
    await this.seating.run({
      send: () => this.props.actions.seatTicket(this.uniqueID, table, employee.ID, this.doubt),
      done: (check) => {
        this.modal.current?.close();
        this.answer(check);
      },
      failed: explainFailure("Table Not Assigned"),
    });
  };

  override render() {
    return (
      <TabModal ref={this.modal} tabs={tabs} height={300}>
        {() => this.renderChoice()}
      </TabModal>
    );
  }

  private renderChoice() {
    const { tables, checks } = this.props;
    const taken = new Set((checks ?? []).filter(({ DATE_CLOSED }) => !DATE_CLOSED).map(({ TABLE_ID }) => TABLE_ID));
    const free = (tables ?? []).filter(({ ID }) => !taken.has(ID));
    return (
      <SubmitForm
        label={free.length > 0 ? "Select a table" : "No table is free"}
        isBusy={this.seating.isBusy}
        disabled={this.state.table === null}
        onSubmit={this.submit}
      >
        <Dropdown<number | null>
          items={toChoices(free)}
          value={this.state.table}
          onChange={(table) => this.setState({ table })}
          placeholder="Click to select"
        />
        <PinProtectModal ref={this.pin} isReturnEmployee isForceStay={false} />
      </SubmitForm>
    );
  }
}

const tabs = [{ label: "Assign Table", value: 0 }];

export default setupReduxConnection(pick)(AssignTableModal);
