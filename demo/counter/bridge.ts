// A browser can't open TCP connections: it reaches the location's printers through a WebSocket to this server,
// /tcp?host=192.168.50.21&port=9100. The socket opens once the printer has accepted and stays on the line, binary messages
// are its bytes, and the text message "end" closes it: with code 1000 when the printer took every byte, with 1011 when it
// didn't. "taken" comes back for each message that has gone to the printer.
//
// Nor can it take connections in: /tcp/listen?port=12398 does so for it, where a companion on this machine reaches it.

import type { Server as HttpServer, IncomingMessage } from "node:http";
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import type { Duplex } from "node:stream";
import WebSocket, { type WebSocketServer } from "ws";
import { MAX_BODY } from "../body";
import { isOwnPage } from "../ownPage";

const PRINTER_PORT = "9100";
/** A printer that is busy may accept, and hang up at once. */
const SETTLED = 100;
/** For one that is off nobody answers at all. So long does a network take to say so. */
const NOBODY = 3000;
const COMPANION_PORT = "12398";

/** Every version of the library has it under this name; its types know only the newer one. */
const { Server } = WebSocket as unknown as { Server: typeof WebSocketServer };

/** Answers with the port on which a printer of this address really listens; undefined: no printer has it. */
type FindPrinter = (address: string) => number | undefined;

export function openBridge(server: HttpServer, findPrinter: FindPrinter) {
  const sockets = new Server({ noServer: true, maxPayload: MAX_BODY });
  /** Where a companion reaches the page that began to listen last. */
  let companionPort: number | undefined;

  server.on("upgrade", (request: IncomingMessage, client: Duplex, head: Buffer) => {
    client.on("error", () => {});
    if (!request.url?.startsWith("/tcp")) return; // the real-time events have their own path, and end all others
    const { pathname, searchParams } = new URL(request.url, "http://localhost");
    const refuse = (status: string) => client.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`);

    if (!isOwnPage(request)) return refuse("403 Not This App's Page");
    if (pathname === "/tcp/listen") {
      if (searchParams.get("port") !== COMPANION_PORT) return refuse("403 Not A Companion's Port");
      return sockets.handleUpgrade(request, client, head, async (socket) => {
        companionPort = await listen(socket);
      });
    }
    const port = findPrinter(searchParams.get("host") ?? "");
    if (!port || searchParams.get("port") !== PRINTER_PORT) return refuse("403 No Printer Of This Location");

    const printer = connect(port, "127.0.0.1");
    let silence = 0;
    printer.on("error", (error) => {
      if ("code" in error && error.code === "ECONNREFUSED") silence = NOBODY;
    });
    const fail = () => setTimeout(refuse, silence, "502 Printer Unreachable");
    printer.once("close", fail);
    client.on("close", () => printer.end()); // also when the handshake fails
    const take = () => {
      if (printer.destroyed) return;
      printer.off("close", fail);
      sockets.handleUpgrade(request, client, head, (socket) => join(socket, printer));
    };
    printer.once("connect", () => setTimeout(take, SETTLED));
  });

  return { getCompanionPort: () => companionPort, close: () => sockets.close() };
}

function join(socket: WebSocket, printer: ReturnType<typeof connect>) {
  let broken = false;
  printer.on("error", () => {
    broken = true;
  });
  printer.on("close", () => socket.close(broken ? 1011 : 1000));
  printer.on("data", (bytes) => socket.send(bytes));
  socket.on("message", (message: Buffer | string, isBinary?: boolean) => {
    // The library's older version hands text over as a string, the newer one as bytes with a flag.
    const isText = typeof message === "string" || isBinary === false;
    if (!isText) printer.write(message, () => socket.send("taken"));
    else if (String(message) === "end") printer.end();
  });
  socket.on("error", () => socket.terminate());
}

/** Resolves with the port. Where another register on this machine has the usual one, a free one stands for it. */
function listen(socket: WebSocket): Promise<number> {
  const clients: Socket[] = [];
  const server = createServer((client) => {
    const id = clients.push(client) - 1;
    const tell = (text: string | null) => socket.send(JSON.stringify([id, text]));
    tell("");
    client.setEncoding("utf8");
    client.on("data", tell);
    client.on("error", () => {});
    client.on("close", () => tell(null));
  });
  socket.on("message", (message) => {
    const [id, text] = readList(String(message));
    if (typeof id === "number" && typeof text === "string") clients[id]?.write(text);
    else socket.terminate();
  });
  socket.on("error", () => socket.terminate());
  socket.on("close", () => {
    server.close();
    for (const client of clients) client.destroy();
  });
  server.once("error", () => server.listen(0, "127.0.0.1"));
  return new Promise((resolve) =>
    server.listen(Number(COMPANION_PORT), "127.0.0.1", () => {
      const { port } = server.address() as AddressInfo;
      console.log(`A companion reaches this register at 127.0.0.1:${port}`);
      resolve(port);
    }),
  );
}

function readList(text: string): unknown[] {
  try {
    return [JSON.parse(text)].flat();
  } catch {
    return [];
  }
}
