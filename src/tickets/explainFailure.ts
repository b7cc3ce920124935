import { isRefusal, refusalCode } from "@/backoffice/transport";
import { TICKET_CLOSED } from "@/store/actions/tickets/putLines";
import { LINES_CHANGED } from "@/store/actions/tickets/regroup";
import type { Message } from "@/ui/dialogs/Submission";

const CLOSED = "This ticket has been paid or closed meanwhile.";
const CHANGED = "The ticket has just been changed. Please look it over and try again.";

const reasons: Record<string, string> = {
  [TICKET_CLOSED]: CLOSED,
  TICKET_PAID: CLOSED,
  TICKET_INVALID: CLOSED,
  LINE_INVALID: CHANGED,
  [LINES_CHANGED]: CHANGED,
  TABLE_TAKEN: "This table has just been taken. Please choose another.",
  TICKET_SEATED: "This ticket is at a table already.",
};

/** The alert for work on a saved ticket that wasn't done. All of it can be tried again without being done twice. */
export const explainFailure =
  (title: string) =>
  (failure: unknown): Message => [
    title,
    isRefusal(failure)
      ? (reasons[refusalCode(failure) ?? ""] ?? "The back office has refused it. Please look it over and try again.")
      : "No answer came from the back office. Please try again: nothing will be done twice.",
  ];
