import { isRefusal, isSignedOut, refusalCode, SIGNED_OUT } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";

/** A sentence, or a title with one. */
export type Alert = string | [title: string, text: string];

export const tell = (alert: Alert): void => (typeof alert === "string" ? systemAlert(alert) : systemAlert(...alert));

/**
 * Says why a write failed: by the code of the refusal, else with `other`. When no answer came it may have been done, and
 * `check` says where to look.
 */
export function tellFailure(failure: unknown, known: Record<string, Alert>, other: Alert, check?: string): undefined {
  const [title] = [other].flat();
  if (isSignedOut(failure)) tell([title!, SIGNED_OUT]);
  else if (isRefusal(failure) || !check) tell(known[refusalCode(failure) ?? ""] ?? other);
  else tell([title!, `No answer came, so it may have been recorded. Check ${check} before you try again.`]);
}
