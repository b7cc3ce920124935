/*
 * Measures a café with 20,000 gift cards and 5,000 texts: how soon the cards show after their
 * reply, how fast their search answers, and how soon a new text appears in an open thread. The
 * data is put straight into the demo's office before the tablet is measured. The bare list comes
 * last, because it takes the place of the app in the same page.
 */
import { MINUTE } from "@/records/common";
import { exampleGiftCard } from "../demo/seed/giftCards";
import type { Demo } from "../demo/server";
import { openScreen, restart } from "../e2e/steps";
import { measureBare, ROUNDS } from "./bare";
import {
  type Bench,
  median,
  onTablet,
  shows,
  slowDown,
  stopRecordingReplies,
  timeNews,
  timeReply,
  timeTyping,
} from "./measure";

const CARDS = 20_000;
const TEXTS = 5000;
const THREADS = 500;

/**
 * Numbers have 16 digits and differ for each index: 1 gives 7007000000049999, and 20,000 gives
 * 7007000999980000. The product stays far below the 12 digits it is padded to.
 */
const numberOf = (index: number) => `7007${String(index * 49_999).padStart(12, "0")}`;
/**
 * Phones repeat after 500 texts, so each thread holds 10 of the 5,000. Text 5000 belongs to
 * 12065550000, as do texts 500, 1000 and so on.
 */
const phoneOf = (index: number) => `1206${5_550_000 + (index % THREADS)}`;

/** How a café fares that has sold gift cards and answered texts for years. */
export default () => onTablet(({ demo }) => fill(demo), measure);

function fill({ office }: Demo) {
  office.db.change(() => {
    // The seeded cards go first, so that the count on the screen is exactly CARDS, which the
    // measurements wait for.
    for (const { ID } of office.giftCards.list()) office.giftCards.remove(ID);
    for (let index = 1; index <= CARDS; index++) office.giftCards.put(exampleGiftCard(index, numberOf(index), [2500]));
    for (let index = 1; index <= TEXTS; index++) {
      // Texts are a minute apart and the last is from now, so "Text 5000" is the newest.
      const DATE_CREATED = Date.now() - (TEXTS - index) * MINUTE;
      const text = { PHONE: phoneOf(index), NAME: null, CONTENT: `Text ${index}`, USER_TEXT: 1 } as const;
      office.supportTexts.put({ ID: 10_000 + index, ...text, DATE_CREATED, DATE_CLOSED: null });
    }
  });
}

/** Each time it is a tablet's first visit. */
async function timeList({ page, demo }: Bench) {
  await restart(page);
  // The hold must be in place before the screen opens, or the reply could come too early. The two
  // seconds let the empty screen settle, so that only the time from the reply to the shown cards
  // is measured.
  const release = demo.faults.add({ kind: "hold", path: "cards" });
  await openScreen(page, "Gift Cards");
  await page.waitForTimeout(2000);
  return timeReply(page, release, "cards", shows(`Active Cards (${CARDS})`));
}

async function measure({ page, demo }: Bench) {
  await stopRecordingReplies(page);
  await slowDown(page);
  const list = await median(() => timeList({ page, demo }), 5);
  const search = page.getByPlaceholder("View all digital and physical gift cards.");
  const digit = await median(() => timeTyping(page, search, "49999"), 3);
  // Each round empties the search and waits for the full count, then looks for another card: round
  // 0 types 99980000, the last eight digits of card 20,000. The results count as shown once the
  // full count is gone.
  const results = await median(async (round) => {
    await search.fill("");
    await page.getByText(`Active Cards (${CARDS})`).waitFor();
    const number = numberOf(CARDS - round).slice(-8);
    return timeNews(page, () => search.fill(number), `!${shows(`Active Cards (${CARDS})`)}`);
  }, 5);

  await openScreen(page, "Messages");
  await page.getByText(`Text ${TEXTS}`).click();
  await page.waitForTimeout(2000);
  // The new text is written from the phone of the thread opened above, where it has to show.
  const text = await median(
    (round) => timeNews(page, () => demo.customer(phoneOf(TEXTS)).write(`News ${round}`), shows(`News ${round}`)),
    ROUNDS,
  );
  const bare = await measureBare(page);
  // The last figure is a multiple of the bare list, so its goal of 3 means three times as long and
  // not milliseconds.
  return [
    { what: `${CARDS} gift cards from the reply until they show`, measured: list, goal: 500, unit: "ms" },
    { what: "digit typed in their search until it shows", measured: digit, goal: 100, unit: "ms" },
    { what: "a number typed until its cards show", measured: results, goal: 1000, unit: "ms" },
    { what: `new text until it shows, among ${TEXTS}`, ...bare.list(text), goal: 3 },
  ];
}
