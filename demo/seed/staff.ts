/*
 * Provides the staff data that the other seeds start from: settings, a blank time card, today's
 * shifts and the kinds of break. `newCard` leaves the end, the tips and the approval empty or
 * zero, and `seedStaffHistory` lays the finished day over such a card. Shifts are placed around
 * the current hour but kept inside the shop's day.
 */
import { DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import type { Employee } from "@/records/shop";
import type { BreakOption, EmployeeRole, Shift, Timesheet } from "@/records/staff";
import { shopDay, whenShown } from "../office/shopTime";

/** No settings page sets most of these. */
export const staffSettings = {
  REQUIRE_TIME_CARD_BLESSINGS: "1",
  LOCATION_BASED_CASH_DRAWERS: "1",
  DEFAULT_CASH_AMOUNT: "20000",
  CASH_DRAWER_VERIFICATION_ENABLED: "1",
  CLOCK_IN_TAKE_IMAGE: "1",
  TIME_CARDS_CALCULATE_OVERTIME: "1",
  TIP_CALCULATION_METHOD: "DAILY",
};

/** A card that has just been opened. */
export const newCard = (
  ID: number,
  employee: Employee,
  DATE_START: Time,
  role: EmployeeRole = employee.EMPLOYEE_ROLES[0]!,
): Timesheet => ({
  ID,
  EMPLOYEE_ID: employee.ID,
  FULL_NAME: employee.FULL_NAME,
  ROLE_ID: role.ROLE_ID,
  ROLE_NAME: role.ROLE_NAME,
  RATE: role.RATE,
  DATE_START,
  DATE_END: null,
  AMOUNT_MINUTES: 0,
  AMOUNT_TIPS: 0,
  AMOUNT_TIPS_PAYED: 0,
  DATE_BLESSED: null,
  APPROVED: 0,
  BREAKS: [],
  DELIVERY: 0,
});

/** Two have begun, and the cook is still to come. */
export function todaysShifts(now: Time): Shift[] {
  const { manager, barista, cook } = exampleEmployees;
  // `setMinutes` returns the timestamp of the full hour: 14:25 becomes 14:00.
  const hour = new Date(now).setMinutes(0, 0, 0);
  const today = shopDay(now, exampleLocation.ID);
  // At 14:25 the early shift starts at 12:00 and the late one at 16:00. At 1:10 the early one
  // would fall on the day before, so it starts at 0:01 instead.
  const early = Math.max(hour - 2 * HOUR, whenShown(today + MINUTE, exampleLocation.ID));
  // The same limit at the other end: at 23:15 the late shift starts at 23:59.
  const late = Math.min(hour + 2 * HOUR, whenShown(today + DAY - MINUTE, exampleLocation.ID));
  // The shift takes the employee's ID as its own, so there can be just one for each employee. The
  // role is the first one they have.
  const shift = ({ ID, EMPLOYEE_ROLES: [role] }: Employee, DATE_START: Time, NOTES = ""): Shift => ({
    ID,
    EMPLOYEE_ID: ID,
    EMPLOYEE_ROLE_ID: role!.ID,
    ROLE_NAME: role!.ROLE_NAME,
    DATE_START,
    DATE_END: DATE_START + 8 * HOUR,
    NOTES,
  });
  return [shift(manager, early), shift(barista, early), shift(cook, late, "The library's sandwiches come first.")];
}

/**
 * `seedCards` picks lunch by its position, so it has to stay second.
 */
export const exampleBreakOptions: BreakOption[] = [
  { ID: 1, NAME: "Rest", AMOUNT_MINUTES: 10, IS_PAID: 1 },
  { ID: 2, NAME: "Lunch", AMOUNT_MINUTES: 30, IS_PAID: 0 },
];
