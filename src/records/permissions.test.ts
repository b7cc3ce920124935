import { isEmployeePermitted, PERMISSIONS } from "./permissions";

const { SALES, REPORTS } = PERMISSIONS;

test.each([
  [["SALES_FULL"], "MENU_FULL", true],
  [["SALES_FULL"], SALES.TIP_MANAGEMENT_FULL, true],
  [["SALES_FULL"], "TEAM_FULL", false],
  [["APPROVALS_FULL"], "APPROVALS_TIME_OFF", true],
  [["TEAM_FULL"], "APPROVALS_TIME_OFF", true],
  [["APPROVALS_TIME_OFF"], "APPROVALS_FULL", false],
  [["REPORTS_FULL"], [REPORTS.SALES_REPORT, "PAY_RATES_FULL"], true],
  [["REPORTS_FULL"], "TIME_FULL", false],
  [["ADMIN_FULL"], [], true],
  [["SHOP_FULL"], [], false],
  [undefined, "MENU_FULL", false],
])("whoever holds %j may do %j: %s", (held, wanted, isPermitted) => {
  expect(isEmployeePermitted({ PERMISSIONS: held }, wanted)).toBe(isPermitted);
});

test("nobody may do nothing", () => expect(isEmployeePermitted(null, [])).toBe(false));
