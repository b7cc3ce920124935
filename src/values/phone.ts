// Numbers are stored as "1" and ten digits.
import { AsYouType, isValidPhoneNumber } from "libphonenumber-js";

/** The digits alone. Dots stay. */
export const getCleanPhone = (text: unknown): string => (typeof text === "string" ? text.replace(/[-\s+()]/g, "") : "");

/** From a phone field's text: "1" and the digits. */
export const toStoredPhone = (text: string): string => `1${text.replace(/\D/g, "")}`;

/** "12125550123" is "1 212-555-0123", ten digits are "(212) 555-0123", and fewer the start of one of them. */
export function getFormattedPhone(text: unknown): string {
  if (typeof text !== "string") return "no phone provided";
  const formatted = new AsYouType("US").input(text.replace(/[-\s]/g, ""));
  return formatted.replace(/^1 \((\d+)\)( ?)/, (_, area, more) => `1 ${area}${more && "-"}`);
}

export const isValidPhone = (text: unknown): boolean => typeof text === "string" && isValidPhoneNumber(text, "US");

/** Nothing passes, too: most e-mail fields may stay empty. */
const EMAIL_REGEX = /^$|^\S+@\S+[.]\S+$/;

export const isValidEmail = (text: string): boolean => EMAIL_REGEX.test(text);
