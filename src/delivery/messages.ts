/*
 * Turns the failure of a request into words for the user, as a plain text or as a titled message
 * for a dialog.
 */
import { isRefusal, isSignedOut, refusalCode, SIGNED_OUT } from "@/backoffice/transport";
import type { Message } from "@/ui/dialogs/Submission";

const UNKNOWN = "We had an internal error, contact support";
const NO_ANSWER =
  "No answer came from the back office. Please check the connection, and what has changed, then try again.";

/** Why something wasn't done: in the back office's own words, where it has some. */
export function messageOf(failure: unknown): string {
  if (isSignedOut(failure)) return SIGNED_OUT;
  // Whatever isn't a refusal counts as unanswered, so nothing is said about whether the request
  // took effect.
  if (!isRefusal(failure)) return NO_ANSWER;
  const { message } = failure as { message?: unknown };
  // A message that is empty, or only repeats the refusal's code, tells the user nothing and gives
  // way to `UNKNOWN`.
  return typeof message === "string" && message && message !== refusalCode(failure) ? message : UNKNOWN;
}

export const whyNot = (failure: unknown): Message => ["Error", messageOf(failure)];
