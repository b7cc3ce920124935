import { MINUTE } from "@/records/common";

// How long what the back office tells by itself may be on its way.

/** After an answer, its own news may come so much later, and older ones still come. */
export const NEWS_MS = 5000;

/** What a customer chose on the display before the question was taken back: it had to get there first. */
export const ANSWER_MS = 15_000;

/** By then also that has been told which a request without an answer has done. */
export const LAST_NEWS_MS = MINUTE;
