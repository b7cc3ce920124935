import dayjs from "dayjs";
import advancedFormat from "dayjs/plugin/advancedFormat";
import customParseFormat from "dayjs/plugin/customParseFormat";
import relativeTime from "dayjs/plugin/relativeTime";

dayjs.extend(advancedFormat); // "Do": 1st, 2nd
dayjs.extend(customParseFormat);
dayjs.extend(relativeTime); // from(now): 5 minutes ago

export { dayjs };

/** "5:30 pm Dec 18th". A narrow column breaks it between the time and the day, and nowhere else. */
export const shownMoment = (time: number): string => dayjs(time).format("h:mm\u00a0a MMM\u00a0Do");

/** The time zone's distance from UTC at that moment, in milliseconds; positive west of it. */
export const getTimezoneMilliOffset = (date: Date): number => date.getTimezoneOffset() * 60_000;
