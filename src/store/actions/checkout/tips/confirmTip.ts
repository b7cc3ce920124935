import type { Cents } from "@/records/common";
import { confirmAlert } from "@/store/confirmAlert";
import { toDollars } from "@/values/money";

/** A tip larger than its bill is mostly a slip of the finger: whoever takes one asks first. Resolves with whether it is meant. */
export const confirmTip = async (tip: Cents, bill: Cents): Promise<boolean> => {
  if (tip <= bill) return true;
  const question = `The tip is ${toDollars(tip, true)}, and the bill ${toDollars(bill, true)}. Is that right?`;
  return confirmAlert("Tip Larger Than the Bill", question).catch(() => false);
};
