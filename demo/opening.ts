// One run of the back office, from its start to its stop. What outlives that lies in its file.

import { rmSync } from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { MINUTE } from "@/records/common";
import { openBridge } from "./counter/bridge";
import { makePrinters } from "./counter/printers";
import { type News, openEvents } from "./events";
import type { Habits } from "./habits";
import { startDay } from "./office/checklists";
import { Database } from "./office/database";
import { openOffice } from "./office/office";
import { passTime } from "./office/stockRules";
import { asTold } from "./office/tickets";
import { addOddProducts, makePlain } from "./plain";

interface Setup {
  file: string;
  fresh: boolean;
  port: number;
  host: string;
  isPlain: boolean;
  habits: Habits;
  isCompact: boolean;
  isCut: (request: IncomingMessage) => boolean;
  /** For what docs/requests.md doesn't have. */
  note: (what: string) => void;
  answer: (request: IncomingMessage, response: ServerResponse) => Promise<void>;
}

export type Run = Awaited<ReturnType<typeof open>>;

/** Where clients look for it after a restart. */
interface Ports {
  port: number;
  printers: { port: number }[];
}

/** Listens, then reads the file: where the port is taken, that is somebody else's. */
export async function open(
  { file, fresh, port, host, isPlain, habits, isCompact, isCut, note, answer }: Setup,
  former?: Ports,
) {
  let start = () => {};
  const started = new Promise<void>((resolve) => {
    start = resolve;
  });
  const server = createServer(async (request, response) => {
    await started;
    await answer(request, response).catch((error) => {
      console.error(error);
      response.destroy();
    });
  });
  server.keepAliveTimeout = MINUTE; // a busy client would find its connection closed just as it asks
  // While this restarted, a neighbour may have been given the port for a moment.
  const listen = (resolve: () => void, reject: (failure: unknown) => void) => {
    server.once("error", former ? () => setTimeout(listen, 100, resolve, reject) : reject);
    server.listen(former?.port ?? port, host, resolve);
  };
  await new Promise<void>(listen);
  const address = server.address();
  if (fresh && !former) rmSync(file, { force: true });

  const db = new Database(file);
  const office = openOffice(db);
  if (isPlain) addOddProducts(office);
  const printers = makePrinters(office);
  const events = openEvents(server, office, isPlain ? makePlain : asTold, isCut, habits, isCompact, note);
  const bridge = openBridge(server, (at) => printers.find((printer) => printer.address === at)?.livePort);
  for (const [at, printer] of printers.entries()) {
    printer.port = former?.printers[at]?.port ?? 0;
    await printer.open();
  }
  /** Writes a change down, and then tells the devices of it. */
  const change = (work: () => News[]) => db.change(work).forEach(events.tell);
  const calendar = setInterval(() => change(() => [...startDay(office), ...passTime(office)]), MINUTE);
  setImmediate(start); // once the caller has what this returns
  return {
    office,
    printers,
    events,
    bridge,
    change,
    port: address && typeof address === "object" ? address.port : port,
    async close() {
      clearInterval(calendar);
      bridge.close();
      server.close();
      server.closeAllConnections(); // a client that keeps asking would hold its connection open for ever
      await events.close();
      await Promise.all(printers.map((printer) => printer.close()));
      db.close();
    },
  };
}
