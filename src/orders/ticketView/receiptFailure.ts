import { isRefusal } from "@/backoffice/transport";

/** For the customer to read who asked for a receipt: only a refusal says anything about where it should have gone. */
export const explainReceiptFailure = (failure: unknown, to: { PHONE: string } | { EMAIL: string }): string => {
  const advice = isRefusal(failure) ? `Please check the ${"EMAIL" in to ? "address" : "number"}.` : "Please try again.";
  return `We couldn't send your receipt. ${advice}`;
};
