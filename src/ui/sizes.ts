/** Room between and inside things. */
export const SPACE = { XS: 4, S: 8, M: 12, L: 16, XL: 24, XXL: 32 } as const;

/** Corners of cards, dialogs, buttons and fields. */
export const RADIUS = 12;

/** Whatever can be tapped takes taps on at least this much of the glass. */
export const TOUCH = 44;
