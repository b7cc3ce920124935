/** How long the app waits for a connection, a sign of life and an answer. */
const PATIENCE = [20_000, 25_000, 45_000, 60_000, 300_000];

/** The app's own pauses pass so many times faster. Its patience stays: a busy machine is slow, not dead. */
export const hurry =
  (times: number) =>
  (ms = 0): number =>
    ms >= 1000 && !PATIENCE.includes(ms) ? ms / times : ms;
