import type { Dimensions, Pixels } from "@/platform/contracts";

/** A picture as thermal printers take it: row by row, a bit a dot, the leftmost one highest. 1 is black. */
export interface Dots extends Dimensions {
  bits: Uint8Array;
}

/** The bytes of one row. */
export const rowLength = ({ width }: Dimensions): number => Math.ceil(width / 8);

export const isBlack = (dots: Dots, x: number, y: number): boolean =>
  (dots.bits[y * rowLength(dots) + (x >> 3)]! & (0x80 >> (x & 7))) !== 0;

export function drawDots({ width, height }: Dimensions, isSet: (x: number, y: number) => boolean): Dots {
  const length = rowLength({ width, height });
  const bits = new Uint8Array(length * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) if (isSet(x, y)) bits[y * length + (x >> 3)]! |= 0x80 >> (x & 7);
  }
  return { width, height, bits };
}

/** A quarter turn against the clock. */
export const turn = (dots: Dots): Dots =>
  drawDots({ width: dots.height, height: dots.width }, (x, y) => isBlack(dots, dots.width - 1 - y, x));

/** Lighter than this is paper, darker than that is ink; the least difference that makes an outline. */
const PAPER = 240;
const INK = 64;
const OUTLINE = 32;

/** From which darkness each dot of a square of four by four is set. */
const RASTER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map((step) => 247 - step * 16);

/**
 * Black and white of any picture. A grey that is darker than what lies around it is black, so that pale letters stay
 * whole; an even grey becomes a raster. What is transparent is paper.
 */
export function toDots({ width, height, data }: Pixels): Dots {
  const light = new Uint8Array(width * height);
  for (let at = 0, from = 0; at < light.length; at++, from += 4) {
    const grey = (data[from]! * 77 + data[from + 1]! * 150 + data[from + 2]! * 29) >> 8;
    light[at] = 255 - ((255 - grey) * data[from + 3]!) / 255;
  }
  const around = [-1, 1, -2, 2, -width, width, -2 * width, 2 * width];
  return drawDots({ width, height }, (x, y) => {
    const at = y * width + x;
    const own = light[at]!;
    if (own >= PAPER || own <= INK) return own <= INK;
    let darkest = own;
    let lightest = own;
    for (const step of around) {
      const other = light[at + step] ?? own;
      if (other < darkest) darkest = other;
      if (other > lightest) lightest = other;
    }
    if (lightest - darkest < OUTLINE) return own < RASTER[(y % 4) * 4 + (x % 4)]!;
    return 2 * own <= darkest + lightest;
  });
}

/** A character for each byte, and back. */
export function toText(bytes: Uint8Array): string {
  let text = "";
  for (let at = 0; at < bytes.length; at += 4096) {
    text += Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + 4096)); // spreading copies each byte
  }
  return text;
}

export function toBytes(text: string): Uint8Array {
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
}
