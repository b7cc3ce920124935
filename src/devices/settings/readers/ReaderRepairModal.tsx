/*
 * Asks for a pairing code and sends it for the record that the dialog was opened with. The record
 * in the answer goes to updateState, through which the settings dialog refreshes both the list and
 * its own form.
 */
import type { FormikProps } from "formik";
import { object, string } from "yup";
import { pairReaderAgain } from "@/backoffice/readers";
import type { CardReader } from "@/records/readers";
import { ModalText } from "@/ui/fields/ModalText";
import { FormDialog } from "../FormDialog";
import { CODE_FIELD, notPaired } from "./pairingCode";

type Values = { token: string };

const schema = object({ token: string().required("Pairing code is required") });

/** Pairs a record with its reader again, by the new code that this shows. */
export class ReaderRepairModal extends FormDialog<{ updateState: (reader: CardReader) => void }, CardReader, Values> {
  protected readonly title = "Repair Card Reader";

  protected override schema = () => schema;
  protected override frame = () => ({ height: 500 });
  /**
   * Starts empty whichever record is opened, as a code is entered anew for a repair.
   */
  protected startValues = () => ({ token: "" });

  protected submit({ token }: Values) {
    return this.saving.run({
      // The item is the record given on opening, so this can't run before that. The parent gets
      // the new record before the dialog closes.
      send: () => pairReaderAgain(this.state.item!.ID, token).then(this.props.updateState),
      done: this.close,
      failed: notPaired,
    });
  }

  protected renderFields(options: FormikProps<Values>) {
    return <ModalText options={options} name="token" label="Pairing Code" {...CODE_FIELD} />;
  }
}
