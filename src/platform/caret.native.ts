/** A tablet keeps the caret in its place by itself. */
export const keepCaret = (_input: unknown, _before: string, _after: string): void => {};
