/*
 * Turns a reader's ping records into table rows, an average time and a count of dropped pings.
 * Rows and average share secondsOf, which gives null while either time is absent, so an
 * unconfirmed ping shows a dash in its row and stays out of the average.
 */
import type { Time } from "@/records/common";
import type { ReaderLogEntry } from "@/records/readers";
import { dayjs } from "@/values/dates";
import { sum } from "@/values/sum";

/** A ping without an answer after so long counts as dropped, whatever its status says. */
const GIVEN_UP = 30_000;

/**
 * In the order in which logCells fills its cells; the two have to change together.
 */
export const LOG_HEADS = [
  "Status",
  "Point of Sale Ping",
  "Reader Received Ping & Ponged",
  "Point of Sale Confirmed Pong",
  "Reader Wifi Strength",
  "Reader Battery",
  "Ping",
];

export function logCells(entry: ReaderLogEntry): string[] {
  const clock = (time: Time | null) => (time ? dayjs(time).format("hh:mm:ss.SSS a") : "-");
  const { strength } = entry.connectionInfo ?? {};
  const { batteryLevel } = entry.powerState ?? {};
  const seconds = secondsOf(entry);
  return [
    entry.status,
    ...[entry.created, entry.responded, entry.confirmed].map(clock),
    strength ? `${strength}%` : "-",
    batteryLevel ? `${Math.round(batteryLevel * 100)}%` : "-",
    seconds === null ? "-" : `${seconds.toFixed(2)} Seconds`,
  ];
}

/** In seconds, of those that were answered. */
export function averagePing(logs: ReaderLogEntry[]): string {
  // An empty array stands in for null and flatMap drops it: 0.2, null and 0.4 average to "0.30"
  // over two pings, not three.
  const times = logs.flatMap((entry) => secondsOf(entry) ?? []);
  return times.length ? (sum(times) / times.length).toFixed(2) : "0";
}

/**
 * Age is measured at the moment of the call, so an unconfirmed ping can join the count without any
 * change to its entry.
 */
export const countDropped = (logs: ReaderLogEntry[]): number =>
  logs.filter(
    ({ status, created, confirmed }) => status === "dropped" || (!confirmed && Date.now() - created > GIVEN_UP),
  ).length;

const secondsOf = ({ created, confirmed }: ReaderLogEntry) =>
  created && confirmed ? (confirmed - created) / 1000 : null;
