/*
 * Turns a table of four-part tuples into the list of reports: what each is called, its icon, the
 * permission tied to it and the component that draws its page. A tuple names its permission by
 * key, and the mapping at the end looks up the value in PERMISSIONS.REPORTS and numbers the
 * entries by position. The order of the tuples therefore decides both the order of the list and
 * the IDs.
 */
import type { ComponentType } from "react";
import { PERMISSIONS, type Permission } from "@/records/permissions";
import { CashDrawerReport, CashFlowReport, CustomPaymentTypeReport } from "./cash/cashReports";
import { InvoiceReport } from "./cash/InvoiceReport";
import type { PageProps } from "./frame/page";
import { CategorySalesReport } from "./products/CategorySalesReport";
import { GiftCardReport } from "./products/GiftCardReport";
import { ModifierSalesReport } from "./products/ModifierSalesReport";
import { ProductsReport } from "./products/ProductsReport";
import { IngredientSalesReport, InventoryReport } from "./products/stockReports";
import { PlatformReport, TicketTypeReport } from "./sales/channelReports";
import { DiscountReport } from "./sales/DiscountReport";
import { PaymentMethodsReport } from "./sales/PaymentMethodsReport";
import { SalesReport } from "./sales/SalesReport";
import { TaxableSalesReport } from "./sales/TaxableSalesReport";
import { LaborReport } from "./staff/LaborReport";
import { TimeCardReport } from "./staff/TimeCardReport";

/**
 * Page takes the same PageProps whatever the report, so a caller can render an entry without
 * knowing which one it has.
 */
export interface ReportEntry {
  /**
   * The place in the list, counted from 1: Sales Summary is 1 and Invoices is 18. An entry put in
   * the middle shifts the ID of every one after it.
   */
  ID: number;
  label: string;
  icon: string;
  /**
   * The value found under PERMISSIONS.REPORTS, not the key that the tuples write.
   */
  permission: Permission;
  Page: ComponentType<PageProps>;
}

/**
 * Typing the third part as a key of PERMISSIONS.REPORTS makes a misspelt permission a type error.
 * The labels are separate from the titles of the pages: Categories opens a page headed Category
 * Sales.
 */
const entries: [label: string, icon: string, keyof typeof PERMISSIONS.REPORTS, ReportEntry["Page"]][] = [
  ["Sales Summary", "dollar-sign", "SALES_REPORT", SalesReport],
  ["Payment Methods", "credit-card", "PAYMENT_METHODS_REPORT", PaymentMethodsReport],
  ["Product Sales", "shopping-basket", "PRODUCTS_REPORT", ProductsReport],
  ["Categories", "layer-group", "CATEGORY_REPORT", CategorySalesReport],
  ["Discounts", "tags", "DISCOUNTS_REPORT", DiscountReport],
  ["Labor vs Sales", "digging", "LABOR_VS_SALES", LaborReport],
  ["Modifier Sales", "exchange", "MODIFIER_REPORT", ModifierSalesReport],
  ["Ingredient Sales", "carrot", "INGREDIENT_REPORT", IngredientSalesReport],
  ["Inventory Sales", "warehouse", "INVENTORY_REPORT", InventoryReport],
  ["Platform Sales", "exchange", "PLATFORM_REPORT", PlatformReport],
  ["Ticket Type Sales", "ticket", "ORDER_TYPE_REPORT", TicketTypeReport],
  ["Gift Card Sales", "gift-card", "GIFT_CARDS_REPORT", GiftCardReport],
  ["Taxable Sales", "money-check", "TAXES_REPORT", TaxableSalesReport],
  ["Time Cards", "user-clock", "TIME_CARDS_REPORT", TimeCardReport],
  ["Cash Drawers", "money-bill", "CASH_DRAWERS_REPORT", CashDrawerReport],
  ["Cash Flow", "money-bill-alt", "CASH_FLOW_REPORT", CashFlowReport],
  ["Custom Payment Type Tips", "money-bill-wave", "CUSTOM_PAYMENT_TYPE_TIPS_REPORT", CustomPaymentTypeReport],
  ["Invoices", "file-invoice", "INVOICING_REPORT", InvoiceReport],
];

/** Every report, in the order of the side list. */
export const reports: ReportEntry[] = entries.map(([label, icon, permission, Page], at) => ({
  ID: at + 1,
  label,
  icon,
  permission: PERMISSIONS.REPORTS[permission],
  Page,
}));
