import Fuse from "fuse.js";
import { officeTime } from "@/backoffice/officeTime";
import type { Time } from "@/records/common";
import type { SupportText } from "@/records/shop";
import { dayjs } from "@/values/dates";

/** The texts with one customer, the oldest first. */
export interface Thread {
  /** The phone number. */
  ID: string;
  DATE_LAST_SENT: Time;
  data: SupportText[];
}

/** The one with the latest text comes first. */
export function toThreads(texts: SupportText[]): Thread[] {
  const byPhone = new Map<string, SupportText[]>();
  for (const text of texts) byPhone.get(text.PHONE)?.push(text) ?? byPhone.set(text.PHONE, [text]);
  return [...byPhone]
    .map(([ID, data]) => ({ ID, DATE_LAST_SENT: data.at(-1)!.DATE_CREATED, data }))
    .sort((a, b) => b.DATE_LAST_SENT - a.DATE_LAST_SENT);
}

export const countUnread = ({ data }: Thread) => data.filter(({ DATE_CLOSED }) => !DATE_CLOSED).length;

/** Those whose number holds the digits, or in which somebody has a name like the text. They stay whole, and in order. */
export function searchThreads(threads: Thread[], search: string): Thread[] {
  if (/^[\d\s()+-]+$/.test(search)) return threads.filter(({ ID }) => ID.includes(search.replace(/\D/g, "")));
  const names = threads.map(({ data }) => ({ names: [...new Set(data.map(({ NAME }) => NAME ?? ""))] }));
  const hits = new Fuse(names, { keys: ["names"], threshold: 0.3, ignoreLocation: true }).search(search);
  const places = new Set(hits.map(({ refIndex }) => refIndex));
  return threads.filter((_, place) => places.has(place));
}

/** "Today", "Yesterday", or the date. */
export function describeDay(time: Time): string {
  const day = new Date(time).toDateString();
  const now = new Date(officeTime());
  if (day === now.toDateString()) return "Today";
  now.setDate(now.getDate() - 1);
  return day === now.toDateString() ? "Yesterday" : dayjs(time).format("MM/DD/YY");
}

/** When a thread was last written in: of today the time, else the day. */
export function renderLastMessage(time: Time): string {
  const day = describeDay(time);
  return day === "Today" ? dayjs(time).format("h:mma") : day;
}
