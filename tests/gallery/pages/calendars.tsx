import { ScrollView } from "react-native";
import { PillButton } from "@/ui/buttons/PillButton";
import { Container } from "@/ui/layout/Container";
import { Row } from "@/ui/layout/Row";
import Calendar from "@/ui/pickers/Calendar";
import { DatePicker } from "@/ui/pickers/DatePicker";
import { showCalendarModal } from "@/ui/pickers/showCalendarModal";
import { showDateRangeModal } from "@/ui/pickers/showDateRangeModal";
import { showDateTimeModal } from "@/ui/pickers/showDateTimeModal";

const noon = new Date(2025, 2, 1, 12).getTime();

/** The calendar's views, and the dialogs and fields that ask for dates. */
export default function Calendars() {
  return (
    <ScrollView style={{ flex: 1 }} contentContainerStyle={{ padding: 24, gap: 24 }}>
      <Row style={{ gap: 12 }}>
        <PillButton label="Day" onTouch={() => showCalendarModal(noon).then(console.log)} />
        <PillButton label="Day and time" onTouch={() => showDateTimeModal(noon).then(console.log)} />
        <PillButton label="Range" onTouch={() => showDateRangeModal({ start: noon }).then(console.log)} />
        <DatePicker time="datetime" title="Pick-up" minuteInterval={15} value={noon} />
        <DatePicker title="Birthday" placeholder="Select a day" />
        <DatePicker time="time" title="Opens at" placeholder="Select a time" />
      </Row>
      <Row style={{ gap: 48 }}>
        <Container flex>
          <Calendar view="MONTH" mode="RANGE" value={noon} />
        </Container>
        <Container flex style={{ gap: 24 }}>
          <Calendar view="WEEK" mode="DATE" value={noon} />
          <Calendar view="EXPANDABLE" mode="WINDOW" />
          <Calendar view="MONTH" mode="DATE" headerMode="MONTH_READ" hideExtraDays />
        </Container>
      </Row>
    </ScrollView>
  );
}
