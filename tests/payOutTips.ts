/*
 * Pays out an employee's tips in two requests: the first fetches the ended timesheets that are not
 * yet blessed, the second blesses them with the sum worked out here. `meanwhile` runs between the
 * two, where a test can change what the payout has already read. A refused request throws.
 */
import type { Employee } from "@/records/shop";
import type { Timesheet } from "@/records/staff";
import type { Demo } from "../demo/server";

/** As the payout's dialog does it, for all of an employee's cards that wait. Answers with the cents. */
export async function payOutTips(demo: Demo, { ID }: Employee, meanwhile = () => {}): Promise<number> {
  const ask = async (path: string, body: object) => {
    const reply = await demo.ask("POST", `team/timesheets/${path}`, body);
    if (!reply.success) throw new Error(reply.message);
    return reply.data;
  };
  const TIMESHEET_IDS = demo.office.timesheets
    .filter(({ EMPLOYEE_ID, DATE_END, DATE_BLESSED }) => EMPLOYEE_ID === ID && DATE_END && !DATE_BLESSED)
    .map((card) => card.ID);
  if (!TIMESHEET_IDS.length) return 0;
  const wanted = { EMPLOYEE_ID: ID, TIMESHEET_IDS };
  const { TIMESHEETS, TIP_CREDIT_DEFICIT } = await ask("bless/fetch", wanted);
  const owed = (card: Timesheet) => card.AMOUNT_TIPS - card.AMOUNT_TIPS_PAYED;
  // Cards that still owe 300 and 200 cents, with a deficit of 50, make 550.
  const TIP_AMOUNT = TIMESHEETS.reduce((all: number, card: Timesheet) => all + owed(card), TIP_CREDIT_DEFICIT);
  meanwhile();
  await ask("bless", { ...wanted, TIP_AMOUNT });
  return TIP_AMOUNT;
}
