import type { Severity } from "@/platform/contracts";
import { errorReports } from "@/platform/errorReports";
import { knownSecrets } from "@/platform/knownSecrets";
import { scrub } from "@/platform/scrub";

// What the app tells the error-reporting service. A report that is made in passing never fails its caller.

export const LOG_SEVERITY = { fatal: "fatal", error: "error", warning: "warning", info: "info" } as const;

/** Reports a failure under an upper-case code. It may be an error, a reply of the back office, or nothing. */
export function logException(
  code: string,
  error?: unknown,
  severity: Severity = LOG_SEVERITY.error,
  extra: Record<string, unknown> | null = null,
): void {
  try {
    if (isStandardError(error)) {
      error.name = code;
      const breadcrumbs = extra ? [{ message: "EXTRA_DATA", data: { extra } }] : [];
      errorReports.sendException(error, { level: severity, extra, breadcrumbs });
      return;
    }
    const named = new Error(code);
    named.name = code;
    const breadcrumbs = [{ message: "EXCEPTION_OBJECT", data: { exception: error } as Record<string, unknown> }];
    if (extra) breadcrumbs.push({ message: "EXTRA_DATA", data: extra });
    errorReports.sendException(named, { level: severity, extra, breadcrumbs });
  } catch {
    logMessage("LOGGER_EXCEPTION_FAILURE");
  }
}

/** Reports a code for a user who waits. Rejects when the service hasn't taken it. */
export const deliverException = async (code: string, level: Severity, extra: Record<string, unknown>): Promise<void> =>
  errorReports.deliverException(Object.assign(new Error(code), { name: code }), { level, extra });

/** Adds a step to the trail that accompanies later reports. */
export function logBreadcrumb(name: string, data: unknown = null): void {
  try {
    const record = data && typeof data !== "object" ? { value: data } : data;
    errorReports.addBreadcrumb({ message: name, data: record as Record<string, unknown> | null });
  } catch {}
}

export function logMessage(text: string): void {
  try {
    errorReports.sendMessage(text);
  } catch {}
}

/** Writes to the device's own log, without the credentials and card data that a reply may hold. */
export const logConsole = (text: string, ...values: unknown[]): void =>
  console.log(text, ...values.map((value) => scrub(value, knownSecrets())));

/** What was thrown by code, as against replies and texts. */
export const isStandardError = (value: unknown): value is Error =>
  Boolean((value as Error | null | undefined)?.stack && (value as Error).message);
