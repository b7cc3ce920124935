import { DateTimeModal } from "./DateTimeModal";
import { showModal } from "./showModal";

/** Asks for a day and a time of day. Resolves with null without "Continue". */
export const showDateTimeModal = (date: number | null = null) =>
  showModal<DateTimeModal, number | null>(
    (props) => <DateTimeModal {...props} />,
    (dialog) => dialog.open(date),
  );
