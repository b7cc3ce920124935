import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { Patron } from "@/records/customers";
import { isValidEmail } from "@/values/phone";

// The location's marketing messages, by text and by e-mail.

/** Whether the customer gets no such messages yet. */
export const showTextMarketingOptIn = (patron: Patron | null) => isOffered(patron, false);
export const showEmailMarketingOptIn = (patron: Patron | null) => isOffered(patron, true);

const isOffered = (patron: Patron | null, byEmail: boolean): boolean =>
  patron !== null &&
  !(patron.SUBSCRIPTIONS ?? []).some(
    ({ EMAIL_ONLY, UNSUBSCRIBED, IS_DEFAULT }) => !UNSUBSCRIBED && IS_DEFAULT && !!EMAIL_ONLY === byEmail,
  );

/** Nobody waits for it. */
export function subscribePatron(patron: Patron | null): void {
  if (!patron) return;
  const body = { PATRON_ID: patron.ID, PHONE: patron.PHONE, SEND_WELCOME: true };
  request("text/marketing/subscribe/device", "POST", body).catch((failure) =>
    logException("POS_SUBSCRIBE_PATRON_ERR", failure, LOG_SEVERITY.error, body),
  );
}

/** With the address typed here, or the one that is known. Says whether there was one, and the back office took it. */
export async function subscribePatronEmail(patron: Patron | null, LOCATION_ID: number | undefined, typed: string) {
  if (!patron || !(hasEmail(patron.EMAIL) || hasEmail(typed))) return false;
  const body = { PATRON_ID: patron.ID, LOCATION_ID, EMAIL: hasEmail(typed) ? typed : null };
  return request("marketing/subscribe/email", "POST", body).then(
    () => true,
    () => false,
  );
}

export const hasEmail = (email: string | null | undefined) => !!email && isValidEmail(email);
