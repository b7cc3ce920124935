import type { ComponentType } from "react";
import { DeliverySettings } from "@/delivery/settings/DeliverySettings";
import { MobileSettings } from "@/delivery/settings/MobileSettings";
import LabelPrinterSettings from "@/devices/settings/labels/LabelPrinterSettings";
import { ReaderSettings } from "@/devices/settings/readers/ReaderSettings";
import ReceiptPrinterSettings from "@/devices/settings/receipts/ReceiptPrinterSettings";
import { AdvancedSettings } from "./advanced/AdvancedSettings";
import { DeviceTicketSettings } from "./deviceTickets/DeviceTicketSettings";
import { FrontDisplaySettings } from "./displays/FrontDisplaySettings";
import { LayoutsSettings } from "./layouts/LayoutsSettings";
import { CashSettings } from "./pages/CashSettings";
import { CheckoutSettings } from "./pages/CheckoutSettings";
import { GlobalTicketSettings } from "./pages/GlobalTicketSettings";
import KioskSettings from "./pages/KioskSettings";
import { LoyaltySettings } from "./pages/LoyaltySettings";
import { PaymentSettings } from "./pages/PaymentSettings";
import { ProcessingSettings } from "./pages/ProcessingSettings";
import { RegisterSettings } from "./pages/RegisterSettings";
import { SavedTicketSettings } from "./pages/SavedTicketSettings";
import { ScaleSettings } from "./pages/ScaleSettings";
import { TableSettings } from "./pages/TableSettings";
import { TimesheetSettings } from "./pages/TimesheetSettings";
import TippingSettings from "./tipping/TippingSettings";

/** A page takes no props: it reads the store and saves by itself. */
type Page = [ID: number, name: string, page: ComponentType];

/** The pages under the titles of the menu, in its order. A new page needs its line here, and nothing else. */
const sections: Record<string, Page[]> = {
  "Register Options": [[-1, "Register Settings", RegisterSettings]],
  "Checkout Options": [
    [3, "Register Layouts", LayoutsSettings],
    [0, "Checkout Screens", CheckoutSettings],
    [1, "Processing Fees", ProcessingSettings],
    [2, "Tipping", TippingSettings],
  ],
  "Ticket Management": [
    [10, "Global Ticket Options", GlobalTicketSettings],
    [11, "Device Ticket Options", DeviceTicketSettings],
  ],
  "Order Platforms": [
    [22, "Table Service Options", TableSettings],
    [20, "Delivery Options", DeliverySettings],
    [21, "Mobile Ordering", MobileSettings],
  ],
  Hardware: [
    [30, "Card Readers", ReaderSettings],
    [32, "Printer Settings", ReceiptPrinterSettings],
    [33, "Label Printers", LabelPrinterSettings],
    [1232, "Front Facing Displays", FrontDisplaySettings],
  ],
  "Employee Management": [[50, "Timesheets", TimesheetSettings]],
  "Other Settings": [
    [43, "Kiosk", KioskSettings],
    [40, "Loyalty", LoyaltySettings],
    [41, "Cash Drawer", CashSettings],
    [42, "Advanced Settings", AdvancedSettings],
  ],
};

/** Not ready to be offered: no item leads to them. */
export const unlisted: Page[] = [
  [4, "Payment types", PaymentSettings],
  [5, "Saved Tickets", SavedTicketSettings],
  [34, "Bluetooth Scale", ScaleSettings],
];

export interface MenuItem {
  ID: number;
  name: string;
}

export const menu = Object.entries(sections).map(([title, pages]) => ({
  title,
  data: pages.map(([ID, name]): MenuItem => ({ ID, name })),
}));

const pages = [...Object.values(sections).flat(), ...unlisted];

export const pageOf = (id: number): ComponentType | undefined => pages.find(([ID]) => ID === id)?.[2];
