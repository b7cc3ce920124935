/*
 * Makes the demo's patrons and what belongs to them: addresses, saved cards, subscriptions and
 * text conversations. Patrons are built first, and `owned` then ties each record to one through
 * ACCOUNT_ID. Other seeds pick patrons from `regulars` by position, so its order matters. The
 * texts are made on call, since their times count back from a given now.
 */
import { DAY, HOUR, MINUTE } from "@/records/common";
import type { MarketingSubscription, Patron, PatronSavedCard } from "@/records/customers";
import { examplePatrons } from "@/records/examples/customers";
import type { SupportText } from "@/records/shop";
import type { Owned } from "../office/customers";
import { address } from "./addresses";
import { corner } from "./town";

/**
 * The account's ID is derived from the patron's, 5006 giving 105006, so the two can't be mixed up
 * unnoticed. LIFETIME stays 300 above POINTS, as if that many had been spent.
 */
const patron = (ID: number, FULL_NAME: string, PHONE: string | null, EMAIL: string | null, POINTS: number): Patron => ({
  ID,
  ACCOUNT_ID: 100_000 + ID,
  FULL_NAME,
  PHONE,
  EMAIL,
  NOTES: null,
  POINTS,
  LIFETIME: POINTS + 300,
});

/** Those who joined last, and so stand at the top of the list. */
export const newcomers = {
  unnamed: patron(5001, "", "14155550166", null, 12),
  withoutPhone: patron(5002, "Wren Calloway", null, "wren.calloway@example.com", 64),
  longName: patron(5003, "Maximiliana Featherstonehaugh-Okonkwo", "14155550164", "maximiliana@example.com", 8),
  omar: patron(5004, "Omar Haddad", "14155550163", null, 95),
  priya: patron(5005, "Priya Nair", "14155550162", "priya.nair@example.com", 240),
  june: { ...patron(5006, "June Abara", "14155550161", "june.abara@example.com", 180), NOTES: "Oat milk, extra hot" },
};

/** As an older system has named those who gave no name: a kiosk asks them for one. */
const placeholder = patron(5000, "Unnamed Customer", "14155550160", null, 45);

/**
 * The map copies each patron, so the MEMBER_ID is on these copies and not on the objects in
 * `newcomers`.
 */
export const regulars: Patron[] = [...examplePatrons(4999), placeholder, ...Object.values(newcomers)].map((each) => ({
  ...each,
  MEMBER_ID: `cus_example${each.ID}`,
}));

const { june, priya, omar } = newcomers;
/**
 * The example patrons come first in the list, so this is the first of them.
 */
const ada = regulars[0]!;

/** Numbers the records, and gives each to its patron's account. */
const owned = <Kind>(records: [Patron, Kind][]): Owned<Kind>[] =>
  records.map(([{ ACCOUNT_ID }, record], at) => ({ ...record, ID: at + 1, ACCOUNT_ID: ACCOUNT_ID! }));

/**
 * Numbered from 1 in this order, and June has two. The fractions set a house between its neighbors
 * in `streets`: 7 Cannery Street at avenue 1.2 lies between number 5 at 1 and number 12 at 1.8.
 */
export const exampleAddresses = owned([
  [ada, address("7 Cannery Street", "Alder Bay", "98399", corner(-4, 1.2))],
  [june, { ...address("212 Harbor Lane", "Alder Bay", "98399", corner(0, 7)), LINE_TWO: "Apt 4" }],
  [june, address("40 Old Mill Road", "Alder Bay", "98398", corner(-3, 13.2))],
  [priya, address("9 School Road", "Alder Bay", "98399", corner(-6, 5.4))],
]);

export const exampleSavedCards = owned<Omit<PatronSavedCard, "ID">>([
  [ada, { BRAND: "visa", LAST_FOUR: "4242" }],
  [june, { BRAND: "mastercard", LAST_FOUR: "4444" }],
  [priya, { BRAND: "american express", LAST_FOUR: "0005" }],
]);

export const exampleSubscriptions = owned<MarketingSubscription>([
  [june, { EMAIL_ONLY: 0, UNSUBSCRIBED: 0, IS_DEFAULT: 1 }],
  [priya, { EMAIL_ONLY: 1, UNSUBSCRIBED: 0, IS_DEFAULT: 1 }],
]);

/** Conversations that have all been read. */
export function exampleTexts(now: number): SupportText[] {
  // `ago` counts back from now, so an answer has the smaller number: 6 days less 9 minutes is nine
  // minutes after the question.
  const texts: [who: Pick<Patron, "PHONE" | "FULL_NAME">, ago: number, isTheirs: boolean, text: string][] = [
    [{ PHONE: "14155550188", FULL_NAME: "" }, 6 * DAY, true, "Are dogs allowed on the terrace?"],
    [{ PHONE: "14155550188", FULL_NAME: "" }, 6 * DAY - 9 * MINUTE, false, "They are, and we have water bowls."],
    [omar, DAY + HOUR, true, "I think I left a green scarf at the window table."],
    [omar, DAY, false, "Found it! It waits for you behind the counter."],
    [priya, 2 * HOUR, false, "Your cake is ready for pickup."],
    [priya, 2 * HOUR - 4 * MINUTE, true, "Thank you, on my way!"],
  ];
  // Each text is closed at the moment it was written, so none is left open.
  return texts.map(([{ PHONE, FULL_NAME }, ago, isTheirs, CONTENT], at) => ({
    ID: at + 1,
    PHONE: PHONE!,
    NAME: FULL_NAME,
    CONTENT,
    DATE_CREATED: now - ago,
    DATE_CLOSED: now - ago,
    USER_TEXT: isTheirs ? 1 : 0,
  }));
}
