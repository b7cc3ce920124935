import { dayjs } from "@/values/dates";
import { ValueCard } from "../fields/ValueCard";
import type { ContainerProps } from "../layout/Container";
import { showCalendarModal } from "./showCalendarModal";
import { showDateTimeModal } from "./showDateTimeModal";
import { showPickerModal } from "./showPickerModal";

interface Props extends ContainerProps {
  label: string;
  /** Milliseconds, or with `isTimeSeconds` a time of day such as "3:05 PM". */
  date: number | string | null;
  onChange(date: number | string): void;
  isDate?: boolean;
  isDateTime?: boolean;
  isTimeSeconds?: boolean;
  isReadOnly?: boolean;
}

/** A date, a time or both, which a tap opens to choose another. Without a flag it is a time of day. */
export function DateTimeCard({ label, date, onChange, isDate, isDateTime, isTimeSeconds, isReadOnly, ...rest }: Props) {
  const ask = () => {
    if (isTimeSeconds) return showPickerModal("TIME_SECONDS", date);
    if (isDateTime) return showDateTimeModal(date as number | null);
    if (isDate) return showCalendarModal(date as number | null);
    return showPickerModal("TIME", date);
  };
  const choose = async () => {
    const answer = await ask();
    if (answer) onChange(answer as number | string);
  };
  const pattern = isDate ? "MM/DD/YY" : isDateTime ? "MM/DD/YY h:mm A" : "h:mm A";
  const value = date === null ? "Click to select a value" : isTimeSeconds ? String(date) : dayjs(date).format(pattern);
  return <ValueCard {...rest} label={label} value={value} onTouch={isReadOnly ? undefined : choose} />;
}
