import { useReducer, useRef } from "react";
import type { LayoutChangeEvent } from "react-native";
import { sum } from "@/values/sum";

interface Options {
  isBold?: boolean;
  /** Another text before this one in the same box, of the full size. It wraps where it takes most of the width. */
  label?: string;
}

/** Smaller, nobody reads it: a word as long as an address is broken. */
const LEAST_SIZE = 11;

/** How wide a letter is, as a share of the font's size. Within a few per cent it is better too much. */
const KINDS: [RegExp, number][] = [
  [/[ijlI.,:;'!|\s]/, 0.27],
  [/[frt1/()]/, 0.39],
  [/[mwMW@%#]/, 0.9],
  [/[A-Z]/, 0.7],
];
const widthOf = (letter: string) => KINDS.find(([kind]) => kind.test(letter))?.[1] ?? 0.6;
const lengthOf = (text: string) => sum([...text].map(widthOf));
const BOLD = 1.06;

/** The size at which the longest word of a text just fits into its box, or the one that it has anyway. */
function fitWords(text: string, width: number, size: number, { isBold, label = "" }: Options): number {
  const longest = Math.max(...text.split(/[^\S\u00A0]|(?<=-)/).map(lengthOf)) * (isBold ? BOLD : 1);
  const room = Math.max(width - lengthOf(label) * size, width / 4);
  return Math.min(size, Math.max(LEAST_SIZE, Math.floor(room / longest)));
}

/**
 * Sets a text smaller where its longest word would be broken. The box around it gets the `onLayout`, and has its width
 * from its place, not from the text. Only a text that has to be smaller is drawn twice.
 */
export function useWholeWords(text: string, size: number, options: Options = {}) {
  const width = useRef(Number.POSITIVE_INFINITY);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const fontSize = fitWords(text, width.current, size, options);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    width.current = nativeEvent.layout.width;
    if (fitWords(text, width.current, size, options) !== fontSize) redraw();
  };
  return { fontSize, onLayout };
}
