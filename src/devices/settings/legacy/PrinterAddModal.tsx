/*
 * Asks for a name, an address and a host device, and creates a legacy printer from them.
 * Everything else in the new record is filled in by submit: open filters, its own options switched
 * off, and the shown global options copied from the first printer. When the request has succeeded,
 * the dialog closes and the question about templates follows for the chosen host.
 */
import type { FormikProps } from "formik";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { ModalElement } from "@/ui/fields/ModalElement";
import { ModalText } from "@/ui/fields/ModalText";
import { printStartMessage } from "../../printing/print";
import { askAboutTemplates } from "../askAboutTwins";
import { FormDialog } from "../FormDialog";
import { notSaved } from "../failures";
import { ADDRESS_FIELD, activeRegisters, NO_TOP_MARGIN, thisDevice } from "../fields";
import type { LegacyProps } from "./LegacyPrinters";
import { flagsOf, OWN_OPTIONS, SHOWN_GLOBAL_OPTIONS } from "./options";

interface Values {
  NAME: string;
  IP_ADDRESS: string;
  DEVICE_ID: number | null;
}

/**
 * An address of blanks alone counts as missing, as it is trimmed before it is sent. This check
 * keeps the Add button disabled, and submit relies on it when it takes DEVICE_ID for a number.
 */
const isComplete = ({ NAME, IP_ADDRESS, DEVICE_ID }: Values) => Boolean(NAME && IP_ADDRESS.trim() && DEVICE_ID);

/** A new legacy printer. It begins with receipts on request, and no filter. */
export class PrinterAddModal extends FormDialog<LegacyProps, never, Values> {
  protected readonly title = "New Printer";

  protected override frame = ({ values }: FormikProps<Values>) => ({
    buttonText: "Add",
    buttonDisabled: !isComplete(values),
  });

  protected startValues(): Values {
    // This device is the suggested host. If its ID is unknown, the field starts empty and one has
    // to be picked before Add can be pressed.
    return { NAME: "", IP_ADDRESS: "", DEVICE_ID: thisDevice() ?? null };
  }

  protected submit({ NAME, IP_ADDRESS, DEVICE_ID }: Values) {
    const { printers, actions } = this.props;
    // Without a printer flagsOf gives false for each option. SHOW_TIP is taken out, so the request
    // leaves it unset instead of turning it off.
    const { SHOW_TIP: _, ...off } = flagsOf(null, OWN_OPTIONS);
    // The first printer stands for all where the global options are concerned. If there is none
    // yet, these flags start as false.
    const fields = {
      ...{ NAME, IP_ADDRESS: IP_ADDRESS.trim(), DEVICE_ID: DEVICE_ID!, DATE_UPDATED: Date.now() },
      ...{ PLATFORMS: "*", MODIFIERS: "*", TYPES: "*", CATEGORIES: "*", TARGET_DEVICE_ID: null, DISABLED: false },
      ...off,
      ...flagsOf(printers[0], SHOWN_GLOBAL_OPTIONS),
    };
    return this.saving.run({
      send: () => actions.createLegacyPrinter(fields).then(printStartMessage),
      done: () => {
        this.close();
        askAboutTemplates(IP_ADDRESS, [DEVICE_ID!]);
      },
      failed: notSaved("the printer"),
    });
  }

  protected renderFields(options: FormikProps<Values>) {
    return (
      <>
        <ModalText
          options={options}
          name="NAME"
          label="Printer Label"
          placeholder="Ex. Kitchen Printer 1"
          containerStyle={NO_TOP_MARGIN}
        />
        <ModalText
          options={options}
          name="IP_ADDRESS"
          label="Local IP Address"
          placeholder="Ex. 192.168.1.50"
          {...ADDRESS_FIELD}
        />
        <ModalElement simple label="Host Device">
          <Dropdown<number | null>
            items={toChoices(activeRegisters(this.props.devices))}
            value={options.values.DEVICE_ID}
            onChange={(id) => options.setFieldValue("DEVICE_ID", id)}
            placeholder="Host Device"
            style={{ flex: 1 }}
          />
        </ModalElement>
      </>
    );
  }
}
