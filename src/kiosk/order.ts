// What the screens say about the kiosk's order.
import type { Cents } from "@/records/common";
import type { LineItem } from "@/records/tickets";

const isFee = ({ TYPE }: LineItem) => TYPE === "FEE";

/** What the customer has chosen. */
export const withoutFee = (cart: LineItem[]) => cart.filter((line) => !isFee(line));

export const feeOf = (cart: LineItem[]): Cents => cart.find(isFee)?.TOTAL ?? 0;

export const firstWord = (name: string | null): string => name?.split(" ")[0] ?? "";

export const INVALID_PHONE = "Please input a valid phone number.";
