import { readNumber } from "@/values/readNumber";

/** What is wrong with the text of a discount or fee on the whole cart: dollars, or a whole percentage of at least 1. */
export const checkAmount =
  (isPercent: boolean) =>
  (text: string): string | null => {
    if (!text.trim()) return "Price is required.";
    if (!isPercent) return null;
    if (readNumber(text.replace(/^-/, "")) === null) return "Price must be a number.";
    if (Number(text) <= 0) return "Price must be a positive number.";
    return Number.isInteger(Number(text)) ? null : "Enter a whole percentage, such as 25.";
  };
