// The time clock's requests. What they change reaches the store by the back office's events.
import type { ChecklistInstance } from "@/records/checklists";
import type { Cents, Time } from "@/records/common";
import type { Break, ClockValidation, OfflineTimeStamp, OpenCard, Timesheet } from "@/records/staff";
import { listOf } from "./fillGaps";
import { request } from "./request";

export const validatePunch = (PIN: string) => request<ClockValidation>("team/clock/validate", "POST", { PIN });

export const fetchOpenCard = (ID: number) => request<OpenCard>(`team/time/card/${ID}`);

/** `URL` is the address of the punch's photo. */
export const clockIn = (body: { EMPLOYEE_ROLE_ID: number | null; PIN: string; URL?: string | null }) =>
  request<Timesheet>("team/clock/in", "POST", body);

export const clockOut = (body: { TIME_CARD_ID: number; PIN: string; URL?: string | null }) =>
  refusingDrivers(request<Timesheet>("team/clock/out", "POST", body));

/** Clocks out who has an open card, and in who hasn't. */
export const punch = (body: { PIN: string; EMPLOYEE_ROLE_ID?: number }) =>
  refusingDrivers(request("team/clock", "POST", body));

/** A driver who can't leave yet is told so by a refusal or in a reply. Callers get the refusal either way. */
async function refusingDrivers<Reply>(asked: Promise<Reply>): Promise<Reply> {
  const reply = await asked;
  const { NEEDS_DELIVERY, NEEDS_CASH } = (reply ?? {}) as Record<string, unknown>;
  if (NEEDS_DELIVERY || NEEDS_CASH) throw { success: false, error: "DELIVERY_DRIVER_ACTIVE" };
  return reply;
}

/** Answers with the card that it has opened or closed. What the device has noted for itself stays here. */
export const sendTimeStamp = ({ SENT: _, REFUSED: __, ...stamp }: OfflineTimeStamp) =>
  request<Timesheet | null>("team/clock/offline", "POST", stamp);

export const fetchRoleChecklists = (role: number) =>
  listOf(request<ChecklistInstance[]>(`checklists/${role}/instance`));

export const startBreak = (EMPLOYEE_ID: number, BREAK_OPTION_ID: number) =>
  request<Break>("team/break", "POST", { EMPLOYEE_ID, BREAK_OPTION_ID });

export const endBreak = async (ID: number): Promise<Break | undefined> =>
  (await request<Break[] | null>(`team/break/clock/${ID}`, "PATCH"))?.[0];

export const correctBreak = (ID: number, body: { DATE_START: Time; DATE_END: Time; IS_PAID: boolean }) =>
  request<Break>(`team/break/${ID}`, "PATCH", body);

/** Takes the card with its new times, and a manager's PIN. */
export const correctCard = ({ ID, EMPLOYEE_ID, DATE_START, DATE_END, RATE, ROLE_ID }: Timesheet, PIN: string) =>
  request<Timesheet>(`team/timesheet/${ID}`, "PATCH", { EMPLOYEE_ID, DATE_START, DATE_END, RATE, ROLE_ID, PIN });

export interface CardsToPay {
  EMPLOYEE_ID: number;
  TIMESHEET_IDS: number[];
}

export const fetchTips = (body: CardsToPay) =>
  request<{ TIMESHEETS?: Timesheet[]; TIP_CREDIT_DEFICIT?: Cents }>("team/timesheets/bless/fetch", "POST", body, {
    isLong: true,
  });

export const payOutTips = (body: CardsToPay & { TIP_AMOUNT: Cents; CASHBOX_MANAGEMENT_ID: number | null }) =>
  request("team/timesheets/bless", "POST", body);
