// What the screens say about the kiosk's order.
import type { Cents } from "@/records/common";
import type { LineItem } from "@/records/tickets";

const isFee = ({ TYPE }: LineItem) => TYPE === "FEE";

/** What the customer has chosen. */
export const withoutFee = (cart: LineItem[]) => cart.filter((line) => !isFee(line));

export const feeOf = (cart: LineItem[]): Cents => cart.find(isFee)?.TOTAL ?? 0;

/** So many letters leave room for the rest of a greeting. */
const LONGEST_NAME = 20;

/** What the customer is greeted by. */
export function firstWord(name: string | null): string {
  const letters = [...(name?.trim().split(" ")[0] ?? "")];
  return letters.slice(0, LONGEST_NAME).join("") + (letters.length > LONGEST_NAME ? "…" : "");
}

export const INVALID_PHONE = "Please input a valid phone number.";
export const NO_NAME = "Name is required";
