// The drawers, the store banks, and the tips that came with the custom payment types.
import type { CashDrawers, CashFlow, CustomTypeTips, DrawerFigures } from "@/records/reports";
import { addUp, dateTime, money, plain } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

export const CashDrawerReport = (page: PageProps) => (
  <ReportPage<CashDrawers>
    {...page}
    title="Cash Drawers"
    url="report/cashdrawers"
    formatData={({ BREAKDOWN, TOTALS }) =>
      BREAKDOWN || TOTALS ? [...(BREAKDOWN ?? []).map(drawerRow), { ...TOTALS, DEVICE_NAME: "Totals" }] : []
    }
    formatColumns={() => [
      plain("Device", "DEVICE_NAME"),
      dateTime("Date Opened", "DATE_OPEN", 200),
      money("Opening Amount", "AMOUNT_OPEN"),
      money("Cash Sales", "TOTAL_COLLECTED"),
      money("Paid In/Out", "PAYIN_TOTAL"),
      money("Expected Amount", "AMOUNT_EXPECTED"),
      money("Closing Amount", "AMOUNT_CLOSE"),
      money("Difference", "DIFFERENCE"),
      money("Deposit", "AMOUNT_DEPOSIT"),
      dateTime("Date Closed", "DATE_CLOSE", 200),
      plain("Status", "STATUS"),
    ]}
  />
);

function drawerRow(drawer: DrawerFigures) {
  const { AMOUNT_CLOSE, AMOUNT_EXPECTED, DIFFERENCE } = drawer;
  const named = { ...drawer, DEVICE_NAME: drawer.DEVICE_NAME || "Location Based Drawer" };
  if (AMOUNT_CLOSE == null) return { ...named, STATUS: "Open", DIFFERENCE: null };
  return { ...named, STATUS: "Close", DIFFERENCE: DIFFERENCE ?? AMOUNT_CLOSE - (AMOUNT_EXPECTED ?? 0) };
}

export const CashFlowReport = (page: PageProps) => (
  <ReportPage<CashFlow>
    {...page}
    title="Cash Flow"
    url="report/cashflow"
    formatData={({ storeBanks, totals }) => [...(storeBanks ?? []), { ...totals }]}
    formatColumns={() => [
      money("Starting Cash", "AMOUNT_OPEN"),
      money("Pay In / Out", "PAYIN_TOTAL"),
      money("Cash Sales", "CASH_SALES"),
      money("Expected in Drawer", "AMOUNT_EXPECTED"),
      money("Cash Retained", "CASH_REMAINING"),
      money("Amount Close", "AMOUNT_CLOSE"),
      money("Excess Cash on Hand", "OPEN_CLOSE_DIFFERENCE"),
      money("Bank Pay In / Out", "BANK_PAYIN_TOTAL"),
      money("Expected Deposit", "EXPECTED_DEPOSIT"),
      money("Actual Deposit", "AMOUNT_DEPOSIT"),
      money("Deposit Differential", "DEPOSIT_DIFFERENTIAL"),
    ]}
  />
);

export const CustomPaymentTypeReport = (page: PageProps) => (
  <ReportPage<CustomTypeTips[]>
    {...page}
    title="Custom Payment Type Tips"
    url="report/custom"
    formatData={(types) => [...types, { NAME: "Total", ...addUp(types, ["AMOUNT_TIPS"]) }]}
    formatColumns={() => [plain("Payment Type", "NAME"), money("Tip", "AMOUNT_TIPS", 300)]}
  />
);
