// A browser can't open TCP connections: it reaches the location's printers through a WebSocket to this server,
// /tcp?host=192.168.50.21&port=9100. The socket opens once the printer has accepted, binary messages are its bytes,
// and the text message "end" closes it: with code 1000 when the printer took every byte, with 1011 when it didn't.
import type { Server as HttpServer, IncomingMessage } from "node:http";
import { connect } from "node:net";
import type { Duplex } from "node:stream";
import WebSocket, { type WebSocketServer } from "ws";

const PRINTER_PORT = "9100";

/** Every version of the library has it under this name; its types know only the newer one. */
const { Server } = WebSocket as unknown as { Server: typeof WebSocketServer };

/** Answers with the port on which a printer of this address really listens; undefined: no printer has it. */
type FindPrinter = (address: string) => number | undefined;

export function openBridge(server: HttpServer, findPrinter: FindPrinter) {
  const sockets = new Server({ noServer: true });

  server.on("upgrade", (request: IncomingMessage, client: Duplex, head: Buffer) => {
    const { pathname, searchParams } = new URL(request.url ?? "/", "http://localhost");
    if (pathname !== "/tcp") return; // the real-time events have their own path
    client.on("error", () => {});
    const refuse = (status: string) => client.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`);

    if (!isOwnPage(request)) return refuse("403 Not This App's Page");
    const port = findPrinter(searchParams.get("host") ?? "");
    if (!port || searchParams.get("port") !== PRINTER_PORT) return refuse("403 No Printer Of This Location");

    const printer = connect(port, "127.0.0.1");
    printer.once("error", () => refuse("502 Printer Unreachable"));
    printer.once("connect", () => {
      printer.removeAllListeners("error");
      sockets.handleUpgrade(request, client, head, (socket) => join(socket, printer));
    });
  });

  return { close: () => sockets.close() };
}

/** Only a page that came from this very server may print. Programs outside a browser send no origin: not they. */
export function isOwnPage({ headers }: IncomingMessage): boolean {
  try {
    return new URL(headers.origin ?? "").host === headers.host;
  } catch {
    return false;
  }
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
    if (!isText) printer.write(message);
    else if (String(message) === "end") printer.end();
  });
  socket.on("close", () => printer.end());
}
