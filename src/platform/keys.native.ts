/** A tablet presses with the keys of a keyboard by itself. */
export const pressWithKeys = (): (() => void) => () => {};
