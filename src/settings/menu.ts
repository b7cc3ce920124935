import type { ComponentType } from "react";
import { CashSettings } from "./pages/CashSettings";
import { LoyaltySettings } from "./pages/LoyaltySettings";
import { ProcessingSettings } from "./pages/ProcessingSettings";
import { RegisterSettings } from "./pages/RegisterSettings";
import { TimesheetSettings } from "./pages/TimesheetSettings";

/** A page takes no props: it reads the store and saves by itself. */
type Page = [ID: number, name: string, page: ComponentType];

/** The pages under the titles of the menu, in its order. A new page needs its line here, and nothing else. */
const sections: Record<string, Page[]> = {
  "Register Options": [[-1, "Register Settings", RegisterSettings]],
  "Checkout Options": [[1, "Processing Fees", ProcessingSettings]],
  "Ticket Management": [],
  "Order Platforms": [],
  Hardware: [],
  "Employee Management": [[50, "Timesheets", TimesheetSettings]],
  "Other Settings": [
    [40, "Loyalty", LoyaltySettings],
    [41, "Cash Drawer", CashSettings],
  ],
};

export interface MenuItem {
  ID: number;
  name: string;
}

export const menu = Object.entries(sections).map(([title, pages]) => ({
  title,
  data: pages.map(([ID, name]): MenuItem => ({ ID, name })),
}));

const pages = Object.values(sections).flat();

export const pageOf = (id: number): ComponentType | undefined => pages.find(([ID]) => ID === id)?.[2];
