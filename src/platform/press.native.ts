/** On a tablet a touch belongs to what it began on. */
export const ignoreRelease = (): void => {};
