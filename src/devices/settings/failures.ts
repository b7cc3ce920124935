import { isRefusal } from "@/backoffice/transport";
import type { Message } from "@/ui/dialogs/Submission";

/** Why a change of "the printer" isn't there. Without an answer it may be, and a new record must not be made twice. */
const notDone =
  (done: "Saved" | "Deleted") =>
  (what: string) =>
  (failure: unknown): Message =>
    isRefusal(failure)
      ? [`Not ${done}`, `The back office refused: ${what} was not ${done.toLowerCase()}.`]
      : notAnswered(what, done);

export const notAnswered = (what: string, done: "Saved" | "Deleted" = "Saved"): Message => [
  "No Answer",
  `The back office did not answer. Check whether ${what} was ${done.toLowerCase()} before you try again.`,
];

export const notSaved = notDone("Saved");
export const notDeleted = notDone("Deleted");
