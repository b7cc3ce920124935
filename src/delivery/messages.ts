import { isRefusal, isSignedOut, refusalCode, SIGNED_OUT } from "@/backoffice/transport";
import type { Message } from "@/ui/dialogs/Submission";

const KNOWN: Record<string, string> = {
  EMPLOYEE_INVALID: "Nobody has this PIN.",
  DRIVER_INVALID: "This employee is no driver any more.",
  RECORD_NOT_FOUND: "This group has been deleted, or handed to a driver, meanwhile.",
};
const UNKNOWN = "We had an internal error, contact support";
const NO_ANSWER =
  "No answer came from the back office. Please check the connection, and what has changed, then try again.";

/** Why something wasn't done: in the back office's own words, where it has some. */
export function messageOf(failure: unknown): string {
  if (isSignedOut(failure)) return SIGNED_OUT;
  if (!isRefusal(failure)) return NO_ANSWER;
  const code = refusalCode(failure) ?? "";
  const { message } = failure as { message?: unknown };
  return KNOWN[code] ?? (typeof message === "string" && message && message !== code ? message : UNKNOWN);
}

export const whyNot = (failure: unknown): Message => ["Error", messageOf(failure)];
