import { readNumber } from "@/values/readNumber";

/** What is wrong with the text of a discount or fee on the whole cart: dollars, or a percentage of at least 1. */
export const checkAmount =
  (isPercent: boolean) =>
  (text: string): string | null => {
    if (!text.trim()) return "Price is required.";
    if (!isPercent) return null;
    if (readNumber(text.replace(/^-/, "")) === null) return "Price must be a number.";
    return Number(text) < 1 ? "Price must be a positive number." : null;
  };
