/*
 * Edits the route that ties a device to the printer whose cash drawer it opens. startValues fills
 * the form from the route or from the first printer and this device, the schema demands both IDs,
 * and bodyOf names them as the back office's record does. Sending, deleting and closing are left
 * to RecordEditor; nothing further happens after a save.
 */
import type { FormikProps } from "formik";
import { number, object } from "yup";
import type { Flag } from "@/records/common";
import type { DrawerRoute, ReceiptPrinter } from "@/records/printers";
import type { Device } from "@/records/shop";
import { toChoices } from "@/ui/fields/choices";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalToggle } from "@/ui/fields/ModalToggle";
import { NO_TOP_MARGIN } from "../fields";
import { printerChoices } from "./printerChoices";
import { RecordEditor } from "./RecordEditor";

interface Props {
  printers: ReceiptPrinter[];
  devices: Device[];
  /** This one. */
  device: Device | null;
}

interface Values {
  enabled: Flag;
  printer: number | undefined;
  device: number | undefined;
}

/**
 * Catches the cases in which startValues finds no default, such as an empty list of printers.
 */
const schema = object({
  printer: number().required("Printer is required"),
  device: number().required("Device is required"),
});

/** Which device opens the cash drawer at which printer. */
export class PrinterDrawerModal extends RecordEditor<Props, DrawerRoute, Values> {
  protected readonly title = "Printer Drawer Setup";
  protected readonly family = "drawers";
  protected readonly what = "the drawer's route";
  protected readonly deletion = [
    "Delete Printer Drawer",
    "Delete Printer Drawer",
    "Are you sure you want to delete this printer drawer?",
  ] as const;

  protected override schema = () => schema;

  /**
   * Defaults apply only where the route has no value, so a stored ENABLED of 0 stays 0. For a new
   * route the printer is the first of printerChoices, the same list the selector offers, so the
   * preset is one of its entries; with no choices it is undefined.
   */
  protected startValues(route: DrawerRoute | null): Values {
    return {
      enabled: route?.ENABLED ?? 1,
      printer: route?.RECEIPT_PRINTER_ID ?? printerChoices(this.props.printers)[0]?.value,
      device: route?.DEVICE_ID ?? this.props.device?.ID,
    };
  }

  /**
   * Values the form leaves untouched are sent too, since the body is built from the whole form.
   */
  protected bodyOf({ printer, device, enabled }: Values) {
    return { RECEIPT_PRINTER_ID: printer, DEVICE_ID: device, ENABLED: enabled };
  }

  protected renderFields(options: FormikProps<Values>) {
    const { printers, devices } = this.props;
    return (
      <>
        {this.renderDelete()}
        <ModalToggle
          options={options}
          name="enabled"
          label="Drawer is enabled"
          description="Will this drawer be in use"
        />
        <ModalSelector
          options={options}
          name="printer"
          label="Receipt Printer"
          data={printerChoices(printers)}
          containerStyle={NO_TOP_MARGIN}
        />
        <ModalSelector options={options} name="device" label="Device" data={toChoices(devices)} />
      </>
    );
  }
}
