import { type Cents, DAY, type Flag, MINUTE, type Time } from "./common";
import type { Employee } from "./shop";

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
  /** A driver's: six hexadecimal digits without "#". */
  COLOR?: string;
  APPROVED?: Flag;
  BREAKS?: Break[];
  /** 1: works as a delivery driver. */
  DELIVERY?: Flag;
}

/** The pickers choose whole minutes, the punches are to the millisecond: compare their times by this. */
export const minuteOf = (time: Time): number => Math.floor(time / MINUTE);

/** The back office cuts a longer card at 24 hours. */
export const isShortened = ({ DATE_START, DATE_END }: Timesheet): boolean =>
  DATE_END != null && Math.trunc((DATE_END - DATE_START) / MINUTE) === DAY / MINUTE;

/** A scheduled shift. */
export interface Shift {
  ID?: number;
  EMPLOYEE_ID: number;
  EMPLOYEE_ROLE_ID: number;
  ROLE_NAME?: string;
  DATE_START: Time;
  DATE_END: Time;
  NOTES?: string | null;
}

/** What the employee behind a PIN may do at the time clock. */
export interface ClockValidation {
  employee: Employee;
  /** The open ones. */
  cards: Timesheet[];
  roles: EmployeeRole[];
  breakOptions: BreakOption[];
  /** Today's. */
  shift: Omit<Shift, "EMPLOYEE_ID"> | null;
}

/** An open card, with all that can be done with it. */
export interface OpenCard extends Pick<ClockValidation, "employee" | "roles" | "breakOptions"> {
  card: Timesheet;
}

/** A clock punch made without a connection. Only the back office knows whether it starts a shift or ends one. */
export interface OfflineTimeStamp {
  /** As it was typed. With the time it tells one stamp from another. */
  PIN: string;
  TIMESTAMP: Time;
  /** Null: the device knew no role. */
  EMPLOYEE_ROLE_ID: number | null;
  /** It was held back once, because it may overlap a time card. */
  DUPLICATE_WARNING?: true;
  /** It has left, and no answer came: it may have been counted. `CARD_ID` is the card that was open then. */
  SENT?: { CARD_ID: number | null };
  /** The back office said no to it. */
  REFUSED?: true;
}

export const stampKey = ({ PIN, TIMESTAMP }: OfflineTimeStamp): string => `${TIMESTAMP} ${PIN}`;

/** Any of these lets an employee approve what others do at the time clock. */
export const MANAGER_PERMISSIONS = ["TEAM_FULL", "POS_TIP_MANAGEMENT", "TIME_FULL"];
/** Any of these lets an employee handle tips. */
export const TIP_PERMISSIONS = ["TEAM_FULL", "POS_TIP_MANAGEMENT"];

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
  PAYINS?: CashDrawerEvent[];
  /** By which `PAYIN_INSERT` names it. */
  MANAGEMENT_ID?: number;
  CASH_SALES?: { TOTAL_COLLECTED: Cents };
  PAYIN_TOTAL?: Cents;
}

/** A drawer with what went in and out, each under two names. */
export interface DrawerDetail extends Pick<CashDrawer, "CASH_SALES"> {
  CASHBOX: CashDrawer;
  cashbox: CashDrawer;
  PAYINS?: CashDrawerEvent[];
  payins?: CashDrawerEvent[];
}

/** An order that a driver carried while a bank was open. */
export interface DriverBankOrder {
  ID: number;
  NAME: string;
  /** With the tip. */
  TOTAL: Cents;
  TIP: Cents;
  /** What the driver earns for it. */
  DELIVERY_COMPENSATION: Cents;
  /** 1: the driver took its cash. */
  PAY_AT_DOOR: Flag;
  DAILY_TAB_ID?: number | null;
  TRANSACTION_TYPE?: number | null;
  OTHER_NAME?: string | null;
}

/** Says which drawers a bank gets. */
export interface StoreBankTemplate {
  ID: number;
  NAME: string;
  /** What has to be done before a bank closes. A checklist's `UNIQUE_ID` begins with "check_". */
  DEPENDENCIES?: { DEPENDEE: { ID: number; UNIQUE_ID: string } }[] | null;
}

/** A business day's bank of drawers. */
export interface StoreBank {
  ID: number;
  DATE_OPEN: Time;
  DATE_CLOSE: Time | null;
  AMOUNT_DEPOSIT: Cents | null;
  DEPOSIT_EMPLOYEE_NAME?: string | null;
  TEMPLATE?: StoreBankTemplate | null;
  cashDrawers: CashDrawer[];
  payins: CashDrawerEvent[];
}
