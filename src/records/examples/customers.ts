/*
 * Generates patrons by arithmetic on their position, with no randomness, so a longer list begins
 * with the same patrons as a shorter one, and supplies a card whose number can be replaced.
 */
import type { RawCard } from "../checkout";
import type { Patron } from "../customers";

const FIRST_NAMES = "Ada Ben Cleo Dov Elif Finn Gwen Hugo Ida Jonas Kaya Leo Mina Noor Otis Pia Quinn Rosa Sami Tess";
const LAST_NAMES =
  "Abara Berg Castillo Dumont Eriksen Farouk Garner Hale Ibarra Jansen Kimura Lowe Marsh Novak Osei Pereira Quist Rana Stone Tran Ueda Voss Weller Yilmaz Zeller";

/** The location's regulars: always the same ones, as many as asked for. The first is Ada Abara. */
export function examplePatrons(count: number): Patron[] {
  const first = FIRST_NAMES.split(" ");
  const last = LAST_NAMES.split(" ");
  return Array.from({ length: count }, (_, at) => {
    // First names turn fastest: position 0 is Ada Abara, 1 is Ben Abara, 20 is Ada Berg.
    const name = [first[at % first.length]!, last[Math.floor(at / first.length) % last.length]!];
    const round = Math.floor(at / (first.length * last.length));
    // The 20 by 25 names repeat after 500, so position 500 becomes Ada A. Abara. The letters reach
    // Z in round 26.
    if (round) name.splice(1, 0, `${String.fromCharCode(64 + round)}.`);
    // `LIFETIME` starts from the same remainder, so it is never below `POINTS`: position 8 has 36
    // and 836.
    return {
      ID: at + 1,
      ACCOUNT_ID: 100_000 + at + 1,
      FULL_NAME: name.join(" "),
      PHONE: `1206${5_550_000 + at}`,
      EMAIL: at % 3 ? `${name.join(".").replace("..", ".").toLowerCase()}@example.com` : null,
      NOTES: at % 40 === 7 ? "Allergic to hazelnuts" : null,
      POINTS: (at * 37) % 260,
      LIFETIME: ((at * 37) % 260) + (at % 9) * 100,
    };
  });
}

/** A card that a customer reads out. */
export const exampleRawCard = (number = "4242424242424242"): RawCard => {
  return { type: "RawCard", number, expMonth: 12, expYear: 99, cvc: "737" };
};
