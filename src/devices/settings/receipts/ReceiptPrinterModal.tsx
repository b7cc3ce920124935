/*
 * Edits a receipt printer: its name, address, host device and whether it has a cash drawer.
 * startValues and bodyOf translate between the record and the form, and RecordEditor does the
 * sending and deleting. Once an enabled printer is saved, its address and the links that print on
 * it go to askAboutTwins.
 */
import type { FormikProps } from "formik";
import { View } from "react-native";
import { number, object, string } from "yup";
import type { Flag } from "@/records/common";
import type { ReceiptAssignment, ReceiptPrinter } from "@/records/printers";
import type { Device } from "@/records/shop";
import { getStore } from "@/running";
import { toChoices } from "@/ui/fields/choices";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalText } from "@/ui/fields/ModalText";
import { ModalToggle } from "@/ui/fields/ModalToggle";
import { SPACE } from "@/ui/sizes";
import { askAboutTwins } from "../askAboutTwins";
import { ADDRESS_FIELD, NO_TOP_MARGIN, thisDevice, withoutReaders } from "../fields";
import { RecordEditor } from "./RecordEditor";

/**
 * The flags are the numbers 0 and 1, as in the record, so bodyOf passes them on without
 * conversion.
 */
interface Values {
  name: string;
  ipAddress: string;
  cashDrawer: Flag;
  enabled: Flag;
  device: number | undefined;
}

/**
 * The two flags need no rule, since startValues gives them a value in every case.
 */
const schema = object({
  name: string().required("Name is required"),
  ipAddress: string().required("IP Address is required"),
  device: number().required("Device is required"),
});

/** A printer for receipt templates, and the device that prints on it. */
export class ReceiptPrinterModal extends RecordEditor<{ devices: Device[] }, ReceiptPrinter, Values> {
  protected readonly title = "Receipt Printer Setup";
  protected readonly family = "printers";
  protected readonly what = "the printer";
  protected readonly deletion = [
    "Delete Printer",
    "Delete Receipt Printer",
    "Are you sure you want to delete the receipt printer?",
  ] as const;

  protected override schema = () => schema;

  /**
   * A new printer starts enabled, without a drawer and hosted by thisDevice(). Texts fall back to
   * "" rather than undefined, which keeps the inputs controlled and is still refused by the
   * schema.
   */
  protected startValues(printer: ReceiptPrinter | null): Values {
    return {
      name: printer?.NAME ?? "",
      ipAddress: printer?.IP_ADDRESS ?? "",
      cashDrawer: printer?.CASH_DRAWER ?? 0,
      enabled: printer?.ENABLED ?? 1,
      device: printer?.DEVICE_ID ?? thisDevice(),
    };
  }

  protected bodyOf({ name, device, ipAddress, cashDrawer, enabled }: Values) {
    return { NAME: name, DEVICE_ID: device, IP_ADDRESS: ipAddress.trim(), CASH_DRAWER: cashDrawer, ENABLED: enabled };
  }

  /**
   * Runs after the save has succeeded. A disabled printer is passed over, as it prints nothing
   * that could be doubled.
   */
  protected override saved({ ipAddress, enabled }: Values) {
    if (!enabled) return;
    // Here "devices" are the links between templates and printers, not the shop's devices that
    // come in as props.
    const { devices } = getStore()!.getState().receipt;
    // The links themselves weren't edited here, so the store's copies serve as they are. A printer
    // just added has no ID in state.item, matches no link and passes an empty list.
    const isOwn = (link: ReceiptAssignment) => link.RECEIPT_PRINTER_ID === this.state.item?.ID && !link.DATE_ARCHIVED;
    askAboutTwins(ipAddress, devices.filter(isOwn));
  }

  protected renderFields(options: FormikProps<Values>) {
    // Readers are taken out of the choices, as they can't be picked as a printer's host.
    const hosts = toChoices(withoutReaders(this.props.devices));
    return (
      <>
        {this.renderDelete()}
        <ModalText
          options={options}
          name="name"
          label="Printer Name"
          placeholder="Ex. Counter Printer"
          containerStyle={NO_TOP_MARGIN}
        />
        <ModalText
          options={options}
          name="ipAddress"
          label="IP Address"
          placeholder="Ex. 192.168.1.50"
          {...ADDRESS_FIELD}
        />
        <View style={{ marginTop: SPACE.XXL }}>
          <ModalToggle
            options={options}
            name="cashDrawer"
            label="Cash Drawer Attached"
            description="Is there a cash drawer attached to this printer"
          />
          <ModalToggle
            options={options}
            name="enabled"
            label="Printer is enabled"
            description="Will this printer be in use"
          />
        </View>
        <ModalSelector
          options={options}
          name="device"
          label="Host Device"
          data={hosts}
          containerStyle={NO_TOP_MARGIN}
        />
      </>
    );
  }
}
