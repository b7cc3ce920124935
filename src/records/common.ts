/** How the back office writes yes and no inside records. Records built in the app may hold true and false. */
export type Flag = 0 | 1 | boolean;

/** Milliseconds since the epoch. */
export type Time = number;

/** Whole cents. */
export type Cents = number;

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;
