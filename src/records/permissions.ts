import type { Employee } from "./shop";

/** What an employee may do, as the back office's permission editor shows it. The back office knows it by its `id`. */
export interface Permission {
  id: string;
  label: string;
  description: string;
}

/**
 * Whether the employee holds one of the wanted permissions, or one that includes it. Each may be an entry of
 * `PERMISSIONS` or its id. An admin may do anything.
 */
export function isEmployeePermitted(
  employee: Pick<Employee, "PERMISSIONS"> | null | undefined,
  wanted: Permission | string | readonly (Permission | string)[],
): boolean {
  const held = new Set(employee?.PERMISSIONS);
  if (held.has(PERMISSIONS.ADMIN.FULL.id)) return true;
  return [wanted].flat().some((permission) => {
    const id = typeof permission === "string" ? permission : permission.id;
    return [FULL_PERMISSIONS[id] ?? [], id].flat().some((candidate) => held.has(candidate));
  });
}

const permission = (id: string, label: string, description: string): Permission => ({ id, label, description });
const tab = (id: string, label: string) => permission(id, label, `Gives employee access to the whole ${label} Tab.`);
/** Permissions that open one page of a tab. */
const pages =
  (tabName: string) =>
  (id: string, label: string, page = label) =>
    permission(id, label, `Gives employee access to the ${page} page under the ${tabName} Tab.`);

const shop = pages("Shop");
const sales = pages("Sales");
const team = pages("Team");
const marketing = pages("Marketing");
const operations = pages("Operations");
const reports = pages("Reports");
const finance = pages("Finance");

/** Every permission by its group. A group's `FULL` includes all others of the group. */
export const PERMISSIONS = {
  ADMIN: {
    FULL: permission(
      "ADMIN_FULL",
      "Admin",
      "Gives employee access to entire Partner Dashboard. Should only be given to employees/owners who should be able to access all aspects of the dashboard.",
    ),
  },
  SHOP: {
    FULL: tab("SHOP_FULL", "Shop"),
    MY_SHOP_FULL: shop("MY_SHOP_FULL", "My Shop"),
    WEBSITES: shop("WEBSITES_FULL", "Websites"),
    DEVICES_FULL: shop("DEVICES_FULL", "Devices"),
  },
  SALES: {
    FULL: tab("SALES_FULL", "Sales"),
    MENU_FULL: sales("MENU_FULL", "Menu Full", "Menu"),
    MENU_SYNC_FULL: sales("MENU_SYNC_FULL", "Menu Sync"),
    TICKETS_FULL: sales("TICKET_FULL", "Tickets"),
    CHECKOUT_FLOW_FULL: sales("CHECKOUT_FLOW_FULL", "Checkout Flow"),
    DISCOUNTS_FULL: sales("DISCOUNTS_FULL", "Discounts"),
    REFUNDS_FULL: permission(
      "REFUNDS_FULL",
      "Refunds",
      "Allows employee to refund and void ticket on the Point of Sale.",
    ),
    TAGS_FULL: sales("TAGS_FULL", "Tags"),
    TIP_MANAGEMENT_FULL: permission("POS_TIP_MANAGEMENT", "Tips", "Gives employee access to Tip Management."),
    TABLE_FULL: sales("TABLE_FULL", "Tables"),
    ECOMMERCE_FULL: sales("ECOMMERCE_FULL", "Ecommerce"),
    TABLE_EDITING: sales("TABLE_EDITING", "Table Editing"),
  },
  TEAM: {
    FULL: tab("TEAM_FULL", "Team"),
    PAY_RATES_FULL: permission(
      "PAY_RATES_FULL",
      "Pay Rates",
      "Gives employee access to view Pay Rates. Only employees with this permission or the Admin permission will be able to access how other employees are paid. If this role (or Admin) is not enabled, all employee pay related information will be hidden.",
    ),
    GIFT_CARDS_EDIT_FULL: team("GIFT_CARDS_EDIT_FULL", "Edit Gift Cards"),
    APPROVALS_FULL: team("APPROVALS_FULL", "Approvals"),
    APPROVALS_TIME_CARDS: team("APPROVALS_TIME_CARDS", "Time Card Approvals"),
    APPROVALS_TIME_OFF: team("APPROVALS_TIME_OFF", "Time Off Approvals"),
    APPROVALS_TRADE_REQUESTS: team("APPROVALS_TRADE_REQUESTS", "Trade Request Approvals"),
    APPROVALS_OPEN_SHIFT_REQUESTS: team("APPROVALS_OPEN_SHIFT_REQUESTS", "Open Shift Request Approvals"),
    MY_TEAM_FULL: team("MY_TEAM_FULL", "My Team"),
    ROLES_FULL: team("ROLES_FULL", "Roles"),
    SCHEDULING_FULL: team("SCHEDULING_FULL", "Scheduling"),
    TIME_FULL: team("TIME_FULL", "Time Cards"),
    POLICIES_FULL: team("POLICIES_FULL", "Policies"),
    MEMOS_FULL: team("MEMOS_FULL", "Memos"),
    EMPLOYEE_FILES_FULL: team("EMPLOYEE_FILES_FULL", "Employee Files"),
    TAX_TOGGLE_FULL: permission(
      "TAX_TOGGLE_FULL",
      "Tax Toggle",
      "Gives the employee access to the tax toggle if it is PIN protected.",
    ),
    EDIT_MODE_FULL: permission(
      "EDIT_MODE_FULL",
      "Edit Mode",
      "Gives the employee access to edit mode on the POS if it is PIN protected.",
    ),
    SETTINGS_PAGE_FULL: permission(
      "SETTINGS_PAGE_FULL",
      "Settings Page",
      "Gives the employee access to the settings page on the POS if it is PIN protected.",
    ),
    DISCOUNTS_APPLY: permission(
      "DISCOUNTS_APPLY",
      "Apply Discounts",
      "Gives the employee access to apply discounts on the POS if it is PIN protected.",
    ),
    ONBOARDING_FULL: team("ONBOARDING_FULL", "Onboarding"),
    I9_FULL: team("I9_FULL", "I-9 Forms"),
    MOBILE_CLOCK: team("MOBILE_CLOCK", "Mobile Clock"),
  },
  MARKETING: {
    FULL: tab("MARKETING_FULL", "Marketing"),
    CAMPAIGNS_FULL: marketing("CAMPAIGNS_FULL", "Campaigns"),
    PROMOTIONS_FULL: marketing("PROMOTIONS_FULL", "Promotions"),
    LOYALTY_FULL: marketing("LOYALTY_FULL", "Loyalty"),
    GIFT_CARDS_FULL: marketing("GIFT_CARDS_FULL", "Gift Cards"),
    PATRONS_FULL: marketing("PATRONS_FULL", "Patrons"),
    FUNDRAISERS_FULL: marketing("FUNDRAISERS_FULL", "Fundraisers"),
    NEWS_FULL: marketing("NEWS_FULL", "News"),
    EVENTS_FULL: marketing("EVENTS_FULL", "Events"),
  },
  OPERATIONS: {
    FULL: tab("OPERATIONS_FULL", "Operations"),
    CASH_FULL: operations("CASH_FULL", "Cash Management"),
    TIPS_FULL: operations("TIPS_FULL", "Tips"),
    INGREDIENTS_FULL: operations("INGREDIENTS_FULL", "Ingredients"),
    LABELS_FULL: operations("LABELS_FULL", "Labels"),
    CHECKLISTS_FULL: operations("CHECKLISTS_FULL", "Checklists"),
    INVENTORY_FULL: operations("INVENTORY_FULL", "Inventory"),
    INVOICES_FULL: operations("INVOICES_FULL", "Invoices"),
    SUPPORT_TEXTS_FULL: operations("SUPPORT_TEXTS_FULL", "Support Texts"),
  },
  REPORTS: {
    FULL: tab("REPORTS_FULL", "Reports"),
    SALES_REPORT: reports("SALES_REPORT", "Sales Summary Report", "Sales"),
    PAYMENT_METHODS_REPORT: reports("PAYMENT_METHODS_REPORT", "Payment Methods Report", "Payment Methods"),
    PRODUCTS_REPORT: reports("PRODUCTS_REPORT", "Products Report", "Products"),
    MODIFIER_REPORT: reports("MODIFIER_REPORT", "Modifier Report", "Modifiers"),
    INGREDIENT_REPORT: reports("INGREDIENT_REPORT", "Ingredient Report", "Ingredients"),
    INVENTORY_REPORT: reports("INVENTORY_REPORT", "Inventory Report", "Inventory"),
    CATEGORY_REPORT: reports("CATEGORY_REPORT", "Category Report", "Categories"),
    PLATFORM_REPORT: reports("PLATFORM_REPORT", "Platform Report", "Platforms"),
    ORDER_TYPE_REPORT: reports("ORDER_TYPE_REPORT", "Order Type Report", "Order Types"),
    GIFT_CARDS_REPORT: reports("GIFT_CARDS_REPORT", "Gift Cards Report", "Gift Cards"),
    TIME_CARDS_REPORT: reports("TIME_CARDS_REPORT", "Time Cards Report", "Time Cards"),
    TAXES_REPORT: reports("TAXES_REPORT", "Taxes Report", "Taxes"),
    DISCOUNTS_REPORT: reports("DISCOUNTS_REPORT", "Discounts Report", "Discounts"),
    LABOR_VS_SALES: reports("LABOR_VS_SALES_REPORT", "Labor vs Sales Report", "Labor vs Sales"),
    CASH_DRAWERS_REPORT: reports("CASH_DRAWERS_REPORT", "Cash Drawers Report", "Cash Drawers"),
    CASH_FLOW_REPORT: reports("CASH_FLOW_REPORT", "Cash Flow Report", "Cash Flow"),
    CUSTOM_PAYMENT_TYPE_TIPS_REPORT: reports(
      "CUSTOM_PAYMENT_TYPE_TIPS_REPORT",
      "Custom Payment Type Tips Report",
      "Custom Payment Type Tips",
    ),
    INVOICING_REPORT: reports("INVOICING_REPORT", "Invoicing Report", "Invoicing"),
  },
  FINANCE: {
    FULL: tab("FINANCE_FULL", "Finance"),
    BANKING_FULL: finance("BANKING_FULL", "Instant Cash & Payouts"),
    ACCOUNTING_FULL: finance("ACCOUNTING_FULL", "Accounting"),
    PAYROLL_FULL: finance("PAYROLL_FULL", "Payroll"),
  },
};

/** By permission id, the permissions that include it. */
const FULL_PERMISSIONS: Record<string, string | string[]> = {
  ...Object.fromEntries(
    Object.values(PERMISSIONS).flatMap(({ FULL, ...others }) => Object.values(others).map(({ id }) => [id, FULL.id])),
  ),
  APPROVALS_TIME_CARDS: ["APPROVALS_FULL", "TEAM_FULL"],
  APPROVALS_TIME_OFF: ["APPROVALS_FULL", "TEAM_FULL"],
  APPROVALS_TRADE_REQUESTS: ["APPROVALS_FULL", "TEAM_FULL"],
  APPROVALS_OPEN_SHIFT_REQUESTS: ["APPROVALS_FULL", "TEAM_FULL"],
};
