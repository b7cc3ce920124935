import type { Message } from "@/ui/dialogs/Submission";

export const INTERNAL_ERROR: Message = ["Error", "We had an internal error, contact support"];

/** What the back office has to say about a refusal, or why it wasn't reached. */
export const messageOf = (failure: unknown): string =>
  (failure as { message?: string } | null)?.message || INTERNAL_ERROR[1];
