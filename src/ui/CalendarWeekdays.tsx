import { dayjs } from "@/values/dates";
import { Container } from "./Container";
import { GRAY } from "./colors";
import { Row } from "./Row";
import { WrenText } from "./WrenText";

export const CalendarWeekdays = ({ startDay }: { startDay: number }) => (
  <Row py={8}>
    {Array.from({ length: 7 }, (_, offset) => {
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
