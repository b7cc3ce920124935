import type { Message } from "@/ui/dialogs/Submission";

/** For what adds or takes stock: done twice, it would count twice. */
export const MAY_BE_BOOKED: Message = [
  "No Answer",
  "The back office did not answer, but this may have been booked. Check the stock before you try again.",
];

export const refused = (title: string): Message => [title, "The back office refused it. Nothing was changed."];

/** For a long list, where the field with its message may be out of sight. */
export const unreadable = (name: string): Message => ["Nothing Was Sent", `Please correct the entry for ${name}.`];
