// A tablet's screen reader finds an open dialog by itself, and its keyboard belongs to text fields alone.
export const keepFocus = (): void => {};
export const moveFocusInto = (_dialog: unknown): void => {};
export const giveFocusBack = (): void => {};
