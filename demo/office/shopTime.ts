import utc from "dayjs/plugin/utc";
import { DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { FIRST_HOUR } from "@/values/businessDay";
import { dayjs } from "@/values/dates";
import { findLocation } from "../call";

dayjs.extend(utc);

const clocks = new Map<string, Intl.DateTimeFormat>();
const offsets = new Map<string, number>();
const QUARTER = 15 * MINUTE; // the clocks of the world change only between two of them

/**
 * What the clock on a location's wall shows at that moment, wherever the server runs. It is written as the UTC time that
 * looks the same: 8 PM in the café is 20:00 there.
 */
export function shopTime(time: Time, location: number): Time {
  const zone = findLocation(location)?.TIMEZONE ?? "UTC";
  const quarter = Math.floor(time / QUARTER) * QUARTER;
  const key = `${zone} ${quarter}`;
  const offset = offsets.get(key) ?? readClock(zone, quarter) - quarter;
  offsets.set(key, offset);
  return time + offset;
}

function readClock(timeZone: string, time: Time): Time {
  const numbers = { year: "numeric", month: "numeric", day: "numeric", hour: "numeric", minute: "numeric" } as const;
  const clock = clocks.get(timeZone) ?? new Intl.DateTimeFormat("en-US", { timeZone, hourCycle: "h23", ...numbers });
  clocks.set(timeZone, clock);
  const parts = Object.fromEntries(clock.formatToParts(time).map(({ type, value }) => [type, Number(value)]));
  return Date.UTC(parts.year!, parts.month! - 1, parts.day, parts.hour, parts.minute);
}

/** When a location's clock showed this hour, so many days ago by the server's date. */
export function atShopTime(location: number, ago: number, hour: number, minute = 0): Time {
  const today = new Date();
  return whenShown(Date.UTC(today.getFullYear(), today.getMonth(), today.getDate() - ago, hour, minute), location);
}

/** When a location's clock showed this `shopTime`. */
export function whenShown(shown: Time, location: number): Time {
  const near = 2 * shown - shopTime(shown, location);
  return shown + near - shopTime(near, location);
}

/** To write a `shopTime`, or to reckon with it. */
export const readShopTime = (time: Time) => dayjs.utc(time);

/** Its date there, as a midnight of UTC. */
export const shopDay = (time: Time, location: number): Time => Math.floor(shopTime(time, location) / DAY) * DAY;

/** The same of its business day, which begins at five in the morning. */
export const businessDay = (time: Time, location: number): Time =>
  Math.floor((shopTime(time, location) - FIRST_HOUR * HOUR) / DAY) * DAY;
