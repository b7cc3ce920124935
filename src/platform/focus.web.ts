/** What had the keyboard's focus when a dialog opened, the latest last. */
let earlier: Element[] = [];

/** Before a dialog opens. */
export function keepFocus(): void {
  earlier = earlier.filter((element) => element.isConnected);
  if (document.activeElement) earlier.push(document.activeElement);
}

/** Into the dialog itself: a key that is still down mustn't press its first button. */
export function moveFocusInto(dialog: unknown): void {
  if (dialog instanceof HTMLElement && !dialog.contains(document.activeElement)) dialog.focus({ preventScroll: true });
}

/** Once a dialog is gone: to what had it before or, where that is gone as well, before that. */
export function giveFocusBack(): void {
  const index = earlier.findLastIndex((element) => {
    if (element instanceof HTMLElement) element.focus({ preventScroll: true });
    return element === document.activeElement || element === document.body;
  });
  if (index >= 0) earlier.length = index;
}
