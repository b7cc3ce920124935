import { showModal } from "../dialogs/showModal";
import { DateTimeModal } from "./DateTimeModal";

/** Asks for a day and a time of day. Resolves with null without "Continue". */
export const showDateTimeModal = (date: number | null = null) =>
  showModal<DateTimeModal, number | null>(
    (props) => <DateTimeModal {...props} />,
    (dialog) => dialog.open(date),
  );
