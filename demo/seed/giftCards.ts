/*
 * Builds 300 gift cards, each with a log and the balance that follows from it. A few at both ends
 * are written by hand; those between are derived from their ID, so they come out the same each
 * time.
 */
import { type Cents, DAY, HOUR } from "@/records/common";
import type { Patron } from "@/records/customers";
import { exampleLocation, OPENED } from "@/records/examples";
import type { OfficeGiftCard } from "../office/giftCards";
import { sum } from "../office/sum";
import { exampleSecondLocation } from "./accounts";
import { newcomers, regulars } from "./customers";

/** What a card says of its owner. */
export const ownedBy = (patron: Patron | null) => ({
  FULL_NAME: patron?.FULL_NAME ?? null,
  PHONE: patron?.PHONE ?? null,
  PATRON_ID: patron?.ID ?? null,
  ACCOUNT_ID: patron?.ACCOUNT_ID ?? null,
});

/** A card that was sold for the first amount; the others were spent or added since, a day apart. */
export function exampleGiftCard(
  ID: number,
  PAN_ID: string | null,
  amounts: Cents[],
  owner: Patron | null = null,
): OfficeGiftCard {
  // Each ID is sold a day and some minutes after the one before, and from 600 on the dates start
  // over.
  const DATE_CREATED = OPENED + (ID % 600) * (DAY + HOUR / 7);
  const LOGS = amounts.map((AMOUNT, at) => ({
    TYPE: at === 0 ? "ACTIVATION" : AMOUNT < 0 ? "USAGE" : "RELOAD",
    AMOUNT,
    TICKET_ID: null,
    DATE_CREATED: DATE_CREATED + at * DAY,
  }));
  // The balance is the sum of the log: 2500 - 1840 + 2000 - 425 leaves 2235.
  return {
    ID,
    PAN_ID,
    LAST_EIGHT: PAN_ID?.slice(-8) ?? null,
    ...ownedBy(owner),
    BALANCE: sum(amounts, (amount) => amount),
    DATE_CREATED,
    DATE_SCHEDULED: null,
    LOCATION_ID: ID % 7 === 6 ? exampleSecondLocation.ID : exampleLocation.ID,
    LOGO: String(1 + (ID % 9)),
    LOGS,
  };
}

/**
 * Keep each running sum at zero or above, or a card would have spent more than it held.
 */
const HISTORIES = [[2500], [5000, -1275], [2000, -850, -1150], [2500, -1840, 2000, -425], [10_000, -2310], [1500]];

/** Physical cards have a printed number, digital ones belong to a patron. */
export const exampleGiftCards: OfficeGiftCard[] = [
  exampleGiftCard(1, "6006490012345671", [2500]),
  exampleGiftCard(2, "6006490012345689", [2000, -1500]),
  exampleGiftCard(3, "6006490012345697", [1000, -1000]),
  exampleGiftCard(4, null, [5000], regulars[0]),
  exampleGiftCard(5, null, [2500, -1225], regulars[1]),
  ...Array.from({ length: 293 }, (_, at) => {
    const ID = 6 + at;
    const isDigital = ID % 10 === 0;
    // The remainder stays below 79,999,999, so the last part always has eight digits. ID 6 gives
    // 45,925,926 and ends in 65925926.
    const number = `60064900${String(20_000_000 + ((ID * 7_654_321) % 79_999_999))}`;
    // Every digital card needs an owner; of the printed ones, those whose ID divides by four get
    // one too.
    const owner = isDigital || ID % 4 === 0 ? regulars[ID * 3] : null;
    return exampleGiftCard(ID, isDigital ? null : number, HISTORIES[ID % HISTORIES.length]!, owner);
  }),
  exampleGiftCard(299, null, [3000, -640], newcomers.priya),
  exampleGiftCard(300, "6006490087654321", [2500, -1840, 2000, -425], newcomers.june),
];
