/** On a tablet a touch belongs to what it began on. */
export const ignoreRelease = (): void => {};

/** On a tablet a field that loses the keyboard has lost it to a tap that is over. */
export const afterPress = (run: () => void): void => run();
