/*
 * Stacks the header, the weekday names and one row for each week the month touches. The names and
 * the rows take the same `startDay`, which keeps each name above its own column.
 */
import { Container } from "../layout/Container";
import type { CalendarBundle } from "./Calendar";
import { CalendarHeader } from "./CalendarHeader";
import { CalendarWeek } from "./CalendarWeek";
import { CalendarWeekdays } from "./CalendarWeekdays";
import { weeksOfMonth } from "./calendarDays";

export const CalendarMonth = ({ calendar }: { calendar: CalendarBundle }) => (
  <Container>
    <CalendarHeader calendar={calendar} />
    <CalendarWeekdays startDay={calendar.startDay} />
    {weeksOfMonth(calendar.window, calendar.startDay).map((days) => (
      <CalendarWeek key={days[0]} calendar={calendar} days={days} isMonth />
    ))}
  </Container>
);
