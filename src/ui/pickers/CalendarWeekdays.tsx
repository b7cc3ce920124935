/*
 * Writes the seven short weekday names in a row, beginning with `startDay`.
 */
import { dayjs } from "@/values/dates";
import { GRAY } from "../colors";
import { Container } from "../layout/Container";
import { Row } from "../layout/Row";
import { WrenText } from "../text/WrenText";

export const CalendarWeekdays = ({ startDay }: { startDay: number }) => (
  <Row py={8}>
    {Array.from({ length: 7 }, (_, offset) => {
      // A number above 6 runs on into the next week: with `startDay` 1 the last offset gives 7,
      // which is Sunday again.
      const name = dayjs()
        .day(startDay + offset)
        .format("ddd")
        .toUpperCase();
      return (
        <Container key={name} flex>
          <WrenText size={12} color={GRAY} medium text="center">
            {name}
          </WrenText>
        </Container>
      );
    })}
  </Row>
);
