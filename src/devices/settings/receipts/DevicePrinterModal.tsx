/*
 * Edits the link between a receipt template and a printer, with its switches and filters. The form
 * starts from the link or from defaults, and bodyOf turns its values into the record that
 * RecordEditor sends. Filters are edited in a second dialog, which writes them back into this
 * form's "toggle" value, so they are saved only when this form is. After a save, the printer's
 * address and links go to askAboutTwins.
 */
import type { FormikProps } from "formik";
import { createRef } from "react";
import { number, object } from "yup";
import type { Flag } from "@/records/common";
import {
  NO_FILTERS,
  type PrintFilters,
  type ReceiptAssignment,
  type ReceiptPrinter,
  type ReceiptTemplate,
} from "@/records/printers";
import { getStore } from "@/running";
import { hasId } from "@/store/changeList";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { toChoices } from "@/ui/fields/choices";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalToggle } from "@/ui/fields/ModalToggle";
import { SPACE } from "@/ui/sizes";
import { askAboutTwins } from "../askAboutTwins";
import { NO_TOP_MARGIN } from "../fields";
import { PrinterFilterModal } from "./PrinterFilterModal";
import { printerChoices } from "./printerChoices";
import { RecordEditor } from "./RecordEditor";

interface Props {
  receipts: ReceiptTemplate[];
  printers: ReceiptPrinter[];
}

interface Values {
  receipt: number | undefined;
  printer: number | undefined;
  printOnTicket: Flag;
  onlyNew: Flag;
  enabled: Flag;
  toggle: PrintFilters;
}

/**
 * Both IDs start undefined for a new link, so the form can't be submitted until a template and a
 * printer are chosen.
 */
const schema = object({
  receipt: number().required("Receipt is required"),
  printer: number().required("Printer is required"),
});

/**
 * The first entry of each row is a key of Values and serves as the form field's name, which "as
 * const" keeps as a literal type.
 */
const switches = [
  ["printOnTicket", "Print Receipts on Ticket Creation", "Should this device instance print on ticket creation"],
  [
    "onlyNew",
    "Only Print New Items",
    "When enabled, saving the ticket will not reprint items that have already been printed.",
  ],
  ["enabled", "Printer is enabled", "Will this printer be in use"],
] as const;

/** Which template prints on which printer, and for what. */
export class DevicePrinterModal extends RecordEditor<Props, ReceiptAssignment, Values> {
  private readonly filters = createRef<PrinterFilterModal>();

  protected readonly title = "Device Printer Setup";
  protected readonly family = "devices";
  protected readonly what = "the connection";
  protected readonly deletion = [
    "Delete Device Printer",
    "Delete Device Printer",
    "Are you sure you want to delete this device printer?",
  ] as const;

  /**
   * The name on the right is the module's constant, not this field.
   */
  protected override schema = () => schema;

  /**
   * Without a link the switches start as on, off and on, in the order they are shown. The ?? keeps
   * a stored 0: a link with PRINT_ON_TICKET 0 opens switched off, not with the default 1.
   */
  protected startValues(link: ReceiptAssignment | null): Values {
    return {
      receipt: link?.RECEIPT_ID,
      printer: link?.RECEIPT_PRINTER_ID,
      printOnTicket: link?.PRINT_ON_TICKET ?? 1,
      onlyNew: link?.ONLY_PRINT_NEW ?? 0,
      enabled: link?.ENABLED ?? 1,
      toggle: link?.TOGGLE ?? NO_FILTERS,
    };
  }

  protected bodyOf(values: Values) {
    return {
      ENABLED: values.enabled,
      RECEIPT_ID: values.receipt,
      RECEIPT_PRINTER_ID: values.printer,
      PRINT_ON_TICKET: values.printOnTicket,
      ONLY_PRINT_NEW: values.onlyNew,
      TOGGLE: values.toggle,
    };
  }

  /**
   * A disabled link, or a printer that is missing, disabled or archived, prints nothing, so there
   * is nothing to ask about.
   */
  protected override saved(values: Values) {
    const printer = this.props.printers.find(hasId(values.printer));
    if (!values.enabled || !printer?.ENABLED || printer.DATE_ARCHIVED) return;
    // The edited link is left out by its ID because its new values are appended below; otherwise
    // its old filters would be counted beside the new ones. RecordEditor calls this after close(),
    // so it relies on state.item still holding the link.
    const isOther = (link: ReceiptAssignment) =>
      link.RECEIPT_PRINTER_ID === printer.ID && !link.DATE_ARCHIVED && link.ID !== this.state.item?.ID;
    const others = getStore()!.getState().receipt.devices.filter(isOther);
    askAboutTwins(printer.IP_ADDRESS, [...others, this.bodyOf(values)]);
  }

  /**
   * The filter dialog opens with the form's current toggle rather than the stored one, so filters
   * changed earlier in the same sitting are still there when it is opened again.
   */
  protected renderFields(options: FormikProps<Values>) {
    const { receipts, printers } = this.props;
    return (
      <>
        <TaveButton
          alt
          containerStyle={{ marginBottom: SPACE.XL }}
          onPress={() => this.filters.current?.open(options.values.toggle)}
        >
          Setup Toggles (Platform, Device, Category, Modifier)
        </TaveButton>
        {this.renderDelete()}
        {switches.map(([name, label, description]) => (
          <ModalToggle key={name} {...{ options, name, label, description }} />
        ))}
        <ModalSelector
          options={options}
          name="receipt"
          label="Receipt"
          data={toChoices(receipts)}
          containerStyle={NO_TOP_MARGIN}
        />
        <ModalSelector options={options} name="printer" label="Receipt Printer" data={printerChoices(printers)} />
        <PrinterFilterModal ref={this.filters} updateState={(toggle) => options.setFieldValue("toggle", toggle)} />
      </>
    );
  }
}
