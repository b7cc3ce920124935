/*
 * Carries the saving and deleting shared by the dialogs for printers, links and routes. A subclass
 * names the family, the wording and the body to send. Submitting refreshes the receipt data, lays
 * the form's values over the record as it then stands and sends the result; deleting asks first
 * and then archives. Both close the dialog on success and report failures in the subclass's words.
 */
import type { FormikValues } from "formik";
import { createRef } from "react";
import { archiveReceiptRecord, type ReceiptFamily, saveReceiptRecord } from "@/backoffice/receipts";
import type { Time } from "@/records/common";
import { getStore } from "@/running";
import { fetchReceiptData, untilCaughtUp } from "@/store/actions/session/readLocation";
import { hasId } from "@/store/changeList";
import { showAlert } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FormDialog } from "../FormDialog";
import { notDeleted, notSaved } from "../failures";
import { RemoveButton } from "../fields";

/**
 * The two fields this class reads from a record, whatever its family.
 */
interface Kept {
  ID: number;
  DATE_ARCHIVED: Time | null;
}

/** Adds, changes or deletes a printer, a link or a route. It leaves the store alone: the back office's event comes. */
export abstract class RecordEditor<Props, Item extends { ID: number }, Values extends FormikValues> extends FormDialog<
  Props,
  Item,
  Values
> {
  private readonly confirm = createRef<ConfirmModal>();

  protected abstract readonly family: ReceiptFamily;
  /** What a record is called in a sentence. */
  protected abstract readonly what: string;
  /**
   * The first text goes on the button, the other two into the confirmation.
   */
  protected abstract readonly deletion: readonly [button: string, title: string, question: string];
  protected abstract bodyOf(values: Values): object;
  /** Comes once these values are saved. */
  protected saved?(values: Values): void;

  /**
   * An item in state means a change to it; without one the ID is undefined and a new record is
   * saved.
   */
  protected override submit(values: Values) {
    const ID = this.state.item?.ID;
    const { dispatch, getState } = getStore()!;
    const records = () => (getState().receipt[this.family] ?? []) as Kept[] as (Item & Kept)[];
    // A function and not a value, because it is called twice: before sending, and again after the
    // refresh, when the store may hold a newer record.
    const now = () => records().find(hasId(ID));
    // The back office would take the change, and leave it deleted.
    if (now()?.DATE_ARCHIVED) return showAlert("Not Saved", `Another device has deleted ${this.what} meanwhile.`);
    return this.saving.run({
      send: async () => {
        // Has to finish before the body is built, or the values would be laid over an outdated
        // record.
        await dispatch(untilCaughtUp(fetchReceiptData()));
        await saveReceiptRecord(this.family, ID, this.bodyOf(this.overNow(now(), values)));
      },
      // The dialog closes before the subclass's hook runs, so a question asked there doesn't open
      // on top of it.
      done: () => {
        this.close();
        this.saved?.(values);
      },
      failed: notSaved(this.what),
    });
  }

  /**
   * An arrow function, so "this" holds when it is passed as onPress. A refusal ends it, and so
   * does a confirmation that isn't mounted, since the call then yields undefined.
   */
  private readonly archive = async () => {
    const { item } = this.state;
    const [, title, question] = this.deletion;
    if (!item || !(await this.confirm.current?.open(title, question))) return;
    await this.removing.run({
      send: () => archiveReceiptRecord(this.family, item.ID),
      done: this.close,
      failed: notDeleted(this.what),
    });
  };

  /**
   * Subclasses have to place this in their fields: it also mounts the confirmation that archive
   * waits for. A new record has nothing to delete and gets neither.
   */
  protected renderDelete() {
    if (!this.state.item) return null;
    return (
      <>
        <RemoveButton loading={this.removing.isBusy} onPress={this.archive}>
          {this.deletion[0]}
        </RemoveButton>
        <ConfirmModal ref={this.confirm} hideLogo />
      </>
    );
  }
}
