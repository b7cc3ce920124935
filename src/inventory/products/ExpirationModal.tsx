/*
 * Lists expired stock that still has a quantity and confirms it at the back office, one row or all
 * of them. Both ways run through one loop that sends a row, waits for its answer and goes on. How
 * far each row has come is kept outside the component, so a redraw has to be forced whenever it
 * changes.
 */
import { Component, createRef } from "react";
import { confirmExpiry } from "@/backoffice/stock";
import type { InventoryExpiry } from "@/records/stock";
import { hasId } from "@/store/changeList";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { MAY_BE_BOOKED } from "../common/messages";
import { Cells, type Column, formatRowTime, RowButton, RowList } from "../common/RowList";

/** By `ID`, also while no dialog is mounted. Such a row stays until its event comes, and must not be sent again. */
const confirmations = new Map<number, "sent" | "accepted">();

/** The stock that has outlived its lifetime. Confirming takes it off the count. */
export class ExpirationModal extends Component<{ expires: InventoryExpiry[] }> {
  private readonly modal = createRef<FullModal>();

  open = () => this.modal.current?.open();

  confirm = (expiry: InventoryExpiry) => this.confirmEach([expiry]);
  confirmAll = () => this.confirmEach(this.props.expires);

  /** One after another, each as it stands when its turn comes. A failure ends it. */
  private confirmEach(expires: InventoryExpiry[]) {
    // Names the row being sent, for the message if it is refused.
    let product = "";
    return new Submission().run({
      send: async () => {
        for (const { ID } of expires) {
          const expiry = this.props.expires.find(hasId(ID));
          // The props may change during each wait, so a row that has gone or dropped to 0 is
          // skipped. One already sent or accepted is skipped too: pressing "Confirm All" twice
          // sends no row twice.
          if (!expiry || !isPending(expiry) || confirmations.has(ID)) continue;
          product = expiry.NAME;
          await this.send(expiry);
        }
      },
      // Those before it are confirmed.
      failed: () => ["Expiration Not Confirmed", `The back office refused it for ${product}.`],
      unanswered: MAY_BE_BOOKED,
    });
  }

  private async send(expiry: InventoryExpiry) {
    // Noted before the wait, so that a second press already finds it.
    confirmations.set(expiry.ID, "sent");
    this.forceUpdate();
    try {
      await confirmExpiry(expiry);
      confirmations.set(expiry.ID, "accepted");
    } catch (failure) {
      // Forgetting the row lets it be confirmed again. Throwing on ends the loop and brings the
      // failure to the dialog's message.
      confirmations.delete(expiry.ID);
      throw failure;
    } finally {
      this.forceUpdate();
    }
  }

  override render() {
    return (
      <FullModal
        ref={this.modal}
        title="Product Expirations"
        coloredHeader
        buttonText="Confirm All"
        onPress={this.confirmAll}
      >
        {() => (
          <RowList
            columns={COLUMNS}
            rows={this.props.expires.filter(isPending)}
            renderRow={this.renderRow}
            empty="Nothing has expired"
          />
        )}
      </FullModal>
    );
  }

  private readonly renderRow = (expiry: InventoryExpiry) => {
    // A row being sent shows as loading. An accepted one stays listed but disabled until the props
    // drop it or its quantity reaches 0.
    const state = confirmations.get(expiry.ID);
    return (
      <Cells columns={COLUMNS}>
        {expiry.NAME}
        {formatRowTime(expiry.DATE_EXPIRED)}
        {expiry.QUANTITY}
        <RowButton loading={state === "sent"} disabled={state === "accepted"} onPress={() => this.confirm(expiry)}>
          Confirm
        </RowButton>
      </Cells>
    );
  };
}

const isPending = ({ QUANTITY }: InventoryExpiry) => QUANTITY > 0;

const COLUMNS: Column[] = [
  ["Product", 3],
  ["Expired at", 2],
  ["Qty expired", 1.5],
  ["Expiration action", 1.6],
];
