import type { Contact } from "@/backoffice/patrons";
import { getFormattedPhone, isValidEmail, isValidPhone } from "@/values/phone";

export const NO_CONTACT = "Please input a valid phone number or email";

/** The e-mail address or the phone number that was typed, however it is written; null for anything else. */
export function readContact(text: string | null): Contact | null {
  const typed = text?.trim();
  if (!typed) return null;
  if (isValidEmail(typed)) return { EMAIL: typed };
  const digits = typed.replace(/\D/g, "");
  const PHONE = digits.length === 10 ? `1${digits}` : digits;
  return /^[\d\s()+.-]+$/.test(typed) && /^1\d{10}$/.test(PHONE) && isValidPhone(PHONE) ? { PHONE } : null;
}

/** An empty phone counts as none. */
export const showPhone = (phone: string | null | undefined): string => getFormattedPhone(phone || null);
