import { showModal } from "../dialogs/showModal";
import { CalendarModal } from "./CalendarModal";

/** Asks for a day. Resolves with null without "Continue". */
export const showCalendarModal = (date: number | null = null) =>
  showModal<CalendarModal, number | null>(
    (props) => <CalendarModal {...props} />,
    (calendar) => calendar.open(date),
  );
