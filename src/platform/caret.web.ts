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

/**
 * For a field whose text is chosen when it gets the keyboard, to be typed over. The mouse sets the caret after that, so
 * the text is chosen a moment later, but before the first key: a busy browser would choose what was typed meanwhile.
 */
export const selectOnFocus = (onFocus?: TextInputProps["onFocus"]): TextInputProps => ({
  onFocus(event) {
    const field = event.target as unknown as HTMLInputElement;
    const select = () => {
      clearTimeout(timer);
      field.removeEventListener("keydown", select);
      if (document.activeElement === field) field.select();
    };
    const timer = setTimeout(select);
    field.addEventListener("keydown", select);
    onFocus?.(event);
  },
});
