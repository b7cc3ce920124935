import { showModal } from "../dialogs/showModal";
import type { DateRange } from "./calendarDays";
import { DateRangeModal, type DateRangeModalProps } from "./DateRangeModal";

/** Asks for a start and an end. Resolves with null without "Continue". */
export const showDateRangeModal = (range?: Partial<DateRange>, options?: DateRangeModalProps) =>
  showModal<DateRangeModal, DateRange | null>(
    (props) => <DateRangeModal {...props} {...options} />,
    (dialog) => dialog.open(range),
  );
