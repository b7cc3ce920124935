import type { ComponentType } from "react";
import type { DrawerRoutes } from "@/records/routes";

/**
 * The screens of the register area, the first one in front at the start. Whoever adds one gives it its line here, its
 * name in `DrawerRoutes` and its entry in `SideScreen`. With `require` its code runs when it is first opened,
 * not when the app starts.
 */
export const screens: { name: keyof DrawerRoutes; getComponent: () => ComponentType }[] = [
  { name: "Register", getComponent: () => require("@/register/RegisterLayout").RegisterLayout },
  { name: "Billing", getComponent: () => require("@/customers/billing/BillingScreen").default },
  { name: "GiftCards", getComponent: () => require("@/customers/giftCards/GiftCardScreen").default },
  { name: "Loyalty", getComponent: () => require("@/customers/patrons/PatronsScreen").default },
  { name: "Messaging", getComponent: () => require("@/customers/messages/MessagingScreen").default },
  { name: "Banks", getComponent: () => require("@/staff/banks/BanksScreen").default },
  { name: "Cash", getComponent: () => require("@/staff/cash/CashScreen").default },
  { name: "Checklists", getComponent: () => require("@/staff/checklists/ChecklistsScreen").default },
  { name: "Timesheets", getComponent: () => require("@/staff/clock/TimeScreen").default },
  { name: "Inventory", getComponent: () => require("@/inventory/products/InventoryScreen").default },
  { name: "Supply", getComponent: () => require("@/inventory/supply/SupplyScreen").default },
  { name: "Labels", getComponent: () => require("@/inventory/labels/LabelsScreen").default },
  { name: "Reports", getComponent: () => require("@/reports/ReportsScreen").default },
  { name: "Settings", getComponent: () => require("@/settings/SettingsScreen").default },
  { name: "Tickets", getComponent: () => require("@/orders/kitchen/KitchenScreen").default },
  { name: "Transactions", getComponent: () => require("@/orders/transactions/TransactionsScreen").default },
  { name: "Delivery", getComponent: () => require("@/delivery/dispatch/DeliveryScreen").default },
];
