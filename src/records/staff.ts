import type { Cents, Flag, Time } from "./common";

/** A role that an employee may clock in as. */
export interface EmployeeRole {
  ID: number;
  ROLE_ID: number;
  ROLE_NAME: string;
  /** Cents an hour. */
  RATE: Cents;
}

export interface Break {
  ID: number;
  EMPLOYEE_ID: number;
  TIMESHEET_ID: number;
  BREAK_OPTION_ID: number;
  BREAK_OPTION?: BreakOption;
  DATE_START: Time;
  DATE_END: Time | null;
  IS_PAID: Flag;
}

export interface BreakOption {
  ID: number;
  NAME: string;
  AMOUNT_MINUTES: number;
  IS_PAID: Flag;
}

/** A time card: one shift of one employee in one role. */
export interface Timesheet {
  ID: number;
  EMPLOYEE_ID: number;
  FULL_NAME: string;
  ROLE_ID: number;
  ROLE_NAME: string;
  RATE: Cents;
  DATE_START: Time;
  /** Null while on shift. */
  DATE_END: Time | null;
  AMOUNT_MINUTES: number;
  AMOUNT_TIPS: Cents;
  AMOUNT_TIPS_PAYED: Cents;
  DATE_BLESSED: Time | null;
  APPROVED?: Flag;
  BREAKS?: Break[];
  /** 1: works as a delivery driver. */
  DELIVERY?: Flag;
}

/** A scheduled shift. */
export interface Shift {
  ID?: number;
  EMPLOYEE_ID: number;
  EMPLOYEE_ROLE_ID: number;
  DATE_START: Time;
  DATE_END: Time;
}

/** Cash tips paid into the tip bucket. */
export interface TipBucket {
  ID: number;
  AMOUNT: Cents;
  EMPLOYEE_NAME: string;
  DEVICE_NAME: string | null;
  DATE_CREATED: Time;
  STORE_BANK_ID: number | null;
}

/** Money put into a drawer (positive) or taken out of it (negative). */
export interface CashDrawerEvent {
  ID?: number;
  AMOUNT: Cents;
  NOTES: string | null;
  FULL_NAME?: string | null;
  DATE_SENT?: Time;
  MANAGEMENT_ID?: number;
}

/** One drawer from opening to close; with an `EMPLOYEE_ID` it is a driver's bank. */
export interface CashDrawer {
  ID: number;
  /** Null: a drawer of the whole location. */
  DEVICE_ID: number | null;
  DEVICE_NAME?: string | null;
  EMPLOYEE_ID: number | null;
  EMPLOYEE_NAME?: string | null;
  DATE_OPEN: Time | null;
  DATE_CLOSE: Time | null;
  DATE_VERIFIED: Time | null;
  AMOUNT_OPEN: Cents;
  AMOUNT_CLOSE: Cents | null;
  AMOUNT_VERIFIED?: Cents | null;
  AMOUNT_EXPECTED: Cents | null;
  CASH_REMAINING: Cents | null;
  OPEN_EMPLOYEE_NAME?: string | null;
  CLOSE_EMPLOYEE_NAME?: string | null;
  PAYINS: CashDrawerEvent[];
  /** By which `PAYIN_INSERT` names it. */
  MANAGEMENT_ID?: number;
  CASH_SALES?: { TOTAL_COLLECTED: Cents };
  PAYIN_TOTAL?: Cents;
}

/** A business day's bank of drawers. */
export interface StoreBank {
  ID: number;
  DATE_OPEN: Time;
  DATE_CLOSE: Time | null;
  AMOUNT_DEPOSIT: Cents | null;
  DEPOSIT_EMPLOYEE_NAME?: string | null;
  cashDrawers: CashDrawer[];
  payins: CashDrawerEvent[];
}
