/** What is wrong with a card's number, as far as the device can tell; null for nothing. */
export function validateLuhnCard(text: string): string | null {
  if (!text) return "Card number is required.";
  const number = text.replaceAll(" ", "");
  if (!/^\d{13,19}$/.test(number)) return "Card must be numeric.";
  const products = [...number].reverse().map((digit, place) => Number(digit) * (1 + (place % 2)));
  const sum = products.reduce((total, product) => total + (product > 9 ? product - 9 : product), 0);
  return sum % 10 === 0 ? null : "Incorrect card number.";
}

/** The same for its "MM/YY". A card is good until its month is over. */
export function validateExpiration(text: string, now = new Date()): string | null {
  const parts = text.split("/").map((part) => Number.parseInt(part, 10));
  const [month = 0, year = 0] = parts;
  const thisYear = now.getFullYear() % 100;
  if (parts.length !== 2) return "Expiration must be MM/YY format.";
  if (!(month >= 1 && month <= 12)) return "Expiration month invalid.";
  if (!(year >= thisYear)) return "Expiration year invalid.";
  return year === thisYear && month <= now.getMonth() ? "Card expired." : null;
}

/** The number among the texts that were read off a card. Its groups may have been read as lines of their own. */
export function findCardNumber(texts: string[]): string | null {
  const groups = texts.join(" ").split(/\s+/);
  for (let first = 0; first < groups.length; first++) {
    let number = "";
    for (const group of groups.slice(first)) {
      if (!/^\d{4,}$/.test(group)) break;
      number += group;
      const length = isAmex(number) ? 15 : 16;
      if (number.length === length && !validateLuhnCard(number)) return number;
    }
  }
  return null;
}

export const isAmex = (number: string): boolean => /^3[47]/.test(number);
