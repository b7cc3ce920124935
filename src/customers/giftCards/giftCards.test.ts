/*
 * Checks the gift card rules without any screen: what keeps a form from the cart, how a form
 * becomes cart lines and back, which presets are readable, and how cards are filtered and sorted.
 * The cases build their input with form or exampleGiftCard and compare whole results, so order
 * counts as well.
 */
import { scrub } from "@/platform/scrub";
import type { LocationSettings } from "@/records/settings";
import { exampleGiftCard } from "../../../demo/seed/giftCards";
import { filterCards, sortCards } from "./cardLists";
import { checkForm, fetchPayload, type GiftCardForm, readPresets, startForm } from "./giftCardForm";

/**
 * Starts from a form that lacks only a recipient, so a case names just the fields it is about.
 */
const form = (fields: Partial<GiftCardForm>): GiftCardForm => ({ ...startForm(null, []), amount: 2500, ...fields });
const DIGITS = { GIFT_CARD_PAN_MIN_LENGTH: "8", GIFT_CARD_PAN_MAX_LENGTH: "9", GIFT_CARD_PAN_CHARACTERS: "0123456789" };

test.each<[string, Partial<GiftCardForm>, string[], LocationSettings?]>([
  ["nobody to get it", {}, ["phone", "email", "entry"]],
  ["a number that is still being typed", { entry: "12345678" }, [], DIGITS],
  ["a short one beside a good one", { numbers: ["12345678"], entry: "123" }, ["entry"], DIGITS],
  ["a dash where only digits may stand", { numbers: ["1234-5678"] }, ["entry"], DIGITS],
  ["two digits of a phone", { phone: "(41" }, ["phone"]],
  ["a stranger's phone without a name", { phone: "(415) 555-9876" }, ["name"]],
  [
    "no amount, a past time and half an address",
    { email: "sam@", amount: 0, scheduled: 1 },
    ["email", "amount", "scheduled"],
  ],
])("a gift card with %s", (_, fields, wrong, settings = {}) => {
  // The keys come in the order in which checkForm lists its problems, not that of the case's
  // fields. The false makes every phone number a stranger's.
  expect(Object.keys(checkForm(form(fields), settings, false))).toEqual(wrong);
});

test("each number is sold once, a line gives its form back, and no report learns the number", () => {
  const entered = form({ phone: "4155550161", note: "Enjoy", scheduled: 4e12, logo: "own.png" });
  // Three numbers give two lines: without dashes and blanks, "1111 2222" equals "1111-2222", and
  // withNumbers keeps the first.
  const lines = fetchPayload({ ...entered, numbers: ["1111-2222", "33334444"], entry: "1111 2222" });
  expect(lines.map((line) => startForm(line, ["other.png"]))).toEqual([
    { ...entered, entry: "11112222" },
    { ...entered, entry: "33334444" },
  ]);
  const report = { lines, card: exampleGiftCard(1, "6006490011112222", [100]) };
  expect(JSON.stringify(scrub(report, []))).not.toMatch(/11112222|33334444/);
});

test("presets that can't be read give none", () => {
  const read = (GIFT_CARD_AMOUNT_PRESET: string) => readPresets({ GIFT_CARD_AMOUNT_PRESET });
  // A list is cleaned entry by entry: 0 isn't positive and "x" becomes NaN, which leaves 2500.
  expect(["[25", "25", '[0,"x",2500]'].map(read)).toEqual([[], [], [2500]]);
});

test("cards with money come first, the newest at the top, and a filter keeps what lies on its limits", () => {
  // The third card's amounts add up to 0, so it sorts last although it is newer than the first
  // two. The fourth falls outside the limits.
  const cards = [[500], [1000], [500, -500], [200]].map((amounts, at) => exampleGiftCard(at + 1, null, amounts));
  const DATE_CREATED = { start: cards[0]!.DATE_CREATED, end: cards[2]!.DATE_CREATED };
  expect(sortCards(filterCards(cards, { LOCATION_ID: [12], DATE_CREATED })).map(({ ID }) => ID)).toEqual([2, 1, 3]);
  // An array in place of start and end means no date limits, so the location alone empties this
  // result.
  expect(filterCards(cards, { LOCATION_ID: [13], DATE_CREATED: [] })).toEqual([]);
});
