import type { TextInputProps } from "react-native";

/**
 * Keeps the caret where it is, seen from the end, while a mask rewrites what was just typed: a browser would send it to
 * the end, and the next digit with it.
 */
export function keepCaret(input: unknown, before: string, after: string): void {
  if (!(input instanceof HTMLInputElement)) return;
  const caret = input.selectionEnd ?? 0;
  const isBracketBack = before === after && input.value === before.slice(0, caret) + before.slice(caret + 1);
  const behind = input.value.length - caret + (isBracketBack ? 1 : 0);
  queueMicrotask(() => {
    const place = Math.max(0, input.value.length - behind);
    input.setSelectionRange(place, place);
  });
}

export function moveCaret(input: unknown, place: number): void {
  if (input instanceof HTMLInputElement) input.setSelectionRange(place, place);
}

/** Unlike a part of it, all of the text can be chosen in a field for e-mail addresses, too. */
export function chooseText(input: unknown, _length: number): void {
  if (input instanceof HTMLInputElement) input.select();
}

/**
 * For a field whose text is chosen when it is tapped, to be typed over; `choose` does that. The mouse sets the caret after
 * the focus, and before its click is over.
 */
export const chooseOnTap = (choose: () => void, onFocus?: TextInputProps["onFocus"]): TextInputProps => ({
  onFocus(event) {
    chooseText(event.target, 0); // `choose` can't do it yet in a field that has the focus from its first moment on
    onFocus?.(event);
  },
  // A press on chosen text may begin to drag it: the browser would drop the choice only after the click.
  ...{ onMouseDown: () => getSelection()?.removeAllRanges(), onClick: choose },
});
