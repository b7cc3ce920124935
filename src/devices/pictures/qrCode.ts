import { type Dots, drawDots } from "./dots";

/** Dots of one of the code's squares, and the white squares that a camera needs around it. */
const SQUARE = 6;
const QUIET = 4;

export async function fetchPrinterQRCode(text: string): Promise<Dots> {
  const { create } = await import("qrcode/lib/core/qrcode");
  const { modules } = create(text);
  const side = (modules.size + 2 * QUIET) * SQUARE;
  const isWithin = (square: number) => square >= 0 && square < modules.size;
  return drawDots({ width: side, height: side }, (x, y) => {
    const column = Math.floor(x / SQUARE) - QUIET;
    const row = Math.floor(y / SQUARE) - QUIET;
    return isWithin(column) && isWithin(row) && Boolean(modules.get(row, column));
  });
}
