import { readFileSync } from "node:fs";
import WebSocket from "ws";
import { prepareZXingModule, readBarcodes } from "zxing-wasm/reader";
import { type Dots, drawDots, isBlack } from "@/devices/pictures/dots";
import type { Slip } from "@/devices/printing/Slip";
import { makePaper, type Strip } from "../demo/counter/paper";
import type { Demo } from "../demo/server";

/** The strips of paper that a printer makes of it. */
export function strips(slip: Slip): Strip[] {
  const all: Strip[] = [];
  const paper = makePaper((strip) => all.push(strip));
  paper.write(Buffer.from(slip.bytes));
  paper.end();
  return all;
}

/** What stands on each strip, without the room above, below and between. */
export const read = (slip: Slip): string[] =>
  strips(slip).map(({ TEXT }) => TEXT.replace(/\n\n+/g, "\n\n").replace(/^\n+|\s+$/g, ""));

const { setTimeout } = globalThis;
/** Nobody waits for a printer that is off, nor between two tries at one that is busy. */
const hurried = (work: (...parts: unknown[]) => void, ms = 0, ...parts: unknown[]) =>
  setTimeout(work, { 3000: 5, 500: 5 }[ms] ?? ms, ...parts);

/** Lets this process reach the demo back office's printers as its page does. */
export function connectPrinters(demo: Demo): void {
  class PageSocket extends WebSocket {
    constructor(address: string | URL) {
      super(address, { headers: { origin: demo.url } });
      this.on("error", () => {}); // a browser tells it by closing
    }
  }
  Object.assign(globalThis, { location: { href: demo.url }, WebSocket: PageSocket, setTimeout: hurried });
}

/** The first picture on a strip or a label. */
export function pictureOn({ HTML }: Pick<Strip, "HTML">): Dots {
  const file = Buffer.from(/base64,([^"]+)/.exec(HTML)![1]!, "base64");
  const [width, height] = [file.readInt32LE(18), file.readInt32LE(22)];
  const row = Math.ceil(width / 32) * 4;
  return drawDots({ width, height }, (x, y) =>
    Boolean(file[62 + (height - 1 - y) * row + (x >> 3)]! & (0x80 >> (x & 7))),
  );
}

/** The smallest box around all that is black. */
export function inkOf(dots: Dots) {
  const box = { left: dots.width, top: dots.height, right: 0, bottom: 0 };
  for (let y = 0; y < dots.height; y++) {
    for (let x = 0; x < dots.width; x++) {
      if (!isBlack(dots, x, y)) continue;
      Object.assign(box, {
        left: Math.min(box.left, x),
        top: Math.min(box.top, y),
        right: Math.max(box.right, x + 1),
        bottom: y + 1,
      });
    }
  }
  return box;
}

/** What a scanner reads of the codes in a picture. */
export async function scan(dots: Dots): Promise<string[]> {
  const wasmBinary = new Uint8Array(readFileSync(require.resolve("zxing-wasm/reader/zxing_reader.wasm"))).buffer;
  prepareZXingModule({ overrides: { wasmBinary } });
  const { width, height } = dots;
  const data = Uint8ClampedArray.from({ length: width * height * 4 }, (_, at) =>
    at % 4 < 3 && isBlack(dots, (at >> 2) % width, Math.floor((at >> 2) / width)) ? 0 : 255,
  );
  return (await readBarcodes({ data, width, height, colorSpace: "srgb" })).map(({ text }) => text);
}
