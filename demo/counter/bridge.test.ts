/*
 * Runs the demo server and reaches it as a register in the browser would, through WebSockets that
 * end in plain TCP. One server serves the whole run, so slips and printer states carry over from
 * test to test: printing for the right page uses the first printer, the failures use the second.
 * Companions come the other way, over TCP into callbacks of the page. The paper test needs no
 * server and feeds bytes straight into the interpreter.
 */
import { once } from "node:events";
import { connect } from "node:net";
import WebSocket from "ws";
import type { TcpClient } from "@/platform/contracts";
import { listenTcp } from "@/platform/tcp";
import { connectPrinters } from "../../tests/paper";
import { until } from "../../tests/until";
import { type Demo, startDemo } from "../server";
import { makePaper, type Strip } from "./paper";
import { printerAddresses } from "./printers";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  connectPrinters(demo);
});
afterAll(() => demo.close());

/** Prints as a page of `origin` would. Answers with the status of a refusal, or the code of the end. */
function print(text: string, host: string = printerAddresses.counter, port = 9100, origin = demo.url) {
  // Replacing "http" turns the server's own address into a ws one.
  const address = `${demo.url.replace("http", "ws")}/tcp?host=${host}&port=${port}`;
  // An empty origin sends no such header, as a program outside a browser would; undefined takes
  // the default, the app's own page.
  const socket = new WebSocket(address, { headers: origin ? { origin } : {} });
  return new Promise<number | undefined>((resolve) => {
    // With this listener the library leaves a refused handshake to it, so the promise resolves
    // with the HTTP status instead of an error being raised.
    socket.on("unexpected-response", (_request, { statusCode }) => resolve(statusCode));
    socket.on("open", () => {
      socket.send(Buffer.from(text));
      // Sent without waiting for "taken": the bridge ends the printer's connection only after the
      // bytes queued before it.
      socket.send("end");
    });
    socket.on("close", resolve);
  });
}

test("prints for this app's page alone, and only on the location's printers", async () => {
  expect(await print("", undefined, undefined, "http://evil.example")).toBe(403);
  expect(await print("", undefined, undefined, "")).toBe(403);
  expect(await print("", "127.0.0.1")).toBe(403);
  expect(await print("", printerAddresses.counter, 22)).toBe(403);
  // Refusals come before the bridge connects, so none of the four has left a slip.
  expect(demo.printers[0]!.slips).toEqual([]);
  expect(await print("Two lattes\n\x1dV\0")).toBe(1000);
  expect(demo.printers[0]!.slips).toMatchObject([{ TEXT: "Two lattes", CUT: true }]);
});

test("tells when a printer is busy or off, or breaks down before it has everything", async () => {
  const [, bar] = demo.printers;
  await bar!.setState("exclusive");
  const other = connect(bar!.port);
  // The other connection has to hold the printer first, or the print below could get in before it.
  await until(() => bar!.isBusy);
  expect(await print("x", bar!.address)).toBe(502);
  other.end();
  await until(() => !bar!.isBusy);
  expect(await print("", bar!.address)).toBe(1000);
  await bar!.setState("refusing");
  expect(await print("x", bar!.address)).toBe(502);
  await bar!.setState("dying");
  expect(await print("line\n".repeat(100), bar!.address)).toBe(1011);
  // One slip in all: neither the refused prints nor the empty one left any, and the one that broke
  // off was never cut.
  expect(bar!.slips).toMatchObject([{ CUT: false }]);
});

test("takes in companions, each for the page that it looked for", async () => {
  const failures: unknown[] = [];
  const stopAsking = listenTcp(
    22,
    () => () => {},
    (failure) => failures.push(failure),
  );
  await until(() => failures.length > 0);
  stopAsking(); // it would go on for ever, and so would this process
  expect(String(failures[0])).toContain("Nobody listens on port 22");

  const clients: TcpClient[] = [];
  const listen = async (name: string) => {
    // The second page can't have the first one's port while that still listens, so a changed
    // number shows that its own is ready.
    const before = demo.companionPort;
    const takeIn = (client: TcpClient) => {
      clients.push(client);
      return (text: string) => client.write(`${name} heard ${text}`);
    };
    const stop = listenTcp(12398, takeIn, () => {});
    await until(() => demo.companionPort !== before);
    return { stop, port: demo.companionPort! };
  };
  const counter = await listen("Counter");
  const bar = await listen("Bar");
  for (const [{ port }, answer] of [[counter, "Counter heard Café"] as const, [bar, "Bar heard Café"] as const]) {
    const companion = connect(port, "127.0.0.1").setEncoding("utf8");
    companion.write("Café");
    expect(await once(companion, "data")).toEqual([answer]);
    companion.end();
  }
  await until(() => clients.every(({ isOpen }) => !isOpen));
  counter.stop();

  const late = connect(bar.port, "127.0.0.1");
  // The page must have this client before it stops, so that an open connection is what gets
  // closed.
  await until(() => clients.length === 3);
  bar.stop();
  await once(late, "close");
});

test("shows the paper as it would come out", () => {
  const strips: Strip[] = [];
  const paper = makePaper((strip) => strips.push(strip));
  // Latin1 maps each character up to 0xff to one byte, so commands and picture arrive unaltered.
  const write = (text: string) => paper.write(Buffer.from(text, "latin1"));
  const picture = Buffer.from([0x1d, 0x76, 0x30, 0, 1, 0, 2, 0, 0xf0, 0x0f]).toString("latin1");
  // The drawer, a centred big line, one that is too long, a picture, and a cut; a command comes in two pieces.
  write("\x1b@\x1bp\0\x19\xfa\x1ba\x01\x1d!\x11Caf\x82\n\x1d!\0\x1b");
  // The escape that ended the last write belongs to this "a". Of the 50 letters 48 fill a line and
  // two wrap.
  write(`a\0${"x".repeat(50)}\n${picture}\x1dV\x42\0`);
  paper.end();
  expect(strips).toMatchObject([
    { DRAWER: 1, TEXT: `Café\n${"x".repeat(48)}\nxx\n[picture]`, HTML: expect.stringContaining("--w:2;--h:2") },
  ]);
});
