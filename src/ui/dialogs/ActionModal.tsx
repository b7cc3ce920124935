/*
 * Shows a list of actions in a sheet and hands the touched one's id back through a promise. `open`
 * puts the rows into state, opens the sheet and keeps the promise's `resolve`, which a touch on a
 * row later calls. The sheet must be mounted before `open`, as it is reached through a ref.
 */
import { Component, createRef } from "react";
import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { BLACK } from "../colors";
import { Row } from "../layout/Row";
import { Icon } from "../text/Icon";
import { WrenText } from "../text/WrenText";
import { Modal } from "./Modal";
import { SheetColumn } from "./SheetColumn";

export interface ActionItem {
  id: string | number;
  label: string;
  icon: string;
}

/**
 * Sets both the rows and the sheet around them, so they must change together: three actions make
 * 30 + 3 * 52 = 186.
 */
const ROW_HEIGHT = 52;

/** Offers a short list of actions. */
export class ActionModal extends Component<{ id?: string }, { data: ActionItem[] }> {
  private readonly sheet = createRef<Modal>();
  private resolve: (id: ActionItem["id"]) => void = () => {};

  override state = { data: [] };

  /** Resolves with the id of the action touched; left without one, never. */
  open(data: ActionItem[]): Promise<ActionItem["id"]> {
    this.setState({ data });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      // Replaces the one before: a second `open` leaves an unanswered first promise pending for
      // good.
      this.resolve = resolve;
    });
  }

  close() {
    this.sheet.current?.close();
  }

  private dismissModal(chosen: ActionItem["id"]) {
    const { id } = this.props;
    // Code awaiting the promise goes on after this method has finished, so by then the sheet has
    // been told to close and the store to drop the entry.
    this.resolve(chosen);
    this.close();
    if (id) getStore()?.dispatch(removeModal({ id }));
  }

  override render() {
    const data: ActionItem[] = this.state.data;
    return (
      <Modal ref={this.sheet} label="Actions" height={30 + ROW_HEIGHT * data.length} grabber>
        <SheetColumn>
          {data.map(({ id, label, icon }) => (
            <Row key={id} height={ROW_HEIGHT} items="center" onTouch={() => this.dismissModal(id)}>
              <Icon name={icon} size={20} color={BLACK} width={28} mr={16} solid />
              <WrenText size={16} medium>
                {label}
              </WrenText>
            </Row>
          ))}
        </SheetColumn>
      </Modal>
    );
  }
}
