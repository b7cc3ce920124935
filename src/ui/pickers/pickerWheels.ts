import { HOUR } from "@/records/common";
import { dayjs } from "@/values/dates";

const PICKER_TYPES = {
  TIME_SECONDS: "TIME_SECONDS",
  TIME: "TIME",
  DATE: "DATE",
  DATE_TIME: "DATETIME",
  TIME_RANGE: "TIME_RANGE",
  MONTH: "MONTH",
  WEEK_INTERVAL: "WEEK_INTERVAL",
  MONTH_INTERVAL: "MONTH_INTERVAL",
} as const;

export type PickerType = (typeof PICKER_TYPES)[keyof typeof PICKER_TYPES];

export interface PickerEntry<Value = unknown> {
  label: string;
  value: Value;
}

/** One column of a picker. */
interface Wheel {
  /** What it turns, for screen readers. */
  name: string;
  entries: PickerEntry[];
  /** Its share of the width. */
  weight?: number;
  /** The entry to show for a value. */
  positionOf: (value: unknown) => number;
}

/** What a picker of this kind turns, and the value that its wheels then show. */
interface Kind {
  wheels: Wheel[];
  read: (positions: number[], value: unknown) => unknown;
}

export interface PickerOptions {
  type?: PickerType;
  /** One wheel of these entries, in place of the type's. */
  data?: PickerEntry[];
  /** Minutes from one entry of the minute wheel to the next. */
  minuteInterval?: number;
  /** How far the year wheel goes back from this year. */
  yearsBefore?: number;
}

/** The wheels of a picker. They follow the calendar: build them afresh. */
export function pickerKind({ type = "MONTH", data, minuteInterval, yearsBefore = 16 }: PickerOptions): Kind {
  if (data) return listKind("Choice", data);
  const step = minuteInterval ?? (type === "TIME_SECONDS" ? 1 : 5);
  switch (type) {
    case "TIME_SECONDS":
      return { wheels: timeWheels(step), read: (positions) => timeOf(positions, step, 0).format("h:mm A") };
    case "TIME":
      return {
        wheels: timeWheels(step),
        read: (positions, value) => nearest(timeOf(positions, step, value ?? Date.now()), value),
      };
    case "DATE":
      return { wheels: [dayWheel()], read: ([day]) => dayOf(day) };
    case "DATETIME":
      return {
        wheels: [dayWheel(), ...timeWheels(step)],
        read: ([day, ...positions]) => timeOf(positions, step, dayOf(day)).valueOf(),
      };
    case "MONTH": {
      const years = yearWheel(yearsBefore);
      return {
        wheels: [monthWheel, years],
        read: ([month = 0, year = 0]) => new Date(years.entries[year]!.value, month).getTime(),
      };
    }
    case "WEEK_INTERVAL":
      return intervalKind("Week");
    case "MONTH_INTERVAL":
      return intervalKind("Month");
    case "TIME_RANGE":
      return { wheels: [], read: (_, value) => value };
  }
}

/** The local moment that a value stands for: a time, a time of day as text, or now. */
const momentOf = (value: unknown) =>
  typeof value === "string"
    ? dayjs(`12/03/98 ${value}`, "MM/DD/YY h:mm A") // a day without a change of the clocks: today may have one
    : dayjs((value as number | null) ?? undefined);

const clamp = (position: number, length: number) => Math.max(0, Math.min(position, length - 1));

function timeWheels(step: number): Wheel[] {
  const minutes = Array.from({ length: Math.ceil(60 / step) }, (_, index) => index * step);
  return [
    {
      name: "Hour",
      entries: Array.from({ length: 12 }, (_, hour) => ({ label: String(hour || 12), value: hour })),
      positionOf: (value) => momentOf(value).hour() % 12,
    },
    {
      name: "Minute",
      entries: minutes.map((minute) => ({ label: String(minute).padStart(2, "0"), value: minute })),
      positionOf: (value) => clamp(Math.round(momentOf(value).minute() / step), minutes.length),
    },
    {
      name: "AM or PM",
      entries: [
        { label: "AM", value: 0 },
        { label: "PM", value: 12 },
      ],
      positionOf: (value) => (momentOf(value).hour() < 12 ? 0 : 1),
    },
  ];
}

// By the clock on the wall, not by adding milliseconds to midnight: those are an hour off when the clocks change.
const timeOf = ([hour = 0, minute = 0, half = 0]: number[], step: number, day: unknown) =>
  dayjs(day as number)
    .startOf("day")
    .hour(hour + half * 12)
    .minute(minute * step);

/** When the clocks go back, an hour comes twice: a time of the second one stays in it. */
function nearest(time: dayjs.Dayjs, before: unknown): number {
  const again = time.valueOf() + HOUR;
  const isTwice = dayjs(again).hour() === time.hour();
  return isTwice && typeof before === "number" && before >= again - (again % HOUR) ? again : time.valueOf();
}

const daysBefore = 16;
const dayOf = (position = 0) =>
  dayjs()
    .startOf("day")
    .add(position - daysBefore, "day")
    .valueOf();

function dayWheel(): Wheel {
  const names: Record<number, string> = { [-1]: "Yesterday", 0: "Today", 1: "Tomorrow" };
  const entries = Array.from({ length: 32 }, (_, position) => {
    const value = dayOf(position);
    return { label: names[position - daysBefore] ?? dayjs(value).format("ddd MMM Do"), value };
  });
  const positionOf = (value: unknown) => {
    const day = momentOf(value).startOf("day").valueOf();
    return clamp(
      entries.findLastIndex((entry) => entry.value <= day),
      entries.length,
    );
  };
  return { name: "Day", weight: 3, entries, positionOf };
}

const monthWheel: Wheel = {
  name: "Month",
  entries: Array.from({ length: 12 }, (_, month) => ({
    label: dayjs(new Date(2000, month)).format("MMMM"),
    value: month,
  })),
  positionOf: (value) => momentOf(value).month(),
};

const YEARS_AHEAD = 15;

function yearWheel(yearsBefore: number) {
  const first = new Date().getFullYear() - yearsBefore;
  const entries = Array.from({ length: yearsBefore + 1 + YEARS_AHEAD }, (_, position) => {
    const year = first + position;
    return { label: String(year), value: year };
  });
  const positionOf = (value: unknown) =>
    Math.max(
      0,
      entries.findIndex((entry) => entry.value === momentOf(value).year()),
    );
  return { name: "Year", entries, positionOf };
}

function listKind(name: string, entries: PickerEntry[]): Kind {
  const positionOf = (value: unknown) =>
    Math.max(
      0,
      entries.findIndex((entry) => entry.value === value),
    );
  return { wheels: [{ name, entries, positionOf }], read: ([position = 0]) => entries[position]?.value };
}

const intervalKind = (unit: string) =>
  listKind(
    "Interval",
    ["Every", "Every Other", "Every Third", "Every Fourth", "Every Fifth"].map((words, index) => ({
      label: `${words} ${unit} (${index + 1})`,
      value: index + 1,
    })),
  );
