import type { Ingredient } from "@/records/stock";

/** 0.1 + 0.2 is 0.3 here. */
export const withoutNoise = (figure: number): number => Number(figure.toFixed(6));

/** In its display unit, for showing: the back office's division may leave endless decimals. */
export const shownStock = ({ DISPLAY_STOCK: stock }: Ingredient) =>
  typeof stock === "number" ? withoutNoise(stock) : stock;

/** At most five characters, as far as cutting decimals gets it there and leaves more than a 0. */
export function cutFigure(figure: number): string {
  const text = figure.toFixed(6);
  return String(Number(text.slice(0, Math.max(5, text.indexOf(".")))) || Number(text));
}
