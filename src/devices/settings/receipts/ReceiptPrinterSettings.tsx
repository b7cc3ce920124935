/*
 * Lays out the printer settings page: tables of printers, of template links and of drawer routes,
 * then template previews and the legacy section. The tables hide archived records, and editing a
 * row opens the matching dialog through a ref. The dialogs save to the back office by themselves;
 * the page changes when the store does and new props arrive. No list is kept in the component.
 */
import { Component, createRef } from "react";
import type { Flag, Time } from "@/records/common";
import type { DrawerRoute, ReceiptAssignment } from "@/records/printers";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { LegacyPrinters } from "../legacy/LegacyPrinters";
import { RecordTable } from "../RecordTable";
import { DevicePrinterModal } from "./DevicePrinterModal";
import { PrinterDrawerModal } from "./PrinterDrawerModal";
import { printerChoices } from "./printerChoices";
import { ReceiptPreviews } from "./ReceiptPreviews";
import { ReceiptPrinterModal } from "./ReceiptPrinterModal";

/**
 * The component's props type is derived from this result, so a key added here is available in
 * render without further typing. Only the existence of legacy printers matters to the page, hence
 * a flag instead of the list.
 */
const pick = ({ receipt, shop, hardware }: RootState) => ({
  receipt,
  devices: shop.devices,
  device: shop.device,
  hasLegacy: hardware.printers.length > 0,
});

/** The page "Printer Settings". Its lists are the store's, which follows the back office's events. */
class ReceiptPrinterSettings extends Component<ReturnType<typeof pick> & WithActions> {
  /**
   * Each dialog is mounted once at the end of render and is opened by a call with the record, so
   * the page needs no state for which one is showing. The optional calls do nothing while a ref is
   * still empty.
   */
  private readonly printer = createRef<ReceiptPrinterModal>();
  private readonly link = createRef<DevicePrinterModal>();
  private readonly drawer = createRef<PrinterDrawerModal>();

  /**
   * Tables get filtered lists, but the dialogs get the printers whole, archived ones included.
   * DevicePrinterModal looks up the chosen printer there and checks its DATE_ARCHIVED itself.
   */
  override render() {
    const { receipt, devices, device, hasLegacy } = this.props;
    const { printers, receipts } = receipt;
    // Shared by the link and route tables. A name is looked up by ID first, so a renamed printer
    // shows its present label; if it isn't among the choices, the name carried in the record is
    // used. With neither, the cell is undefined.
    const choices = printerChoices(printers);
    // A link outlives its printer, and prints nothing from then on.
    const printerOf = ({ RECEIPT_PRINTER_ID: id, RECEIPT_PRINTER }: ReceiptAssignment | DrawerRoute) =>
      choices.find(({ value }) => value === id)?.label ?? RECEIPT_PRINTER?.NAME;
    // Links and routes need a printer to point at, so their addText is false while the list of
    // printers is empty. Drawers may be absent from the store, unlike the other lists, and then
    // count as an empty list.
    return (
      <>
        <SettingsGroup
          label="Printer Settings"
          description="Setup and manage the physical printer that we'll use to print receipts with."
        >
          <RecordTable
            heads={["Printer Name", "Host Device", "IP Address"]}
            items={inUse(printers)}
            cells={({ NAME, DEVICE, IP_ADDRESS }) => [NAME, DEVICE?.NAME, IP_ADDRESS]}
            onEdit={(printer) => this.printer.current?.open(printer)}
            addText="Add Printer"
            none={hasLegacy ? 'None yet: your printers stand under "Legacy Printer Settings" below.' : undefined}
          />
        </SettingsGroup>
        <SettingsGroup
          label="Receipt <> Printer Connections"
          description="Create a link between a receipt and a printer. Along with the ability to add printing filters."
        >
          <RecordTable
            heads={["Printer Name", "Receipt Name", "Status"]}
            items={inUse(receipt.devices)}
            cells={(link) => [printerOf(link), link.RECEIPT?.NAME, statusOf(link)]}
            onEdit={(link) => this.link.current?.open(link)}
            addText={printers.length > 0 && "Add Device"}
          />
        </SettingsGroup>
        <SettingsGroup
          label="Printer <> Drawer Routes"
          description="Create a link between a device and a cash drawer. This allows for popping of a drawer from specific devices."
        >
          <RecordTable
            heads={["Printer Name", "Device Name", "Status"]}
            items={inUse(receipt.drawers ?? [])}
            cells={(route) => [printerOf(route), route.DEVICE?.NAME, statusOf(route)]}
            onEdit={(route) => this.drawer.current?.open(route)}
            addText={printers.length > 0 && "Add Drawer"}
          />
        </SettingsGroup>
        <SettingsGroup label="Receipts" description="View all your receipts.">
          <ReceiptPreviews templates={receipts} />
        </SettingsGroup>
        <LegacyPrinters
          title="Legacy Printer Settings"
          description="We recommend using our new and improved printer settings at the top of this page. This section contains the settings for our legacy printing system."
        />
        <ReceiptPrinterModal ref={this.printer} devices={devices} />
        <DevicePrinterModal ref={this.link} receipts={receipts} printers={printers} />
        <PrinterDrawerModal ref={this.drawer} printers={printers} devices={devices} device={device} />
      </>
    );
  }
}

/**
 * Archived records stay in the store with a date, so they have to be filtered out for display. The
 * type parameter keeps the full record type for the table's cells.
 */
const inUse = <Item extends { DATE_ARCHIVED: Time | null }>(items: Item[]) =>
  items.filter(({ DATE_ARCHIVED }) => !DATE_ARCHIVED);

/**
 * Tells of the link's or route's own flag only; a link can read "Enabled" while its printer is
 * disabled.
 */
const statusOf = ({ ENABLED }: { ENABLED: Flag }) => (ENABLED ? "Enabled" : "Disabled");

/**
 * The class isn't exported, so other modules get it only with its store props connected.
 */
export default setupReduxConnection(pick)(ReceiptPrinterSettings);
