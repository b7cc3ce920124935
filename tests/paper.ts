import WebSocket from "ws";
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

/** Lets this process reach the demo back office's printers as its page does. */
export function connectPrinters(demo: Demo): void {
  class PageSocket extends WebSocket {
    constructor(address: string | URL) {
      super(address, { headers: { origin: demo.url } });
      this.on("error", () => {}); // a browser tells it by closing
    }
  }
  Object.assign(globalThis, { location: { href: demo.url }, WebSocket: PageSocket });
}
