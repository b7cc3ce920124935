/*
 * Lays out the given days as equal columns, leaving out or paling those of another month than the
 * calendar's window.
 */
import { dayjs } from "@/values/dates";
import { Container } from "../layout/Container";
import { Row } from "../layout/Row";
import type { CalendarBundle } from "./Calendar";
import { CalendarDay } from "./CalendarDay";

interface Props {
  calendar: CalendarBundle;
  days: number[];
  /** Part of a month: days of another one stand back. */
  isMonth?: boolean;
}

export const CalendarWeek = ({ calendar, days, isMonth }: Props) => (
  <Row>
    {days.map((day) => {
      // The container stays even when its day is hidden, because the other days would otherwise
      // spread into the gap.
      const isOutside = !dayjs(day).isSame(calendar.window, "month");
      return (
        <Container key={day} flex>
          {isOutside && calendar.hideExtraDays ? null : (
            <CalendarDay calendar={calendar} day={day} isPale={isMonth && isOutside} />
          )}
        </Container>
      );
    })}
  </Row>
);
