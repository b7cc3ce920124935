import { isRefusal, refusalCode } from "@/backoffice/transport";
import { TICKET_CLOSED } from "@/store/actions/tickets/putLines";
import { LINES_CHANGED } from "@/store/actions/tickets/regroup";
import type { Message } from "@/ui/dialogs/Submission";

/** What the register itself has found. */
const reasons: Record<string, string> = {
  [TICKET_CLOSED]: "This ticket has been paid or closed meanwhile.",
  [LINES_CHANGED]: "The ticket has just been changed. Please look it over and try again.",
};

/** The alert for work on a saved ticket that wasn't done. All of it can be tried again without being done twice. */
export const explainFailure =
  (title: string) =>
  (failure: unknown): Message => [
    title,
    isRefusal(failure)
      ? (reasons[refusalCode(failure) ?? ""] ??
        "The back office has refused it: somebody may have been faster. Please look it over and try again.")
      : "No answer came from the back office. Please try again: nothing will be done twice.",
  ];
