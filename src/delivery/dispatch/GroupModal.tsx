import { Component, createRef } from "react";
import { attachOrders, createGroup } from "@/backoffice/delivery";
import type { DeliveryGroup } from "@/records/delivery";
import { Submission } from "@/ui/dialogs/Submission";
import { bareField, SubmitForm } from "@/ui/dialogs/SubmitForm";
import { TabModal } from "@/ui/dialogs/TabModal";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { ModalText } from "@/ui/fields/ModalText";
import { fetchRandomColor } from "../colors";
import { whyNot } from "../messages";
import { type Selection, sendSelected } from "./selection";

interface State {
  name: string;
  group: number | null;
}

const tabs = [
  { label: "New Group", value: 0 },
  { label: "Existing Group", value: 1 },
];

/** Puts the selected orders into a new group, or into one that is there. */
export class GroupModal extends Component<Selection & { groups: DeliveryGroup[] }, State> {
  private readonly dialog = createRef<TabModal>();
  private readonly grouping = new Submission(this);
  /** The groups made in this opening, by name: a second try only fills the one that is there. */
  private made = new Map<string, number>();

  override state: State = { name: "", group: null };

  open = () => {
    this.grouping.abandon();
    this.made = new Map();
    this.setState({ name: "", group: null });
    this.dialog.current?.open();
  };

  createGroup = () => {
    const { made } = this;
    const { name } = this.state;
    this.attachTo(async () => {
      if (!made.has(name)) made.set(name, (await createGroup(name, fetchRandomColor().slice(1))).ID);
      return made.get(name)!;
    });
  };

  submitGroup = () => {
    const { group } = this.state;
    if (group !== null) this.attachTo(async () => group);
  };

  private attachTo(getGroup: () => Promise<number>) {
    const send = () => sendSelected(this.props.getSelected(), async (orders) => attachOrders(await getGroup(), orders));
    this.grouping.run({ send, done: () => this.dialog.current?.close(), failed: whyNot });
  }

  override render() {
    return (
      <TabModal ref={this.dialog} height={300} tabs={tabs}>
        {(tab) => (tab === 0 ? this.renderNew() : this.renderExisting())}
      </TabModal>
    );
  }

  private renderNew() {
    return (
      <SubmitForm label="Name new group:" isBusy={this.grouping.isBusy} onSubmit={this.createGroup}>
        <ModalText
          {...bareField}
          label="Name new group:"
          placeholder="Click to select"
          value={this.state.name}
          onChangeText={(name) => this.setState({ name })}
          onSubmitEditing={this.createGroup}
        />
      </SubmitForm>
    );
  }

  private renderExisting() {
    return (
      <SubmitForm label="Select a group:" isBusy={this.grouping.isBusy} onSubmit={this.submitGroup}>
        <Dropdown<number | null>
          placeholder="Click to select"
          items={toChoices(this.props.groups)}
          value={this.state.group}
          onChange={(group) => this.setState({ group })}
        />
      </SubmitForm>
    );
  }
}
