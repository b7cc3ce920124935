import { PATIENCE } from "@/backoffice/transport";

/** How long the two ends of a socket wait by themselves: to connect, between two signs of life, and for the next one. */
const SOCKET = { connect: 20_000, ping: 25_000, silence: 45_000 };

/** A busy machine is slow, not dead: where the app's clock is hurried, it still waits as long for an answer. */
const waits = Object.values({ ...PATIENCE, ...SOCKET });
export const isPatience = (ms: number): boolean => waits.includes(ms);

/** The app's own pauses pass so many times faster. */
export const hurry =
  (times: number) =>
  (ms = 0): number =>
    ms >= 1000 && !isPatience(ms) ? ms / times : ms;
