/** On a tablet a touch belongs to what it began on. */
export const ignoreRelease = (): void => {};

/** On a tablet a field that loses the keyboard has lost it to a tap that is over. */
export const afterPress = (run: () => void): void => run();

/** Within so much time two taps are a double tap. */
const DOUBLE_TAP_MS = 350;
let alertLeft = 0;

/** Call it when an alert of the system's own has been answered. */
export const noteAlertLeft = (): void => {
  alertLeft = Date.now();
};

/**
 * Whether a tap was still meant for an alert that has just gone: the second of a double tap falls on what lay under it. A
 * clock that was set back since must not keep every tap away until that hour has come again.
 */
export const isMeantForAlert = (): boolean => Math.abs(Date.now() - alertLeft) < DOUBLE_TAP_MS;
