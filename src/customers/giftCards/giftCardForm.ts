// What is entered to sell a gift card, its rules, and the cart lines that it becomes.
import { fetchGiftCardLineItem } from "@/pricing/lines";
import type { Cents, Time } from "@/records/common";
import { type LocationSettings, locationSetting } from "@/records/settings";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import { parseFilter } from "@/values/filter";
import { isValidEmail, isValidPhone, toStoredPhone } from "@/values/phone";

export interface GiftCardForm {
  /** As the field shows it. */
  phone: string;
  email: string;
  name: string;
  /** The number being typed; of a line that is being changed, its number. */
  entry: string;
  /** A card each. */
  numbers: string[];
  note: string;
  amount: Cents | null;
  customAmount: string;
  scheduled: Time | null;
  /** The key of the card's picture. */
  logo: string;
}

export type Problems = Partial<Record<"phone" | "email" | "name" | "entry" | "note" | "amount" | "scheduled", string>>;

/** Empty, or with what a line of the cart says. */
export function startForm(line: LineItem | null, pictures: string[]): GiftCardForm {
  const detail = (name: string) =>
    String(line?.SELECTIONS.find((each) => each.MODIFIER_NAME === name)?.OPTION_NAME ?? "");
  return {
    phone: detail("PHONE").slice(1),
    email: detail("EMAIL"),
    name: detail("RECIPIENT_NAME"),
    entry: detail("PAN"),
    numbers: [],
    note: detail("NOTES"),
    amount: line && line.AMOUNT + (line.AMOUNT_DISCOUNT ?? 0),
    customAmount: "",
    scheduled: Number(detail("DATE_SCHEDULED")) || null,
    logo: detail("LOGO") || line?.LOGO || pictures[0] || "1",
  };
}

const bare = (number: string) => number.replace(/[-\s]/g, "");

/** The list with those that it doesn't hold yet, however they are written. */
export const withNumbers = (list: string[], more: string[]): string[] =>
  [...list, ...more].filter(
    (number, at, all) => bare(number) && all.findIndex((one) => bare(one) === bare(number)) === at,
  );

/** Every number that would be sent: one that is still being typed counts too. */
const numbersOf = ({ numbers, entry }: GiftCardForm) => withNumbers(numbers, [entry]);

/** The recipient's phone as it is stored, once all its digits are there. */
export const wholePhone = ({ phone }: GiftCardForm): string | null =>
  toStoredPhone(phone).length === 11 ? toStoredPhone(phone) : null;

const NEEDS_ONE = "At least one of Phone, Email or Gift Card Number is required.";
const LONGEST_NOTE = 90;

/** What keeps the form from the cart, by field. `isKnown`: whether a patron has the phone number. */
export function checkForm(
  form: GiftCardForm,
  settings: LocationSettings,
  isKnown: boolean,
  now = Date.now(),
): Problems {
  const { phone, email, name, note, amount, scheduled } = form;
  const numbers = numbersOf(form);
  const isNobodys = !phone && !email && numbers.length === 0;
  const problems: Record<keyof Problems, unknown> = {
    phone: isNobodys
      ? "At least one of Phone, Email, or Gift Card number is required."
      : phone && !isValidPhone(wholePhone(form)) && "Please input a valid phone number.",
    email: isNobodys ? NEEDS_ONE : !isValidEmail(email) && "Email incorrect format.",
    entry: isNobodys ? NEEDS_ONE : checkNumbers(numbers, settings),
    name: wholePhone(form) && !isKnown && !name.trim() && "Recipient name is required for unrecognized phone numbers",
    note: note.length > LONGEST_NOTE && `The note must be at most ${LONGEST_NOTE} characters`,
    amount: !amount && "Amount is required",
    scheduled:
      scheduled &&
      scheduled < now &&
      "Gift card can only be scheduled for a future date. Modify or clear the date to save the gift card.",
  };
  return Object.fromEntries(Object.entries(problems).filter(([, problem]) => problem));
}

/** As they are typed, with blanks and dashes. */
function checkNumbers(numbers: string[], settings: LocationSettings): string | null {
  const least = Number(locationSetting(settings, "GIFT_CARD_PAN_MIN_LENGTH"));
  const most = Number(locationSetting(settings, "GIFT_CARD_PAN_MAX_LENGTH"));
  if (numbers.some(({ length }) => length < least || (most > 0 && length > most))) {
    const range = least && most ? `between ${least} and ${most}` : least ? `at least ${least}` : `at most ${most}`;
    return `Gift card number must be ${range} characters`;
  }
  const allowed = locationSetting(settings, "GIFT_CARD_PAN_CHARACTERS");
  const isForeign = allowed && [...numbers.join("")].some((character) => !allowed.includes(character));
  return isForeign ? "Gift card number must only contain characters found in the format." : null;
}

/** A line for each number, or one without. */
export function fetchPayload(form: GiftCardForm): LineItem[] {
  const { email, name, note, amount, scheduled, logo } = form;
  const numbers = numbersOf(form);
  return (numbers.length ? numbers : [""]).map((number) => {
    const details = {
      PAN: bare(number),
      PHONE: wholePhone(form),
      EMAIL: email,
      NOTES: note,
      RECIPIENT_NAME: name,
      DATE_SCHEDULED: scheduled,
      LOGO: logo,
    };
    return fetchGiftCardLineItem({
      price: amount ?? 0,
      selections: toDetails(details),
      quantity: 1,
      notes: note,
      logo,
    });
  });
}

/** The selections that carry what is known of a card to the back office. A time travels as a number. */
export const toDetails = (details: Record<string, string | number | null>): LineItemSelection[] =>
  Object.entries(details)
    .filter(([, value]) => value)
    .map(([MODIFIER_NAME, value]) => ({
      MODIFIER_TYPE: -1,
      MODIFIER_NAME,
      OPTION_NAME: value,
      MODIFIER: null,
      MODIFIER_ID: null,
      OPTION_ID: null,
      QUANTITY: 1,
      SEQ: 1,
      AMOUNT: 0,
      AMOUNT_TAX: 0,
      TOTAL: 0,
    }));

/** The amounts that the location offers; none when its setting can't be read. */
export const readPresets = (settings: LocationSettings): Cents[] => [
  ...new Set(
    parseFilter(locationSetting(settings, "GIFT_CARD_AMOUNT_PRESET"))
      .map(Number)
      .filter((amount) => Number.isInteger(amount) && amount > 0),
  ),
];
