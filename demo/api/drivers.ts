// Who drives, and the cash that they carry.
import { type Call, Refusal, type Routes } from "../call";
import { bankOf, findDriver, listBankOrders, openBank, openRunOf, settleBank } from "../office/drivers";
import { settingsOf } from "../office/settings";
import { byPin, openCardOf } from "../office/staff";
import { colorOf } from "./dispatch";

/**
 * Turns an employee's open timesheet into a driver's and back, by setting DELIVERY on it. Where
 * the location's settings ask for banking, a bank is opened along with it. Clocking out is refused
 * during a run and settles the bank first.
 */
export const driverRoutes: Routes = {
  "POST delivery/driver": (call) => {
    const { office, location, tell } = call;
    const card = openCardOf(office, employeeOf(call));
    // Also refuses an employee without an open card, for whom the left side is undefined.
    if (card?.LOCATION_ID !== location.ID) throw new Refusal("TIMESHEET_INVALID");
    if (card.DELIVERY) throw new Refusal("DRIVER_ACTIVE", `${card.FULL_NAME} is a driver already.`);
    if (String(settingsOf(office, location.ID).DRIVER_BANKING) === "1") openBank(call, card);
    tell("DRIVER_CLOCK_IN", office.timesheets.put({ ...card, DELIVERY: 1, COLOR: colorOf(call) }));
  },

  /** With a bank it takes two calls: the first one only says what there is to settle. */
  "DELETE delivery/driver": (call) => {
    const { office, body, tell } = call;
    const driver = findDriver(call, employeeOf(call));
    if (openRunOf(office, driver)) throw new Refusal("RUN_ACTIVE", `${driver.FULL_NAME} is still on a run.`);
    const bank = bankOf(call, driver);
    // Only a missing AMOUNT asks the question; 0 is an answer and goes on to settle. Nothing has
    // been changed up to here.
    if (bank && body.AMOUNT === undefined) {
      return {
        NEEDS_CASH: true,
        DRAWER: { ...bank, ORDERS: listBankOrders(call, driver.EMPLOYEE_ID, bank.DATE_OPEN!) },
      };
    }
    if (bank) settleBank(call, bank);
    // The card is fetched again, so that anything settleBank wrote on it isn't overwritten by the
    // earlier copy.
    tell("DRIVER_CLOCK_OUT", office.timesheets.put({ ...findDriver(call, driver.EMPLOYEE_ID), DELIVERY: 0 }));
    return { NEEDS_CASH: false };
  },

  "POST delivery/driver/bank/:employee": (call) =>
    listBankOrders(call, Number(call.param("employee")), call.number("DATE_START"), call.number("DATE_END")),
};

function employeeOf({ office, body }: Call): number {
  const employee = byPin(office, String(body.PIN));
  if (!employee) throw new Refusal("EMPLOYEE_INVALID", "Nobody has this PIN.");
  return employee.ID;
}
