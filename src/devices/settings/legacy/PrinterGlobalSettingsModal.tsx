/*
 * Shows the global options as the first printer has them and writes the chosen set to all
 * printers. The requests go out one at a time in the order of the list, and the first failure ends
 * the loop. The restart notice comes only when all have succeeded.
 */
import type { FormikProps } from "formik";
import type { LegacyPrinter } from "@/records/printers";
import { FormDialog } from "../FormDialog";
import { FormBlock } from "../TicketFilter";
import { tellRestart } from "../tellRestart";
import type { LegacyProps } from "./LegacyPrinters";
import { OptionRows } from "./OptionRows";
import { flagsOf, GLOBAL_OPTIONS } from "./options";

type Values = Partial<LegacyPrinter>;

/** Sets the same options on every printer, one after the other. */
export class PrinterGlobalSettingsModal extends FormDialog<LegacyProps, never, Values> {
  protected readonly title = "Global Printer Settings";

  protected startValues() {
    return flagsOf(this.props.printers[0], GLOBAL_OPTIONS);
  }

  protected submit(options: Values) {
    const { printers, actions } = this.props;
    // Counts the finished printers and so is also the index of the one that failed. If the second
    // of three fails, it is 1: the message says 1 of 3 and names printers[1].
    let saved = 0;
    return this.saving.run({
      send: async () => {
        for (const { ID } of printers) {
          await actions.changeLegacyPrinter(ID, options);
          saved++;
        }
      },
      done: () => {
        this.close();
        tellRestart(...printers.map(({ DEVICE_ID }) => DEVICE_ID));
      },
      failed: () => [
        "Not Saved",
        `The options were saved on ${saved} of ${printers.length} printers, and not on ${printers[saved]?.NAME}. Please save again.`,
      ],
    });
  }

  protected renderFields({ values, setFieldValue }: FormikProps<Values>) {
    return (
      <FormBlock title="Global Settings" description="These settings will be applied to all printers.">
        <OptionRows options={GLOBAL_OPTIONS} values={values} onChange={setFieldValue} />
      </FormBlock>
    );
  }
}
