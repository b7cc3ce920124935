/** When work counts as overtime. */
export interface OvertimeRules {
  /** Beyond forty hours in a work week. */
  WEEKLY?: true;
  /** Beyond eight hours in a day. */
  DAILY?: true;
  /** Beyond twelve hours in a day, at twice the rate. */
  DAILY_DOUBLE?: true;
  /** All of a work week's seventh day of work. */
  SEVENTH_DAY?: true;
}

const states = (codes: string, rules: OvertimeRules) =>
  Object.fromEntries(codes.split(" ").map((code) => [code, rules]));

/** By the postal code of a state. */
export const STATE_OVERTIME_RULES: Record<string, OvertimeRules | undefined> = {
  ...states("AL AZ AR CT DE DC FL GA HI ID IL IN IA KS LA ME MD MA MI MN MS MO MT", { WEEKLY: true }),
  ...states("NE NH NJ NM NY NC ND OH OK OR PA RI SC SD TN TX UT VT VA WA WV WI WY", { WEEKLY: true }),
  ...states("AK CO NV", { WEEKLY: true, DAILY: true }),
  KY: { WEEKLY: true, SEVENTH_DAY: true },
  CA: { WEEKLY: true, DAILY: true, DAILY_DOUBLE: true, SEVENTH_DAY: true },
};
